import type { FlowType } from '../../../../shared/records/bill'
import { Arc } from '../../../ui/drawings/Arc'
import mascot from '../../../ui/pictures/mascot-sleeping.svg'
import styles from './CategorySharePie.module.css'
import type { CategoryShareModel } from './categoryShares'
import { pie, type ShareLabel, shareLabels, shareSlices } from './sharePie'

const place = { x: pie.width / 2, y: pie.height / 2, radius: pie.radius, width: pie.ringWidth }
const gap = 1

/** A ring of shares. The larger ones say beside it what they are. */
export function CategorySharePie({ model, type }: { model: CategoryShareModel; type: FlowType }) {
  const { chartSlices, totalAmount } = model
  if (totalAmount <= 0) return <EmptyPie type={type} />
  const slices = shareSlices(model)
  const nameOf = (index: number) => chartSlices[index]?.groupName
  const colourOf = (index: number) => chartSlices[index]?.groupColour ?? ''
  const summary = slices.map(({ index, percent }) => `${nameOf(index)} ${percent.toFixed(1)}%`).join('，')
  const labels = shareLabels(slices)
  return (
    <div key={summary} className={styles.pie} role="img" aria-label={summary}>
      <svg width={pie.width} height={pie.height} aria-hidden>
        {slices.map(
          ({ index, from, sweep }) =>
            sweep > 0 && (
              <Arc
                key={index}
                {...place}
                from={from}
                sweep={slices.length > 1 ? Math.max(sweep - gap, gap / 2) : sweep}
                color={colourOf(index)}
              />
            ),
        )}
        {labels.map(({ index, leader }) => (
          <polyline key={index} points={leader.join(' ')} fill="none" stroke={colourOf(index)} />
        ))}
      </svg>
      {labels.map((label) => (
        <p key={label.index} className={styles.label} style={besideLeader(label)}>
          <span className="regular11_666666">{nameOf(label.index)}</span>
          <span className="medium11_333333">{`${label.percent.toFixed(1)}%`}</span>
        </p>
      ))}
    </div>
  )
}

function besideLeader({ isRight, leader: [, , [x, top]] }: ShareLabel) {
  return isRight
    ? { left: x + 3, right: 0, top }
    : { left: 0, right: pie.width - x + 3, top, textAlign: 'right' as const }
}

function EmptyPie({ type }: { type: FlowType }) {
  return (
    <div className={styles.pie} role="img" aria-label="暂无数据">
      <svg width={pie.width} height={pie.height} opacity={0.3} aria-hidden>
        <Arc {...place} from={-90} sweep={360} color={type.mainColor} />
      </svg>
      <img className={styles.mascot} src={mascot} alt="" width={64} />
    </div>
  )
}
