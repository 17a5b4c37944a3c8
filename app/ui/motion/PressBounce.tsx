import { type ReactNode, useState } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

/** Gives way under a tap. The next tap counts when it has come back. */
export function PressBounce({ children, onTap }: { children: ReactNode; onTap(): void }) {
  const [isBouncing, setBouncing] = useState(false)
  const tap = () => {
    if (isBouncing) return
    setBouncing(true)
    onTap()
  }
  return (
    <button
      type="button"
      className={classes(isBouncing && styles.bounce)}
      onClick={tap}
      onAnimationEnd={() => setBouncing(false)}
    >
      {children}
    </button>
  )
}
