import { Arc } from './Arc'

interface Props {
  /** Shares of the ring, together 1 at most. */
  segments: readonly { share: number; color: string }[]
  size: number
  strokeWidth: number
  /** How much of a full turn the ring covers; an open ring is open below. */
  ringFraction?: number
  /** 0 to 1, while it is drawn. */
  progress?: number
}

const ground = '#f0f0f0'

export function SegmentedRingPainter({ segments, size, strokeWidth, ringFraction = 1, progress = 1 }: Props) {
  const whole = ringFraction * 360
  const start = ringFraction < 1 ? -90 - whole / 2 : -90
  const sum = Math.min(
    1,
    segments.reduce((total, { share }) => total + share, 0),
  )
  const place = { x: size / 2, y: size / 2, radius: (size - strokeWidth) / 2, width: strokeWidth }
  let from = start
  return (
    <svg width={size} height={size} aria-hidden aria-busy={progress < 1}>
      <Arc {...place} from={start} sweep={whole * progress} color={ground} />
      {segments.map(({ share, color }, index) => {
        const sweep = whole * share * progress
        from += sweep
        // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place in the ring
        return <Arc key={index} {...place} from={from - sweep} sweep={sweep} color={color} />
      })}
      <Arc {...place} from={from} sweep={whole * (1 - sum) * progress} color={`${ground}4d`} />
    </svg>
  )
}
