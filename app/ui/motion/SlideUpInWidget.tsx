import { type CSSProperties, type ReactNode, useEffect, useState } from 'react'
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
  onEnd?(): void
}

/** Rises into its place while it fades in. */
export function SlideUpInWidget({
  children,
  duration = 500,
  distance = 10,
  delay = 0,
  showBeforeStart = false,
  onEnd,
}: Props) {
  const [hasStarted, setStarted] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setStarted(true), delay)
    return () => clearTimeout(timer)
  }, [delay])
  if (!hasStarted && !showBeforeStart) return null
  return (
    <div
      className={classes(hasStarted && styles.slideUpIn)}
      style={{ '--distance': `${distance}px`, animationDuration: `${duration}ms` } as CSSProperties}
      onAnimationEnd={(event) => event.target === event.currentTarget && onEnd?.()}
    >
      {children}
    </div>
  )
}
