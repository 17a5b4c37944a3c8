import type { ReactNode } from 'react'
import { commonStore } from '../../core/stores'
import { classes } from '../../ui/classes'
import { TapGuard } from '../../ui/TapGuard'
import styles from './FieldBox.module.css'

interface Props {
  label: string
  /** Empty while nothing was entered. */
  value: ReactNode
  hint: string
  /** A picture, or a unit. */
  trailing: ReactNode
  onTap(): unknown
}

/** A value of a form that is entered in a dialog. */
export function FieldBox({ label, value, hint, trailing, onTap }: Props) {
  return (
    <TapGuard className={styles.box} aria-label={label} onTap={onTap}>
      <span className={classes(styles.value, value ? 'medium13_333333' : 'regular13_999999')}>
        {value || hint}
      </span>
      {trailing}
    </TapGuard>
  )
}

/** An amount as it is typed, with its sign before the currency: "-¥12.5". */
export function typedAmount(text: string): string {
  const [, sign = '', digits = ''] = /^(-?)(.*)$/.exec(text) ?? []
  return text && `${sign}${commonStore().currencySymbol}${digits}`
}
