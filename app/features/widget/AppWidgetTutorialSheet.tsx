import close from '../../ui/icons/close-circle-white.svg'
import { showOverlay } from '../../ui/overlay'
import { screenHeight, screenWidth } from '../../ui/screen'
import { TapGuard } from '../../ui/TapGuard'
import { TapVideo } from '../../ui/videos/TapVideo'
import { useStartedVideo } from '../../ui/videos/useStartedVideo'
import styles from './AppWidgetTutorialSheet.module.css'
import film from './place-a-widget.mp4'

/** How to place a widget by hand, as a film. */
export function showAppWidgetTutorial(): void {
  void showOverlay((close) => <AppWidgetTutorialSheet close={close} />, { align: 'bottom' })
}

function AppWidgetTutorialSheet({ close: leave }: { close(): void }) {
  const video = useStartedVideo()
  return (
    <section className={styles.sheet} aria-label="小组件教程">
      <div className={styles.frame} style={{ width: screenWidth() - 60, height: screenHeight() - 172 }}>
        <TapVideo source={film} iconSize={48} video={video} className={styles.film} waits={null} />
      </div>
      <TapGuard className={styles.close} aria-label="关闭" onTap={leave}>
        <img src={close} alt="" width={32} height={32} />
      </TapGuard>
    </section>
  )
}
