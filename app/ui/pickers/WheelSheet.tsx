import type { ReactNode } from 'react'
import { classes } from '../classes'
import cancelIcon from '../icons/sheet-close.svg'
import confirmIcon from '../icons/sheet-confirm.svg'
import { TapGuard } from '../TapGuard'
import styles from './WheelSheet.module.css'

interface Props {
  title: ReactNode
  /** What the choice is good for. */
  description?: string | undefined
  /** The wheels, side by side. */
  children: ReactNode
  onCancel(): void
  onConfirm(): void
}

/** A sheet from below with wheels, a cross and a check mark. */
export function WheelSheet({ title, description, children, onCancel, onConfirm }: Props) {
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
      {description && <p className={classes(styles.description, 'regular13_999999')}>{description}</p>}
      <div className={styles.wheels}>{children}</div>
    </div>
  )
}
