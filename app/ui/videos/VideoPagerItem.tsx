import { useEffect, useId, useRef } from 'react'
import { classes } from '../classes'
import playIcon from '../icons/video-play.svg'
import { useObservable } from '../useObservable'
import { useOwnViewModel } from '../useOwnViewModel'
import { startVideo } from './startVideo'
import styles from './VideoPagerItem.module.css'
import { type PagerVideo, VideoPagerItemVM } from './VideoPagerItemVM'

/** A video in a row of them, with its progress below. The first one's progress moves more slowly. */
export function VideoPagerItem({ data, isFirst = false }: { data: PagerVideo; isFirst?: boolean }) {
  const key = useId()
  const viewModel = useOwnViewModel(() => new VideoPagerItemVM(data, key))
  const isPlaying = useObservable(viewModel.isPlaying)
  const isDone = useObservable(viewModel.isDone)
  const progress = useObservable(viewModel.progress)
  const video = useRef<HTMLVideoElement>(null)
  useEffect(() => {
    const { current } = video
    if (!current || !isPlaying) return
    current.currentTime = 0
    void startVideo(current)
    return () => current.pause()
  }, [isPlaying])
  return (
    <button
      type="button"
      className={styles.item}
      onClick={() => viewModel.toggle()}
      aria-label={isPlaying ? '暂停视频' : '播放视频'}
    >
      {/* biome-ignore lint/a11y/useMediaCaption: short clips without words */}
      <video ref={video} src={data.source} loop playsInline />
      <img src={playIcon} alt="" className={classes(isPlaying && styles.playing)} />
      <span className={classes(styles.track, isDone && styles.done)}>
        <span
          className={classes(styles.progress, isFirst && styles.first)}
          style={{ scale: `${Math.abs(progress)} 1`, transformOrigin: progress < 0 ? 'right' : 'left' }}
          onTransitionEnd={() => viewModel.endProgress()}
        />
      </span>
    </button>
  )
}
