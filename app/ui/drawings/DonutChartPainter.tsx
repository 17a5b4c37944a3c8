import { Arc, pointAt } from './Arc'
import styles from './DonutChartPainter.module.css'
import { type DonutSlice, donutSlices } from './donutSlices'

interface Part {
  label: string
  value: number
  color: string
}

interface Props {
  parts: readonly Part[]
  width: number
  height: number
  labelClass?: string
  percentClass?: string
}

const holeRadius = 50
const leaderLength = 15

/** Shares of a whole. The larger ones say beside the ring what they are. */
export function DonutChartPainter({
  parts,
  width,
  height,
  labelClass = 'regular11_666666',
  percentClass = 'medium11_333333',
}: Props) {
  const [x, y, radius] = [width / 2, height / 2, Math.min(width, height) / 2]
  const slices = donutSlices(parts.map(({ value }) => value))
  const summary = slices
    .map(({ index, percent }) => `${parts[index]?.label} ${percent.toFixed(1)}%`)
    .join('，')
  return (
    <div className={styles.chart} style={{ width, height }} role="img" aria-label={summary}>
      <svg width={width} height={height} aria-hidden>
        {slices.map((slice) => {
          const color = parts[slice.index]?.color ?? ''
          return (
            <g key={slice.index}>
              <Arc
                x={x}
                y={y}
                radius={radius / 2}
                width={radius}
                from={slice.from}
                sweep={slice.sweep}
                color={color}
              />
              {slice.labelAngle !== null && (
                <polyline
                  points={leader(slice.labelAngle).join(' ')}
                  fill="none"
                  stroke={color}
                  strokeWidth={1.5}
                />
              )}
            </g>
          )
        })}
        <circle cx={x} cy={y} r={holeRadius} fill="white" />
      </svg>
      {slices.map(
        (slice) =>
          slice.labelAngle !== null && (
            <div key={slice.index} className={styles.label} style={besideLeader(slice.labelAngle)}>
              <span className={labelClass}>{parts[slice.index]?.label}</span>
              <span className={percentClass}>{percentText(slice)}</span>
            </div>
          ),
      )}
    </div>
  )

  /** Out of the ring, and then level. */
  function leader(angle: number): [number, number][] {
    const outside = pointAt(x, y, radius + leaderLength, angle)
    return [pointAt(x, y, radius, angle), outside, [outside[0] + side(angle) * leaderLength, outside[1]]]
  }

  function besideLeader(angle: number) {
    const [, , end] = leader(angle)
    const [endX = 0, top = 0] = end ?? []
    return side(angle) > 0 ? { left: endX + 2, top } : { right: width - endX + 2, top }
  }
}

const side = (angle: number) => (Math.cos((angle * Math.PI) / 180) >= 0 ? 1 : -1)
const percentText = ({ percent }: DonutSlice) => `${percent.toFixed(1)}%`
