import { type ReactNode, useState } from 'react'
import { classes } from '../classes'
import styles from './motion.module.css'

interface Props {
  children: ReactNode
  onTap(): void
  className?: string | undefined
  /** A class with another animation than the usual one. */
  bounce?: string | undefined
  isChosen?: boolean
}

/** Gives way under a tap. The next tap counts when it has come back. */
export function PressBounce({ children, onTap, className, bounce = styles.bounce, isChosen }: Props) {
  const [isBouncing, setBouncing] = useState(false)
  const tap = () => {
    if (isBouncing) return
    setBouncing(true)
    onTap()
  }
  return (
    <button
      type="button"
      className={classes(className, isBouncing && bounce)}
      aria-pressed={isChosen}
      onClick={tap}
      onAnimationEnd={() => setBouncing(false)}
    >
      {children}
    </button>
  )
}
