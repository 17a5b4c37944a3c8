import { voiceBars } from './voiceBars'

interface Props {
  width: number
  height: number
  /** Of the wave, 0 to 1. */
  phase: number
  /** How loud it is. */
  amplitude?: number
}

/** Sound bars, at one moment. */
export function VoiceWavePainter({ width, height, phase, amplitude = 1 }: Props) {
  return (
    <svg width={width} height={height} fill="#ffffffe6" aria-hidden>
      {voiceBars(width, height, phase, amplitude).map((half, bar) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the row
        <rect key={bar} x={6 * bar} y={height / 2 - half} width={2} height={2 * half} rx={1} />
      ))}
    </svg>
  )
}
