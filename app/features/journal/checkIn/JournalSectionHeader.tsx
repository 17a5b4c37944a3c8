import type { ReactNode } from 'react'
import styles from './JournalSectionHeader.module.css'

interface Props {
  icon: string
  title: string
  /** At the right end. */
  children?: ReactNode
}

export function JournalSectionHeader({ icon, title, children }: Props) {
  return (
    <div className={styles.header}>
      <img src={icon} alt="" width={20} height={20} />
      <h2 className="medium15_333333">{title}</h2>
      {children}
    </div>
  )
}
