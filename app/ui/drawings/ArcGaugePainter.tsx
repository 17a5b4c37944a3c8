import { Arc } from './Arc'

interface Props {
  /** What is more than 1 fills the arc. */
  ratio: number
  width: number
  height: number
  strokeWidth: number
  color: string
  background?: string
  /** Of the circle's centre, below the lower edge. */
  shift?: number
}

/** A flat arc that fills from the left. */
export function ArcGaugePainter({
  ratio,
  width,
  height,
  strokeWidth,
  color,
  background = '#f0f0f0',
  shift = 0,
}: Props) {
  const arc = { x: width / 2, y: height + shift, radius: width / 2, width: strokeWidth, from: -165 }
  return (
    <svg width={width} height={height} overflow="visible" aria-hidden>
      <Arc {...arc} sweep={150} color={background} />
      <Arc {...arc} sweep={Math.min(ratio, 1) * 150} color={color} />
    </svg>
  )
}
