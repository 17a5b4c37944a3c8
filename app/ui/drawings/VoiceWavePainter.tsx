import { useEffect, useState } from 'react'
import { voiceBars } from './voiceBars'

interface Props {
  width: number
  height: number
  /** How loud it is. */
  amplitude?: number
  /** Of one wave, in ms. */
  period?: number
}

/** Sound bars that swing for as long as they are shown. */
export function VoiceWavePainter({ width, height, amplitude = 1, period = 1200 }: Props) {
  const [phase, setPhase] = useState(0)
  useEffect(() => {
    let frame = requestAnimationFrame(function draw(time) {
      setPhase((time % period) / period)
      frame = requestAnimationFrame(draw)
    })
    return () => cancelAnimationFrame(frame)
  }, [period])
  return (
    <svg width={width} height={height} fill="#ffffffe6" aria-hidden>
      {voiceBars(width, height, phase, amplitude).map((half, bar) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the row
        <rect key={bar} x={6 * bar} y={height / 2 - half} width={2} height={2 * half} rx={1} />
      ))}
    </svg>
  )
}
