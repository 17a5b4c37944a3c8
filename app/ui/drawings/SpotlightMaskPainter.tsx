import type { Rect } from '../screen'
import styles from './SpotlightMaskPainter.module.css'

/** Dims all of its place but one part. */
export function SpotlightMaskPainter({ target }: { target: Rect }) {
  const { x, y, width, height } = target
  return (
    <div className={styles.mask}>
      <i style={{ left: x, top: y, width, height }} />
    </div>
  )
}
