import type { ReactNode } from 'react'
import { ShadowCard } from './buttons'
import { classes } from './classes'
import next from './icons/next.svg'
import styles from './rows.module.css'
import { TapGuard } from './TapGuard'
import { ToggleSwitch } from './ToggleSwitch'

interface SettingsRowProps {
  icon?: string
  title: string
  value?: ReactNode
  /** The value only says that there is none. */
  isUnset?: boolean
  /** After the value. */
  trailing?: ReactNode
  hasArrow?: boolean
  /** A card of its own, not one of several rows in a card. */
  isCard?: boolean
  /** Without it the row is there to be read. */
  onTap?: () => unknown
}

/** A row of a list of settings; all of it can be tapped. */
export function SettingsRow(props: SettingsRowProps) {
  const { icon, title, value, isUnset, trailing, hasArrow = true, isCard, onTap } = props
  const className = classes(styles.row, isCard && styles.card)
  const content = (
    <>
      {icon && <img src={icon} alt="" width={24} height={24} />}
      <span className="medium14_333333">{title}</span>
      <span className={classes(styles.value, isUnset && styles.unset)}>{value}</span>
      {trailing}
      {hasArrow && onTap && <img src={next} alt="" width={16} height={16} />}
    </>
  )
  if (!onTap) return <div className={className}>{content}</div>
  return (
    <TapGuard className={className} onTap={onTap}>
      {content}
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
