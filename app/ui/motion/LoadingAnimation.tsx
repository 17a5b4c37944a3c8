import { classes } from '../classes'
import refresh from '../icons/refresh.svg'
import styles from './LoadingAnimation.module.css'

interface Props {
  running: boolean
  size?: number
  /** Of one turn, in ms. */
  period?: number
}

/** Turns while something loads, and stands upright otherwise. */
export function LoadingAnimation({ running, size = 32, period = 1000 }: Props) {
  return (
    <img
      src={refresh}
      alt=""
      width={size}
      height={size}
      className={classes(running && styles.turning)}
      style={{ animationDuration: `${period}ms` }}
    />
  )
}
