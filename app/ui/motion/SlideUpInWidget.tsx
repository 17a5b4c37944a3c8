import { type AnimationEvent, type CSSProperties, type ReactNode, useEffect, useState } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

interface Props {
  children: ReactNode
  /** ms, as the delay. */
  duration?: number
  distance?: number
  delay?: number
  /** Keeps the child's place during the delay. */
  showBeforeStart?: boolean
  /** The way back: it fades and sinks. */
  isLeaving?: boolean
  onEnd?(): void
}

/** Rises into its place while it fades in. */
export function SlideUpInWidget({
  children,
  duration = 500,
  distance = 10,
  delay = 0,
  showBeforeStart = false,
  isLeaving = false,
  onEnd,
}: Props) {
  const [hasStarted, setStarted] = useState(false)
  // A page that was covered plays its animations anew: what has played is taken off.
  const [hasPlayed, setPlayed] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setStarted(true), delay)
    return () => clearTimeout(timer)
  }, [delay])
  if (!hasStarted && !showBeforeStart) return null
  const end = ({ target, currentTarget }: AnimationEvent) => {
    if (target !== currentTarget || isLeaving) return
    setPlayed(true)
    onEnd?.()
  }
  const entrance = hasStarted ? !hasPlayed && styles.slideUpIn : styles.waiting
  return (
    <div
      className={classes(isLeaving ? styles.sinkOut : entrance)}
      style={{ '--distance': `${distance}px`, animationDuration: `${duration}ms` } as CSSProperties}
      onAnimationEnd={end}
    >
      {children}
    </div>
  )
}
