import type { ReactNode } from 'react'
import { closeHostPage } from './hostPage'
import styles from './PhonePage.module.css'

interface Props {
  /** Whose page it is. */
  label: string
  title: string
  children: ReactNode
}

/** A page of the phone or of another app, with the way back. */
export function PhonePage({ label, title, children }: Props) {
  return (
    <main className={styles.page} aria-label={label}>
      <button type="button" className={styles.back} onClick={closeHostPage}>
        返回啾朵口袋
      </button>
      <h1>{title}</h1>
      {children}
    </main>
  )
}
