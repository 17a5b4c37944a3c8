import styles from './DotsIndicatorPainter.module.css'

interface Props {
  count: number
  /** Between two pages while the finger moves them. */
  position: number
  activeSize?: number
  idleSize?: number
  /** From one dot to the next. */
  step?: number
}

/** A dot for each page. Size and colour go over from one to the next with the finger; after the last comes the first. */
export function DotsIndicatorPainter({ count, position, activeSize = 8, idleSize = 6, step = 20 }: Props) {
  const current = Math.floor(position)
  const moved = position - current
  const strength = (dot: number) => {
    if (dot === current % count) return 1 - moved
    return dot === (current + 1) % count ? moved : 0
  }
  return (
    <div className={styles.dots} style={{ height: activeSize }} aria-hidden>
      {Array.from({ length: count }, (_, dot) => {
        const size = idleSize + (activeSize - idleSize) * strength(dot)
        const background = `color-mix(in srgb, var(--yellow) ${strength(dot) * 100}%, #e1e1e1)`
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its page
          <span key={dot} style={{ width: dot < count - 1 ? step : activeSize }}>
            <i style={{ width: size, height: size, background, margin: (activeSize - size) / 2 }} />
          </span>
        )
      })}
    </div>
  )
}
