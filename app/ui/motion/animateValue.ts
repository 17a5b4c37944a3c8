import { isMotionReduced } from './isMotionReduced'

export interface Course {
  /** ms */
  duration: number
  /** As in a style sheet. */
  easing: string
  /** Again and again. People who want less motion must be spared that. */
  isEndless?: boolean
}

/** Draws 0 to 1 along a curve, for what no style sheet can move. Gives what stops it. */
export function animateValue(
  { duration, easing, isEndless = false }: Course,
  draw: (value: number) => void,
): () => void {
  const iterations = isEndless ? Number.POSITIVE_INFINITY : 1
  const timing = { duration: isMotionReduced() ? 0 : duration, easing, iterations, fill: 'forwards' } as const
  const clock = new Animation(new KeyframeEffect(null, null, timing))
  let frame = 0
  const next = () => {
    draw(clock.effect?.getComputedTiming().progress ?? 0)
    if (clock.playState !== 'finished') frame = requestAnimationFrame(next)
  }
  clock.play()
  next()
  return () => cancelAnimationFrame(frame)
}
