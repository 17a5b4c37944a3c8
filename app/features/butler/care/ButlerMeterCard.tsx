import { butlerMoodStatusOf, butlerSatietyStatusOf } from '../../../../shared/records/butler'
import { Emoji } from '../../../ui/Emoji'
import question from '../../../ui/icons/question.svg'
import { RoundProgressBar, ThinDivider } from '../../../ui/marks'
import { TapGuard } from '../../../ui/TapGuard'
import type { ButlerDetailViewModel } from './ButlerDetailViewModel'
import styles from './ButlerMeterCard.module.css'
import { showButlerMeterExplain } from './ButlerStateDescriptionDialog'

/** How the butler is, and what can be done for it. */
export function ButlerMeterCard({ viewModel }: { viewModel: ButlerDetailViewModel }) {
  const { butler } = viewModel
  return (
    <div className={styles.card}>
      <Meter
        name="心情值"
        badge="😊"
        badgeColor="#b0df96"
        value={butler.mood}
        color={butlerMoodStatusOf(butler.mood_status).color}
        explain={() => showButlerMeterExplain('心情值说明', viewModel.stateDescription.mood)}
        action={{ label: '哄开心', icon: '🎈', run: () => viewModel.openMoodTask() }}
      />
      <ThinDivider />
      <Meter
        name="饱腹值"
        badge="🍯"
        badgeColor="#fbde73"
        value={butler.satiety}
        color={butlerSatietyStatusOf(butler.satiety_status).color}
        explain={() => showButlerMeterExplain('饱腹值说明', viewModel.stateDescription.satiety)}
        action={{ label: '去喂食', icon: '🍽️', run: () => viewModel.openSatietyTask() }}
      />
    </div>
  )
}

interface MeterProps {
  name: string
  badge: string
  badgeColor: string
  value: number
  color: string
  explain(): unknown
  action: { label: string; icon: string; run(): unknown }
}

function Meter({ name, badge, badgeColor, value, color, explain, action }: MeterProps) {
  return (
    <section className={styles.meter} aria-label={name}>
      <div className={styles.state}>
        <div className={styles.row}>
          <span className={styles.badge} style={{ background: badgeColor }}>
            <Emoji emoji={badge} size={22} />
          </span>
          {name}
          <TapGuard className={styles.info} onTap={explain} aria-label={`${name}说明`}>
            <img src={question} alt="" width={12} height={12} />
          </TapGuard>
          <span className={styles.value}>
            <span style={{ color }}>{value}</span>/100
          </span>
        </div>
        <RoundProgressBar
          label={name}
          value={value / 100}
          height={12}
          fill={color}
          radius="8px"
          course={{ duration: 1000, easing: 'ease-in-out' }}
        />
      </div>
      <TapGuard className={styles.action} onTap={action.run}>
        <Emoji emoji={action.icon} size={22} />
        {action.label}
      </TapGuard>
    </section>
  )
}
