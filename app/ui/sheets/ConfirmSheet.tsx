import type { ReactNode } from 'react'
import { classes } from '../classes'
import cancelIcon from '../icons/sheet-close.svg'
import confirmIcon from '../icons/sheet-confirm.svg'
import { TapGuard } from '../TapGuard'
import styles from './ConfirmSheet.module.css'

interface Props {
  title: ReactNode
  /** In place of the cross. */
  leading?: ReactNode
  className?: string | undefined
  /** As high as what it holds when none is given. */
  height?: number | string
  /** The room at the lower edge. */
  below?: string | undefined
  /** The room on all sides. */
  padding?: string | undefined
  /** Around the icons. */
  iconMargin?: number | undefined
  /** The check mark is grey until it can be answered. */
  isComplete?: boolean
  children: ReactNode
  onCancel(): void
  onConfirm(): void
}

/** A sheet from below that is put away by a cross and answered by a check mark. */
export function ConfirmSheet({
  title,
  leading,
  className,
  height,
  below,
  padding,
  iconMargin,
  isComplete = true,
  children,
  onCancel,
  onConfirm,
}: Props) {
  return (
    <div className={classes(styles.sheet, className)} style={{ height, padding, paddingBottom: below }}>
      <header style={{ padding: iconMargin }}>
        {leading ?? (
          <TapGuard onTap={onCancel} aria-label="取消">
            <img src={cancelIcon} alt="" width={24} height={24} />
          </TapGuard>
        )}
        <h2 className="medium15_333333">{title}</h2>
        <TapGuard onTap={onConfirm} aria-label="确定">
          <img
            className={isComplete ? undefined : styles.incomplete}
            src={confirmIcon}
            alt=""
            width={24}
            height={24}
          />
        </TapGuard>
      </header>
      {children}
    </div>
  )
}
