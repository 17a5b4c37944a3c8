import type { CSSProperties, ReactNode } from 'react'
import styles from './marks.module.css'
import mascot from './pictures/mascot-head.svg'
import { TapGuard } from './TapGuard'

/** A value and what it is called, on a chip. */
export function ValueLabelChip({ value, label, onTap }: { value: string; label: string; onTap(): unknown }) {
  return (
    <TapGuard className={styles.chip} onTap={onTap}>
      <span className="medium20_333333">{value}</span>
      <span className="medium14_333333">{label}</span>
    </TapGuard>
  )
}

/** The text with the keyword in gold, wherever it stands. */
export function KeywordHighlightText({ text, keyword }: { text: string; keyword: string }) {
  const pieces = keyword ? text.split(keyword) : [text]
  return (
    <span className="medium15_333333">
      {pieces.map((piece, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text have no other name
        <span key={index}>
          {index > 0 && <mark className={styles.keyword}>{keyword}</mark>}
          {piece}
        </span>
      ))}
    </span>
  )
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
}

export function RoundProgressBar({ label, value, height = 8, fill, background }: RoundProgressBarProps) {
  const share = Math.max(0, Math.min(1, value))
  return (
    <div
      className={styles.progress}
      style={{ height, background }}
      role="progressbar"
      aria-label={label}
      aria-valuenow={Math.round(share * 100)}
    >
      <div style={{ width: `${share * 100}%`, background: fill } satisfies CSSProperties} />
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

export function UnderlinedText({ children, gap = 0 }: { children: string; gap?: number }) {
  return (
    <span className={styles.underlined} style={{ paddingBottom: gap }}>
      {children}
    </span>
  )
}
