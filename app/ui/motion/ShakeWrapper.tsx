import { type AnimationEvent, type ReactNode, useState } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

interface Props {
  children: ReactNode
  times: number
  /** Out and back, each time. */
  swings?: number
}

/** Shakes its child from side to side whenever `times` has grown. */
export function ShakeWrapper({ children, times, swings = 4 }: Props) {
  // A page that was covered plays its animations anew: what has played is taken off.
  const [played, setPlayed] = useState(0)
  const animation = times === played ? null : times % 2 === 1 ? styles.shake : styles.shakeAgain
  const end = ({ target, currentTarget }: AnimationEvent) => target === currentTarget && setPlayed(times)
  return (
    <div className={classes(animation)} style={{ animationIterationCount: swings }} onAnimationEnd={end}>
      {children}
    </div>
  )
}
