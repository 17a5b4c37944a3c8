import remove from '../icons/remove-badge.svg'
import { isHttpUrl, NetworkImage } from '../pictures'
import { TapGuard } from '../TapGuard'
import styles from './AssetIconButton.module.css'

interface Props {
  /** An address, a picture of the app, or nothing for an empty place. */
  source: string
  /** Of the picture, around which is so much room. */
  size: number
  padding: number
  color: string
  label?: string
  onTap?: () => unknown
  /** Only for a picture from the server. */
  onRemove?: () => unknown
}

/** A round picture. Without a tap it is only to be seen. */
export function AssetIconButton({ source, size, padding, color, label, onTap, onRemove }: Props) {
  const width = size + 2 * padding
  const look = { width, height: width, background: color }
  const picture = isHttpUrl(source) ? (
    <NetworkImage source={source} width={Math.min(size, 32)} height={Math.min(size, 32)} />
  ) : (
    source && <img src={source} alt="" width={size} height={size} />
  )
  return (
    <span className={styles.place}>
      {onTap ? (
        <TapGuard className={styles.round} style={look} aria-label={label} onTap={onTap}>
          {picture}
        </TapGuard>
      ) : (
        <span className={styles.round} style={look}>
          {picture}
        </span>
      )}
      {onRemove && isHttpUrl(source) && (
        <TapGuard className={styles.remove} aria-label={`移除 ${label}`} onTap={onRemove}>
          <img src={remove} alt="" width={20} height={20} />
        </TapGuard>
      )}
    </span>
  )
}
