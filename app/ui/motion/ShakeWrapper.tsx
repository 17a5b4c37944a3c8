import { type AnimationEvent, type ReactNode, useState } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

/** Shakes its child from side to side whenever `times` has grown. */
export function ShakeWrapper({ children, times }: { children: ReactNode; times: number }) {
  // A page that was covered plays its animations anew: what has played is taken off.
  const [played, setPlayed] = useState(0)
  const animation = times === played ? null : times % 2 === 1 ? styles.shake : styles.shakeAgain
  const end = ({ target, currentTarget }: AnimationEvent) => target === currentTarget && setPlayed(times)
  return (
    <div className={classes(animation)} onAnimationEnd={end}>
      {children}
    </div>
  )
}
