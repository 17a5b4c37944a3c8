import { useEffect } from 'react'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { BackOnPicture } from '../BackOnPicture'
import { useObservable } from '../useObservable'
import { TapVideo } from './TapVideo'
import { useStartedVideo } from './useStartedVideo'
import styles from './VideoDialog.module.css'

/** A video over the whole screen, which starts by itself. */
export function VideoDialog({ source, close }: { source: string; close(): void }) {
  const video = useStartedVideo()
  const appState = useObservable(appLifecycleTracker().state)
  useEffect(() => {
    if (appState === 'paused') video.current?.pause()
  }, [appState, video])
  return (
    <div className={styles.dialog}>
      <TapVideo source={source} iconSize={48} video={video} className={styles.video} waits={null} />
      <BackOnPicture color="rgb(51 51 51 / 20%)" onTap={close} />
    </div>
  )
}
