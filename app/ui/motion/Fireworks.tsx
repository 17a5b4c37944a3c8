import { classes } from '../classes'
import fireworks from '../pictures/fireworks.gif'
import { screenWidth } from '../screen'
import styles from './Fireworks.module.css'
import { GifPlayerView } from './GifPlayerView'

interface Props {
  className?: string
  isStarted?: boolean
  onEnd?(): void
}

/** Across the screen, above all that is there; touches pass through. */
export function Fireworks({ className, ...play }: Props) {
  return (
    <div className={classes(styles.fireworks, className)}>
      <GifPlayerView source={fireworks} width={screenWidth()} height={screenWidth()} {...play} />
    </div>
  )
}
