import { type CSSProperties, type ReactNode, type RefObject, useState } from 'react'
import { classes } from '../classes'
import playIcon from '../icons/video-play.svg'
import { LoadingRing } from '../LoadingRing'
import { startVideo } from './startVideo'
import styles from './TapVideo.module.css'

interface Props {
  source: string
  /** Of the play icon, which shows while the video rests. */
  iconSize: number
  video: RefObject<HTMLVideoElement | null>
  className?: string | undefined
  style?: CSSProperties
  /** Shows until the video has come. */
  waits?: ReactNode
}

/** A looping video that a tap plays and pauses. */
export function TapVideo({ source, iconSize, video, className, style, waits = <LoadingRing /> }: Props) {
  const [state, setState] = useState<'coming' | 'resting' | 'playing' | 'broken'>('coming')
  const toggle = () => {
    if (!video.current) return
    if (video.current.paused) void startVideo(video.current)
    else video.current.pause()
  }
  return (
    <button
      type="button"
      className={classes(styles.video, className)}
      style={style}
      onClick={toggle}
      aria-label={state === 'playing' ? '暂停视频' : '播放视频'}
      disabled={state === 'broken'}
    >
      {/* biome-ignore lint/a11y/useMediaCaption: short clips without words */}
      <video
        ref={video}
        src={source}
        loop
        playsInline
        preload="auto"
        onLoadedMetadata={() => setState((old) => (old === 'coming' ? 'resting' : old))}
        onPlaying={() => setState('playing')}
        onPause={() => setState('resting')}
        onError={() => setState('broken')}
      />
      {state === 'coming' && waits}
      {state === 'resting' && <img src={playIcon} alt="" width={iconSize} height={iconSize} />}
      {state === 'broken' && <span className={styles.failure}>视频加载失败</span>}
    </button>
  )
}
