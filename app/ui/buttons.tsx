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
  className?: string | undefined
  style?: CSSProperties
}

/** The yellow main button. */
export function PrimaryButton({ children, onTap, className, style }: PrimaryButtonProps) {
  return (
    <TapGuard
      className={classes(styles.primary, className)}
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

/** At the lower edge of a page. */
export function BottomButtonBar({ children, onTap }: PrimaryButtonProps) {
  return (
    <div className={styles.bar}>
      <PrimaryButton onTap={onTap}>{children}</PrimaryButton>
    </div>
  )
}

export function RoundBackButton({ onTap = popPage }: { onTap?: (() => void) | undefined }) {
  return (
    <TapGuard className={styles.back} onTap={onTap} aria-label="返回">
      <img src={back} alt="" width={20} height={20} />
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

/** A page that a link has opened alone leads home. */
export function popPage(): void {
  const router = appRouter()
  if (router.getSnapshot().length > 1) router.pop()
  else void router.go('/home')
}

export function ShadowCard({ children, className }: { children?: ReactNode; className?: string }) {
  return <div className={classes(styles.card, className)}>{children}</div>
}
