import styles from './FlowSkeleton.module.css'

/** Keeps the place of the first bills while they are on their way. */
export function FlowSkeleton() {
  return (
    <div className={`${styles.skeleton} regular14_999999`} role="status" aria-label="加载中">
      <span>数据加载中</span>
    </div>
  )
}
