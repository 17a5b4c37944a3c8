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
  /** After the value, in a place 200 wide. */
  trailing?: ReactNode
  /** Names of text styles; the value is written like the title when it has none of its own. */
  titleStyle?: string
  valueStyle?: string
  /** As a style sheet has it. */
  padding?: string
  hasArrow?: boolean
  /** A card of its own, not one of several rows in a card. */
  isCard?: boolean
  /** What a card has and other rows haven't, unless told. */
  hasShadow?: boolean
  hasMargin?: boolean
  hasCorners?: boolean
  /** Below it. Rows that are no cards have one between them. */
  hasLine?: boolean
  /** Without it the row is there to be read. */
  onTap?: () => unknown
}

/** A row of a list of settings; all of it can be tapped. */
export function SettingsRow(props: SettingsRowProps) {
  const { icon, title, value, isUnset, trailing, padding, isCard, onTap } = props
  const { hasArrow = onTap !== undefined } = props
  const { titleStyle = 'medium14_333333', valueStyle = titleStyle } = props
  const { hasShadow = isCard, hasMargin = isCard, hasCorners = isCard, hasLine } = props
  const looks = [hasShadow && styles.shadow, hasMargin && styles.apart, hasCorners && styles.round]
  const className = classes(styles.row, isCard && styles.card, ...looks, hasLine && styles.lined)
  const box = { className, style: { padding } }
  const content = (
    <>
      {icon && <img src={icon} alt="" width={24} height={24} />}
      <span className={titleStyle}>{title}</span>
      <span className={classes(valueStyle, styles.value, isUnset && styles.unset)}>{value}</span>
      {trailing && <div className={styles.trailing}>{trailing}</div>}
      {hasArrow && <img src={next} alt="" width={16} height={16} />}
    </>
  )
  if (!onTap) return <div {...box}>{content}</div>
  return (
    <TapGuard {...box} onTap={onTap}>
      {content}
    </TapGuard>
  )
}

interface SettingSwitchRowProps {
  title: string
  value: boolean
  onChange(value: boolean): void
  /** On every side, inside and outside the card. */
  insets?: number
  margin?: number
  hasShadow?: boolean
  /** After the switch. */
  trailing?: ReactNode
  /** Below the row, in the same card. */
  children?: ReactNode
}

export function SettingSwitchRow(props: SettingSwitchRowProps) {
  const { title, value, onChange, insets = 16, margin, hasShadow = true, trailing, children } = props
  return (
    <ShadowCard style={{ padding: insets, margin, boxShadow: hasShadow ? undefined : 'none' }}>
      <div className={styles.switchRow}>
        <span className="medium14_333333">{title}</span>
        <ToggleSwitch label={title} value={value} onChange={onChange} />
        {trailing}
      </div>
      {children}
    </ShadowCard>
  )
}
