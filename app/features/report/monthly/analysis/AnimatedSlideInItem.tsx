import type { CSSProperties, ReactNode } from 'react'
import { classes } from '../../../../ui/classes'
import { useObservable } from '../../../../ui/useObservable'
import styles from './AnimatedSlideInItem.module.css'
import type { Reveal } from './Reveal'

interface Props {
  by: Reveal
  /** How far below its place it starts, in its own heights. */
  offset?: number
  className?: string | undefined
  children: ReactNode
}

/** Rises into its place while it fades in. The place is kept from the start. */
export function AnimatedSlideInItem({ by, offset = 0.3, className, children }: Props) {
  const isIn = useObservable(by)
  const style = {
    '--way': `${offset * 100}%`,
    transitionDuration: `${by.duration}ms`,
    transitionTimingFunction: by.easing,
  } as CSSProperties
  return (
    <div ref={by.box} className={classes(styles.item, isIn && styles.in, className)} style={style}>
      {children}
    </div>
  )
}

/** Fades in where it stands. */
export const FadeInItem = (props: Omit<Props, 'offset'>) => <AnimatedSlideInItem {...props} offset={0} />
