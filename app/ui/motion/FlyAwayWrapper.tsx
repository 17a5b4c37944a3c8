import { type AnimationEvent, type CSSProperties, type ReactNode, useState } from 'react'
import { classes } from '../classes'
import { screenHeight } from '../screen'
import styles from './motion.module.css'

interface Props {
  children: ReactNode
  isLeaving: boolean
  duration?: number
  /** With the height of the screen, which is the default, the child goes up by its own height. */
  distance?: number
  onEnd?(): void
}

/** Slides up and fades as soon as it is told to leave. */
export function FlyAwayWrapper({
  children,
  isLeaving,
  duration = 500,
  distance = screenHeight(),
  onEnd,
}: Props) {
  const way = `${(-100 * distance) / screenHeight()}%`
  // A page that was covered plays its animations anew: who has left stays away.
  const [hasLeft, setLeft] = useState(false)
  if (hasLeft && !isLeaving) setLeft(false)
  const end = ({ target, currentTarget }: AnimationEvent) => {
    if (target !== currentTarget) return
    setLeft(true)
    onEnd?.()
  }
  if (hasLeft && isLeaving)
    return <div style={{ transform: `translateY(${way})`, opacity: 0 }}>{children}</div>
  return (
    <div
      className={classes(isLeaving && styles.flyUp)}
      style={{ '--way': way, animationDuration: `${duration}ms` } as CSSProperties}
      onAnimationEnd={end}
    >
      <div
        className={classes(isLeaving && styles.fadeAway)}
        style={{ animationDuration: `${Math.floor(duration * 0.3)}ms` }}
      >
        {children}
      </div>
    </div>
  )
}
