import { type MouseEvent, useEffect, useState } from 'react'
import { amountText, formatCompactAmount } from '../../../core/amounts'
import { speak } from '../../../ui/speak'
import { reportScopeColours } from '../reportScopes'
import styles from './ReportTrendChart.module.css'
import type { TrendChartModel, TrendPoint } from './trendChart'

/** In percent of the room for the lines, from its upper left corner. */
interface ChartPoint {
  left: number
  top: number
}

/** A single line tells the amount of the point that is tapped. */
export function ReportTrendChart({ model }: { model: TrendChartModel }) {
  const { type, seriesList, maxAmount, xLabels } = model
  // With other data no point stays selected.
  const [selection, select] = useState<{ model: TrendChartModel; index: number } | null>(null)
  const points = seriesList.length === 1 ? seriesList[0]?.points : undefined
  const index = selection?.model === model ? selection.index : -1
  const selected = points?.[index]
  const lastPlace = xLabels.length - 1
  const pointOf = ({ amount }: TrendPoint, place: number): ChartPoint => ({
    left: (place / lastPlace) * 100,
    top: (1 - amount / maxAmount) * 100,
  })
  const selectPoint = ({ detail, clientX, currentTarget }: MouseEvent) => {
    // The keyboard clicks nowhere.
    if (detail === 0) return step(0)
    const { left, width } = currentTarget.getBoundingClientRect()
    const place = Math.round(((clientX - left) / width) * lastPlace)
    // The scale may be longer than the line.
    const tapped = Math.min(place, (points?.length ?? 0) - 1)
    select(tapped !== index && points?.[tapped] ? { model, index: tapped } : null)
  }
  const step = (way: number) => {
    const last = (points?.length ?? 0) - 1
    select({ model, index: Math.max(0, Math.min(last, index < 0 ? last : index + way)) })
  }
  const ways: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }
  return (
    <div className={styles.chart}>
      <div className={`${styles.values} regular11_999999`}>
        <span>{valueLabel(maxAmount, maxAmount < 100 ? 1 : 0)}</span>
        <span>{valueLabel(maxAmount / 2, 0)}</span>
        <span>0</span>
      </div>
      <button
        type="button"
        className={styles.plot}
        disabled={!points}
        onClick={selectPoint}
        onKeyDown={({ key }) => ways[key] && step(ways[key])}
      >
        <svg viewBox="0 0 100 100" preserveAspectRatio="none" role="img" aria-label={summaryOf(model)}>
          <path className={styles.scale} d="M0 0H100M0 50H100" />
          {seriesList.map(({ scope, points }) => (
            <path
              key={scope.name}
              className={styles.line}
              stroke={reportScopeColours[type.value][scope.name]}
              d={`M${points.map((point, place) => Object.values(pointOf(point, place)).join(' ')).join('L')}`}
            />
          ))}
        </svg>
        {selected && <SelectedPoint point={selected} {...pointOf(selected, index)} color={type.mainColor} />}
        {seriesList.length === 0 && <span className={`${styles.empty} regular13_999999`}>暂无数据</span>}
      </button>
      <div className={`${styles.positions} regular11_999999`}>
        {xLabels.map((label, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a label is its place
          <span key={place} style={{ left: `${(place / lastPlace) * 100}%` }}>
            {label}
          </span>
        ))}
      </div>
    </div>
  )
}

function SelectedPoint({ point, left, top, color }: { point: TrendPoint; color: string } & ChartPoint) {
  const { tooltipText } = point
  useEffect(() => speak(tooltipText), [tooltipText])
  return (
    <>
      <i className={styles.selectionLine} style={{ left: `${left}%` }} />
      <i className={styles.dot} style={{ left: `${left}%`, top: `${top}%`, background: color }} />
      <span
        className={`${styles.tooltip} medium11_FFFFFF`}
        style={{ left: `${left}%`, top: `${top}%`, translate: `-${left}% calc(-100% - 10px)` }}
      >
        {tooltipText}
      </span>
    </>
  )
}

const valueLabel = (cents: number, decimals: number) =>
  formatCompactAmount(cents / 100, { decimals, symbol: '' })

/** "自己 ¥30.00，对方 ¥8.00" */
function summaryOf({ seriesList }: TrendChartModel): string {
  return seriesList
    .map(({ scope, points }) => {
      const total = points.reduce((sum, { amount }) => sum + amount, 0)
      return `${scope.label} ${amountText(total)}`
    })
    .join('，')
}
