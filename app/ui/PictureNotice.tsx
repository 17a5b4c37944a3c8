import type { ReactNode } from 'react'
import { PrimaryButton } from './buttons'
import { useLoadFailure } from './loadFailure'
import styles from './PictureNotice.module.css'
import nothingThere from './pictures/empty-state.svg'
import networkLost from './pictures/network-lost.svg'

/** Where a list has nothing to show: why, and what can be done about it. */
export function PictureNotice({
  picture,
  text,
  textStyle = 'regular14_999999',
  gap,
  height = 118,
  children,
}: {
  picture: string
  text: ReactNode
  /** The name of a text style. */
  textStyle?: string
  /** Between picture and text. */
  gap?: number
  /** Of the picture. */
  height?: number
  children?: ReactNode
}) {
  return (
    <div className={styles.notice} style={{ gap }}>
      <img src={picture} alt="" height={height} />
      <p className={textStyle}>{text}</p>
      {children}
    </div>
  )
}

/** A page of records without any. */
export function EmptyStateView({ text }: { text: string }) {
  return (
    <div className={styles.empty}>
      <img src={nothingThere} alt="" />
      <p className="regular13_999999">{text}</p>
    </div>
  )
}

/** In place of what didn't come. */
export function LoadFailedNotice({ onRetry }: { onRetry(): unknown }) {
  useLoadFailure()
  return (
    <PictureNotice picture={networkLost} text="加载失败了，检查一下网络吧~">
      <PrimaryButton onTap={onRetry}>重新加载</PrimaryButton>
    </PictureNotice>
  )
}
