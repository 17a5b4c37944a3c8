import { useEffect, useRef } from 'react'
import { pause } from '../../core/pause'
import { classes } from '../classes'
import { screenWidth } from '../screen'
import styles from './Fireworks.module.css'
import { isMotionReduced } from './isMotionReduced'

interface Props {
  className?: string | undefined
  isStarted?: boolean
  onEnd?(): void
}

/** Across the screen, above all that is there; touches pass through. */
export function Fireworks({ className, isStarted = true, onEnd }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const hasStarted = useRef(false)
  const end = useRef(onEnd)
  useEffect(() => {
    end.current = onEnd
  })
  useEffect(() => {
    if (!isStarted || hasStarted.current || !canvas.current) return
    hasStarted.current = true
    // They end also when their code doesn't come.
    void play(canvas.current)
      .catch(() => {})
      .then(() => end.current?.())
  }, [isStarted])
  const side = pixelsPerPoint * screenWidth()
  return (
    <canvas
      ref={canvas}
      className={classes(styles.fireworks, className)}
      width={side}
      height={side}
      aria-hidden
    />
  )
}

const pixelsPerPoint = 2
const betweenBursts = 220
const bursts = [
  { x: 0.3, y: 0.36, colors: ['#FBDE73', '#E8BC1B', '#FFFFFF'] },
  { x: 0.72, y: 0.28, colors: ['#EE7782', '#FBDE73'] },
  { x: 0.5, y: 0.54, colors: ['#5EA1F6', '#FFFFFF', '#FBDE73'] },
  { x: 0.2, y: 0.62, colors: ['#68BF4D', '#FBDE73'] },
  { x: 0.8, y: 0.58, colors: ['#EE7782', '#FFFFFF'] },
]

async function play(canvas: HTMLCanvasElement): Promise<void> {
  if (isMotionReduced()) return
  const { default: confetti } = await import('canvas-confetti')
  const fire = confetti.create(canvas)
  const shape = { shapes: ['circle' as const], spread: 360, startVelocity: 17, gravity: 0.5, ticks: 60 }
  let last: Promise<unknown> | null = null
  for (const { colors, ...origin } of bursts) {
    last = fire({ ...shape, origin, colors, particleCount: 70, flat: true })
    await pause(betweenBursts)
  }
  await last
}
