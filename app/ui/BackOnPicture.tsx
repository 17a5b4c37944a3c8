import styles from './BackOnPicture.module.css'
import back from './icons/back-white.svg'
import { scaledTabBarHeight } from './screen'
import { TapGuard } from './TapGuard'

/** The way back from a picture or video that fills the screen. */
export function BackOnPicture({ onTap, color }: { onTap(): void; color?: string }) {
  return (
    <TapGuard
      className={styles.back}
      style={{ top: scaledTabBarHeight(), background: color }}
      onTap={onTap}
      aria-label="返回"
    >
      <img src={back} alt="" width={20} height={20} />
    </TapGuard>
  )
}
