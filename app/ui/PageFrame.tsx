import type { ReactNode } from 'react'
import { RoundBackButton } from './buttons'
import styles from './PageFrame.module.css'

/** A page with a title and the way back above a part that scrolls. */
export function PageFrame({
  title,
  children,
  footer,
}: {
  title: string
  children: ReactNode
  footer?: ReactNode
}) {
  return (
    <main className={styles.page} aria-label={title}>
      <header className={styles.header}>
        <RoundBackButton />
        <h1 className="medium17_333333">{title}</h1>
      </header>
      <div className={styles.body}>{children}</div>
      {footer}
    </main>
  )
}
