import { appEventBus } from '../../core/AppEventBus'
import { VideoPlayEvent } from '../../ui/videos/events'
import { LoopingVideo } from '../../ui/videos/LoopingVideo'
import { showVideoDialog } from '../../ui/videos/showVideoDialog'
import { VideoWidget } from '../../ui/videos/VideoWidget'
import coins from './falling-coins.mp4'
import { AnswerSample, Sample } from './Sample'
import styles from './VideoSamples.module.css'

export function VideoSamples() {
  const open = () => {
    appEventBus().fireEvent(new VideoPlayEvent(coins))
    return showVideoDialog(coins)
  }
  return (
    <>
      <Sample name="VideoWidget" about="弹窗播放、页面被遮住或应用进入后台时暂停">
        <div className={styles.videos}>
          <VideoWidget source={coins} width={144} height={192} radius={12} iconSize={48} />
          <VideoWidget source={coins} width={144} height={192} radius={12} />
        </div>
      </Sample>
      <AnswerSample name="showVideoDialog" run={open} />
      <Sample name="LoopingVideo" about="自动播放，不让位">
        <LoopingVideo source={coins} className={styles.looping} />
      </Sample>
    </>
  )
}
