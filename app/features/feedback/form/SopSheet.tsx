import type { ReactNode } from 'react'
import { packageText } from '../../../core/texts/packageTexts'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './SopSheet.module.css'

interface Props {
  onCancel(): void
  onConfirm(): void
  children: ReactNode
}

/** A sheet from below for one answer of a report. */
export function SopSheet({ onCancel, onConfirm, children }: Props) {
  return (
    <section className={styles.sheet}>
      <header>
        <TapGuard className="regular15_666666" onTap={onCancel}>
          {packageText('mx_sop', 'sopCancel')}
        </TapGuard>
        <TapGuard className="medium15_333333" onTap={onConfirm}>
          {packageText('mx_sop', 'sopComplete')}
        </TapGuard>
      </header>
      {children}
    </section>
  )
}
