import type { ReactNode } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

/** Shakes its child from side to side whenever `times` has grown. */
export function ShakeWrapper({ children, times }: { children: ReactNode; times: number }) {
  const animation = times === 0 ? null : times % 2 === 1 ? styles.shake : styles.shakeAgain
  return <div className={classes(animation)}>{children}</div>
}
