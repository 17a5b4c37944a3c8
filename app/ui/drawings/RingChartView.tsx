import { useEffect, useRef, useState } from 'react'
import { animateValue } from '../motion/animateValue'
import { SegmentedRingPainter } from './SegmentedRingPainter'

interface Props {
  /** Shares of the ring, together 1 at most. */
  segments: readonly { share: number; color: string }[]
  strokeWidth: number
  /** How much of a full turn the ring covers. */
  extent?: number
  size?: number
  /** Until then nothing is drawn. */
  isPlayed?: boolean
}

const sweep = { duration: 1000, easing: 'ease-out' }

/** A ring that is drawn within a second, once. */
export function RingChartView({ segments, strokeWidth, extent = 1, size = 100, isPlayed = true }: Props) {
  const [progress, setProgress] = useState(0)
  const hasPlayed = useRef(false)
  useEffect(() => {
    if (!isPlayed || hasPlayed.current) return
    return animateValue(sweep, (value) => {
      hasPlayed.current = value === 1
      setProgress(value)
    })
  }, [isPlayed])
  return (
    <SegmentedRingPainter
      segments={segments}
      size={size}
      strokeWidth={strokeWidth}
      ringFraction={extent}
      progress={progress}
    />
  )
}
