import type { ReactNode } from 'react'
import { ShadowCard } from './buttons'
import { classes } from './classes'
import next from './icons/next.svg'
import styles from './rows.module.css'
import { TapGuard } from './TapGuard'
import { ToggleSwitch } from './ToggleSwitch'

interface SettingsRowProps {
  title: string
  value?: ReactNode
  /** After the value. */
  trailing?: ReactNode
  hasArrow?: boolean
  /** A card of its own, not one of several rows in a card. */
  isCard?: boolean
  onTap(): unknown
}

/** A row of a list of settings; all of it can be tapped. */
export function SettingsRow({ title, value, trailing, hasArrow = true, isCard, onTap }: SettingsRowProps) {
  return (
    <TapGuard className={classes(styles.row, isCard && styles.card)} onTap={onTap}>
      <span className="medium14_333333">{title}</span>
      <span className={styles.value}>{value}</span>
      {trailing}
      {hasArrow && <img src={next} alt="" width={16} height={16} />}
    </TapGuard>
  )
}

interface SettingSwitchRowProps {
  title: string
  value: boolean
  onChange(value: boolean): void
  /** Below the row, in the same card. */
  children?: ReactNode
}

export function SettingSwitchRow({ title, value, onChange, children }: SettingSwitchRowProps) {
  return (
    <ShadowCard className={styles.switchCard}>
      <div className={styles.switchRow}>
        <span className="medium14_333333">{title}</span>
        <ToggleSwitch label={title} value={value} onChange={onChange} />
      </div>
      {children}
    </ShadowCard>
  )
}
