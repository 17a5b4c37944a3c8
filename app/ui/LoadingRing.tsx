import styles from './LoadingRing.module.css'

/** In the middle of a dark page, until a picture or a video has come. */
export function LoadingRing() {
  return <span className={styles.ring} role="progressbar" aria-label="加载中" />
}
