import type { ReactNode } from 'react'
import { enumeration } from '../../shared/enumeration'
import { classes } from './classes'
import styles from './marks.module.css'
import type { Course } from './motion/animateValue'
import mascot from './pictures/mascot.svg'
import { TapGuard } from './TapGuard'

interface ValueLabelChipProps {
  value: string
  label: string
  /** Of a look of its own: white with a soft shadow when none is given. */
  className?: string
  onTap(): unknown
}

/** A value and what it is called, on a chip. */
export function ValueLabelChip({ value, label, className = styles.white, onTap }: ValueLabelChipProps) {
  return (
    <TapGuard className={classes(styles.chip, className)} onTap={onTap}>
      <span className={styles.value}>{value}</span>
      <span className="medium14_333333">{label}</span>
    </TapGuard>
  )
}

/** The text with the keyword in gold, wherever it stands. The rest looks like what is around it. */
export function KeywordHighlightText({ text, keyword }: { text: string; keyword: string }) {
  if (!keyword) return <span className="medium15_333333">{text}</span>
  return text.split(keyword).map((piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text have no other name
    <span key={index}>
      {index > 0 && <mark className={styles.keyword}>{keyword}</mark>}
      {piece}
    </span>
  ))
}

/** Only the outline of a text. */
export function OutlinedText({ children, width }: { children: string; width: number }) {
  return (
    <span className={styles.outlined} style={{ WebkitTextStrokeWidth: width }}>
      {children}
    </span>
  )
}

export function ThinDivider({ color = '#f0f0f0', inset = 0 }: { color?: string; inset?: number }) {
  return <hr className={styles.divider} style={{ background: color, marginInline: inset }} />
}

export function EmptyStateCard({ children }: { children: ReactNode }) {
  return (
    <div className={styles.empty}>
      <img src={mascot} alt="" width={82} height={82} />
      <p className="regular14_666666">{children}</p>
    </div>
  )
}

interface RoundProgressBarProps {
  label: string
  /** 0 to 1 */
  value: number
  height?: number
  /** A colour or a gradient. */
  fill?: string
  background?: string
  radius?: string
  /** In which it fills. */
  course?: Course
}

export function RoundProgressBar({
  label,
  value,
  height = 8,
  fill,
  background,
  radius,
  course,
}: RoundProgressBarProps) {
  const share = Math.max(0, Math.min(1, value))
  return (
    <div
      className={styles.progress}
      style={{ height, background, borderRadius: radius }}
      role="progressbar"
      aria-label={label}
      aria-valuenow={Math.round(share * 100)}
      aria-valuetext={`${Math.round(share * 100)}%`}
    >
      <div
        style={{
          width: `${share * 100}%`,
          background: fill,
          transitionDuration: course && `${course.duration}ms`,
          transitionTimingFunction: course?.easing,
        }}
      />
    </div>
  )
}

/** One way to share, in a sheet that offers several. */
export function ShareChannelButton({
  icon,
  label,
  onTap,
}: {
  icon: string
  label: string
  onTap(): unknown
}) {
  return (
    <TapGuard className={styles.channel} onTap={onTap}>
      <span>
        <img src={icon} alt="" width={26} height={26} />
      </span>
      <span className="regular13_999999">{label}</span>
    </TapGuard>
  )
}

/** Where a line goes along a text. */
export const LinePosition = enumeration('LinePosition', { bottom: { edge: 'borderBottom' } })

/** Its line takes no room. */
export function UnderlinedText({ children, gap = 0 }: { children: string; gap?: number }) {
  return (
    <span
      className={styles.underlined}
      style={{ paddingBottom: gap, marginBottom: -gap - 1, [LinePosition.bottom.edge]: '1px solid #999999' }}
    >
      {children}
    </span>
  )
}
