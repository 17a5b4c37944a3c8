import type { ReactNode } from 'react'
import { classes } from '../../../ui/classes'
import styles from './GuideFadeIn.module.css'

interface Props {
  /** ms, as the duration. */
  delay: number
  duration: number
  /** False for what stands there at once. */
  isAnimated?: boolean
  className?: string | undefined
  children: ReactNode
}

/** Keeps its place until its turn has come. */
export function GuideFadeIn({ delay, duration, isAnimated = true, className, children }: Props) {
  const times = { animationDelay: `${delay}ms`, animationDuration: `${duration}ms` }
  return (
    <div className={classes(isAnimated && styles.fadeIn, className)} style={isAnimated ? times : undefined}>
      {children}
    </div>
  )
}
