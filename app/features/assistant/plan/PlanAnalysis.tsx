import { classes } from '../../../ui/classes'
import next from '../../../ui/icons/next.svg'
import { defaultAvatar, RoundedImage } from '../../../ui/pictures'
import badge from '../../../ui/pictures/plan-badge.svg'
import tape from '../../../ui/pictures/tape.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import type { ExclusivePlan } from './AssistantExclusivePlanViewModel'
import { GuideFadeIn } from './GuideFadeIn'
import styles from './PlanAnalysis.module.css'

interface Props {
  plan: ExclusivePlan
  /** Of a plan that is revealed card by card: leads on from it. */
  onNext?: (() => unknown) | undefined
}

/** The plan, with the person's picture pinned to it. */
export function PlanAnalysis({ plan: { goalText, tagTitle, tags }, onNext }: Props) {
  const isAnimated = onNext !== undefined
  return (
    <div className={styles.analysis}>
      <GuideFadeIn delay={2000} duration={600} isAnimated={isAnimated} className={styles.plan}>
        <GuideFadeIn delay={3300} duration={500} isAnimated={isAnimated}>
          <PlanGoalCard goalText={goalText} />
        </GuideFadeIn>
        <GuideFadeIn delay={4600} duration={500} isAnimated={isAnimated}>
          <PlanTagsCard tagTitle={tagTitle} tags={tags} />
        </GuideFadeIn>
        <GuideFadeIn delay={5900} duration={500} isAnimated={isAnimated}>
          <PlanBoostCard />
        </GuideFadeIn>
      </GuideFadeIn>
      <GuideFadeIn delay={7000} duration={300} isAnimated={isAnimated} className={styles.sticker}>
        <SizedUserAvatar width={72} height={72} />
        <img src={tape} alt="" width={34} height={14} className={styles.tape} />
      </GuideFadeIn>
      {onNext && (
        <GuideFadeIn delay={7800} duration={300}>
          <TapGuard className={styles.next} onTap={onNext} aria-label="下一步">
            <img src={next} alt="" width={24} height={24} />
          </TapGuard>
        </GuideFadeIn>
      )}
    </div>
  )
}

function PlanGoalCard({ goalText }: { goalText: string }) {
  return (
    <section className={classes(styles.card, styles.goal)}>
      <p className={styles.heading}>
        <SizedUserAvatar width={27} height={20} />
        助手专属计划分析
      </p>
      <p className="regular13_666666">我的目标</p>
      <MarkedText>{goalText}</MarkedText>
    </section>
  )
}

function PlanTagsCard({ tagTitle, tags }: Pick<ExclusivePlan, 'tagTitle' | 'tags'>) {
  return (
    <section className={styles.card}>
      <p className="regular13_666666">专属标签</p>
      <MarkedText color="#8fc9f6">{tagTitle}</MarkedText>
      <ul className={styles.tags}>
        {tags.map((tag) => (
          <li key={tag}>{tag}</li>
        ))}
      </ul>
    </section>
  )
}

const boosts = [
  { value: '31', unit: '天', label: '计划坚持周期' },
  { value: '3', unit: '个任务', label: '计划任务数量' },
  { value: 'C', unit: '级挑战', label: '计划挑战难度' },
]

function PlanBoostCard() {
  return (
    <section className={styles.boost}>
      <p className="medium15_333333">计划提升方案</p>
      <p className="regular13_999999">根据您的目标智能调整，轻松养成习惯</p>
      <ul className={styles.badges}>
        {boosts.map(({ value, unit, label }) => (
          <li key={label}>
            <p className={styles.badge} style={{ backgroundImage: `url("${badge}")` }}>
              <strong>{value}</strong>
              {unit}
            </p>
            <p className="regular11_999999">{label}</p>
          </li>
        ))}
      </ul>
    </section>
  )
}

/** Large, on the stroke of a pen. */
function MarkedText({ children, color = 'var(--yellow)' }: { children: string; color?: string }) {
  return (
    <p className={styles.marked}>
      {children}
      <svg viewBox="0 0 100 8" preserveAspectRatio="none" aria-hidden style={{ color }}>
        <path d="M1 5.500Q30 1 99 3 60 3.500 34 7" fill="none" stroke="currentColor" strokeWidth="3" />
      </svg>
    </p>
  )
}

function SizedUserAvatar({ width, height }: { width: number; height: number }) {
  const profile = userService().getUserInfo()
  const isGone = profile?.is_virtual && profile.is_expired
  const face = <img src={defaultAvatar(isGone ? 0 : profile?.gender)} alt="" className={styles.face} />
  const source = isGone ? null : profile?.avatar
  return <RoundedImage source={source} width={width} height={height} placeholder={face} />
}
