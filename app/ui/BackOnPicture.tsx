import styles from './BackOnPicture.module.css'
import back from './icons/back-white.svg'
import { scaledTabBarHeight } from './screen'
import { TapGuard } from './TapGuard'

interface Props {
  onTap(): void
  color?: string
  top?: number
}

/** The way back from a picture or video that fills the screen. */
export function BackOnPicture({ onTap, color, top = scaledTabBarHeight() }: Props) {
  return (
    <TapGuard className={styles.back} style={{ top, background: color }} onTap={onTap} aria-label="返回">
      <img src={back} alt="" width={20} height={20} />
    </TapGuard>
  )
}
