import type { ReactNode } from 'react'
import { classes } from '../classes'
import { ConfirmSheet } from '../sheets/ConfirmSheet'
import styles from './WheelSheet.module.css'

interface Props {
  title: ReactNode
  /** What the choice is good for. */
  description?: string | undefined
  height?: number | string | undefined
  below?: string
  padding?: string
  /** Around the cross and the check mark. */
  iconMargin?: number
  /** Below the wheels. */
  footer?: string
  /** The wheels, side by side. */
  children: ReactNode
  onCancel(): void
  onConfirm(): void
}

/** With it the row of the title goes nearly to the sides, and the wheels down to what the phone itself takes. */
export const wideFrame = { padding: '6px 4px var(--bottom-inset)', iconMargin: 10 }

/** A sheet from below with wheels, a cross and a check mark. */
export function WheelSheet({
  title,
  description,
  height = 321,
  below,
  padding,
  iconMargin,
  footer,
  children,
  onCancel,
  onConfirm,
}: Props) {
  return (
    <ConfirmSheet
      className={styles.sheet}
      title={title}
      height={height}
      below={below}
      padding={padding}
      iconMargin={iconMargin}
      onCancel={onCancel}
      onConfirm={onConfirm}
    >
      {description && <p className={classes(styles.description, 'regular13_999999')}>{description}</p>}
      <div className={styles.wheels}>{children}</div>
      {footer && <p className={classes(styles.footer, 'medium15_999999')}>{footer}</p>}
    </ConfirmSheet>
  )
}
