import type { ReactNode } from 'react'
import { RoundBackButton } from '../../ui/buttons'
import styles from './LoginStepPage.module.css'

interface Props {
  title: ReactNode
  /** Names the page where the title is more than a text. */
  label: string
  onBack?: () => void
  /** At the right end, beside the way back. */
  action?: ReactNode
  children: ReactNode
}

/** A page that asks for one thing on the way into an account. */
export function LoginStepPage({ title, label, onBack, action, children }: Props) {
  return (
    <main className={styles.page} aria-label={label}>
      <header>
        <RoundBackButton onTap={onBack} />
        {action}
      </header>
      <h1>{title}</h1>
      {children}
    </main>
  )
}
