import type { ReactNode } from 'react'
import cancelIcon from '../icons/sheet-close.svg'
import confirmIcon from '../icons/sheet-confirm.svg'
import { TapGuard } from '../TapGuard'
import styles from './WheelSheet.module.css'

interface Props {
  title: ReactNode
  /** The wheels, side by side. */
  children: ReactNode
  onCancel(): void
  onConfirm(): void
}

/** A sheet from below with wheels, a cross and a check mark. */
export function WheelSheet({ title, children, onCancel, onConfirm }: Props) {
  return (
    <div className={styles.sheet}>
      <header>
        <TapGuard onTap={onCancel} aria-label="取消">
          <img src={cancelIcon} alt="" width={24} height={24} />
        </TapGuard>
        <div className="medium15_333333">{title}</div>
        <TapGuard onTap={onConfirm} aria-label="确定">
          <img src={confirmIcon} alt="" width={24} height={24} />
        </TapGuard>
      </header>
      <div className={styles.wheels}>{children}</div>
    </div>
  )
}
