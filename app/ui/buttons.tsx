import type { CSSProperties, ReactNode } from 'react'
import { appRouter } from '../core/router'
import styles from './buttons.module.css'
import { classes } from './classes'
import back from './icons/back.svg'
import close from './icons/close.svg'
import { TapGuard } from './TapGuard'

interface PrimaryButtonProps {
  children: ReactNode
  /** Without it the button is grey and can't be tapped. */
  onTap?: (() => unknown) | undefined
  /** Something has to be filled in first. It looks so, and a tap says what. */
  isIncomplete?: boolean
  className?: string | undefined
  style?: CSSProperties
}

/** The yellow main button. */
export function PrimaryButton({ children, onTap, isIncomplete, className, style }: PrimaryButtonProps) {
  return (
    <TapGuard
      className={classes(styles.primary, isIncomplete && styles.incomplete, className)}
      style={style}
      disabled={!onTap}
      onTap={() => onTap?.()}
    >
      {children}
    </TapGuard>
  )
}

/** The white button beside or below it. */
export function SecondaryButton({
  children,
  onTap,
  className,
}: {
  children: ReactNode
  onTap(): unknown
  className?: string
}) {
  return (
    <TapGuard className={classes(styles.secondary, className)} onTap={onTap}>
      {children}
    </TapGuard>
  )
}

/** As wide as it may be, and as high as its text. */
export function PillButton({
  children,
  onTap,
  color,
  className = 'medium17_333333',
}: {
  children: ReactNode
  onTap(): unknown
  color?: string
  className?: string
}) {
  return (
    <TapGuard className={classes(styles.pill, className)} style={{ background: color }} onTap={onTap}>
      {children}
    </TapGuard>
  )
}

interface BottomButtonBarProps extends Pick<PrimaryButtonProps, 'children' | 'onTap'> {
  /** Below the button; what the phone itself needs unless told. */
  gap?: number
  background?: string
}

/** At the lower edge of a page. */
export function BottomButtonBar({ children, onTap, gap, background }: BottomButtonBarProps) {
  return (
    <div className={styles.bar} style={{ paddingBottom: gap, background }}>
      <PrimaryButton onTap={onTap}>{children}</PrimaryButton>
    </div>
  )
}

interface RoundBackButtonProps {
  label?: string
  onTap?: (() => void) | undefined
  icon?: string
  /** The icon's own colours unless told. */
  iconColor?: string
  fill?: string
  shadow?: string
}

export function RoundBackButton({
  label = '返回',
  onTap = popPage,
  icon = back,
  iconColor,
  fill,
  shadow,
}: RoundBackButtonProps) {
  return (
    <TapGuard
      className={styles.back}
      style={{ background: fill, boxShadow: shadow }}
      onTap={onTap}
      aria-label={label}
    >
      {iconColor ? (
        <span className={styles.tinted} style={{ background: iconColor, maskImage: `url("${icon}")` }} />
      ) : (
        <img src={icon} alt="" width={20} height={20} />
      )}
    </TapGuard>
  )
}

export function RoundCloseButton({ onTap }: { onTap(): void }) {
  return (
    <TapGuard className={styles.close} onTap={onTap} aria-label="关闭">
      <img src={close} alt="" width={20} height={20} />
    </TapGuard>
  )
}

export const popPage = () => void appRouter().goBack()

interface ShadowCardProps {
  children?: ReactNode
  className?: string
  style?: CSSProperties
}

export function ShadowCard({ children, className, style }: ShadowCardProps) {
  return (
    <div className={classes(styles.card, className)} style={style}>
      {children}
    </div>
  )
}
