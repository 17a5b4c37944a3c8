import type { ReactNode } from 'react'
import styles from './PictureNotice.module.css'

/** Where a list has nothing to show: why, and what can be done about it. */
export function PictureNotice({
  picture,
  text,
  children,
}: {
  picture: string
  text: string
  children?: ReactNode
}) {
  return (
    <div className={styles.notice}>
      <img src={picture} alt="" height={118} />
      <p className="regular14_999999">{text}</p>
      {children}
    </div>
  )
}
