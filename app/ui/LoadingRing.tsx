import { classes } from './classes'
import styles from './LoadingRing.module.css'

/** In the middle of a page, usually a dark one, until a picture or a video has come. */
export function LoadingRing({ isBlack }: { isBlack?: boolean }) {
  return (
    <span className={classes(styles.ring, isBlack && styles.black)} role="progressbar" aria-label="加载中" />
  )
}
