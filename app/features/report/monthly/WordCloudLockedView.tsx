import lock from '../../../ui/icons/lock.svg'
import hidden from '../../../ui/pictures/word-cloud-hidden.svg'
import styles from './ReportPreview.module.css'

const usualThreshold = 3

/** In place of a word cloud while there are too few bills for one. */
export function WordCloudLockedView({
  threshold,
  width,
  height,
}: {
  threshold: number
  width: number
  height: number
}) {
  return (
    <div className={styles.preview} style={{ width, height }}>
      <img src={hidden} alt="" width={width} height={height} />
      <div className={styles.lock}>
        <img src={lock} alt="" />
        <p className="regular13_666666">{`流水笔数大于${threshold >= 1 ? threshold : usualThreshold}笔解锁关键词`}</p>
      </div>
    </div>
  )
}
