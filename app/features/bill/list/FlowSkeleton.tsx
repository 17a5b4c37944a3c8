import styles from './FlowSkeleton.module.css'

/** Keeps the place of the first bills while they are on their way. */
export function FlowSkeleton() {
  return <div className={styles.skeleton} role="status" aria-label="加载中" />
}
