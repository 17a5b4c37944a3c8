import type { ReactNode } from 'react'
import { screenHeight, screenHeightScale } from '../screen'
import styles from './ArcGauge.module.css'
import { ArcGaugePainter } from './ArcGaugePainter'

interface Props {
  /** What is more than 1 fills the arc. */
  ratio: number
  /** The gauge is half as high. */
  width: number
  strokeWidth: number
  color: string
  /** Under the top of the arc. */
  children?: ReactNode
}

const inset = 6

/** How much of something is used, with its figures inside. Grows to each new ratio. */
export function ArcGauge({ ratio, width, strokeWidth, color, children }: Props) {
  const scale = screenHeightScale()
  // On a taller phone the figures would reach below the gauge.
  const contentTop = 0.093 * screenHeight() * Math.min(scale, 1)
  return (
    <div className={styles.gauge} style={{ width, height: width / 2 }}>
      <ArcGaugePainter
        ratio={ratio}
        width={width - 2 * inset}
        height={width / 2}
        strokeWidth={strokeWidth}
        color={color}
        shift={30 * scale}
      />
      <div className={styles.content} style={{ top: contentTop }}>
        {children}
      </div>
      <span className={styles.level} style={{ height: 10 * scale }} />
    </div>
  )
}
