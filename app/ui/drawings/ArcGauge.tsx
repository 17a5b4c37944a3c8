import type { ReactNode } from 'react'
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
  return (
    <div className={styles.gauge} style={{ width, height: width / 2 }}>
      <ArcGaugePainter
        ratio={ratio}
        width={width - 2 * inset}
        height={width / 2}
        strokeWidth={strokeWidth}
        color={color}
        shift={30}
      />
      <div className={styles.content}>{children}</div>
    </div>
  )
}
