import { useEffect, useId, useRef } from 'react'
import { appEventBus } from '../../core/AppEventBus'
import { getLogger } from '../../core/log'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { useIsPageOnTop } from '../PageContext'
import { useObservable } from '../useObservable'
import { VideoPlayEvent } from './events'
import { TapVideo } from './TapVideo'

interface Props {
  source: string
  width: number
  height: number
  radius?: number
  iconSize?: number
}

/**
 * A video inside a page. It rests when a video opens in the dialog, when another page covers its own and when the
 * app goes to the background, and starts again only by a tap.
 */
export function VideoWidget({ source, width, height, radius = 0, iconSize = height / 2 }: Props) {
  const video = useRef<HTMLVideoElement>(null)
  const key = `VideoWidgetVideoPlayEvent ${useId()}`
  const isOnTop = useIsPageOnTop()
  const appState = useObservable(appLifecycleTracker().state)

  useEffect(
    () =>
      appEventBus().subscribeEvent(
        VideoPlayEvent,
        (event) => {
          const isPlaying = video.current?.paused === false
          getLogger('VideoWidget').info(`receive event: ${event.source}, playing: ${isPlaying}`)
          video.current?.pause()
        },
        key,
      ),
    [key],
  )
  // Also when the page is hidden or gone.
  useEffect(() => {
    const { current } = video
    if (!isOnTop || appState === 'paused') current?.pause()
    return () => current?.pause()
  }, [isOnTop, appState])

  return (
    <TapVideo
      source={source}
      iconSize={iconSize}
      video={video}
      style={{ width, height, borderRadius: radius }}
    />
  )
}
