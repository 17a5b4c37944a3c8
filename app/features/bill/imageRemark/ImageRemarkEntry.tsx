import icon from '../../../ui/icons/remark-picture.svg'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './ImageRemarkEntry.module.css'

interface Props {
  /** Addresses. */
  images: readonly string[]
  onImagesChanged(images: string[]): void
}

/** The pictures of a bill, as a button with their number. */
export function ImageRemarkEntry({ images, onImagesChanged }: Props) {
  const choose = async () => {
    const { chooseRemarkImages } = await import('./chooseRemarkImages')
    const chosen = await chooseRemarkImages(images)
    if (chosen) onImagesChanged(chosen)
  }
  return (
    <TapGuard className={styles.entry} aria-label="图片备注" onTap={choose}>
      <img src={icon} alt="" width={20} height={20} />
      {images.length > 0 && <span className={styles.count}>{images.length}</span>}
    </TapGuard>
  )
}
