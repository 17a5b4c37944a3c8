import { SecondaryButton } from '../../ui/buttons'
import { LoopingVideo } from '../../ui/videos/LoopingVideo'
import { MediaProgressEvent, mediaEventBus } from '../../ui/videos/mediaEvents'
import { showVideoDialog } from '../../ui/videos/showVideoDialog'
import { VideoPagerItem } from '../../ui/videos/VideoPagerItem'
import { VideoWidget } from '../../ui/videos/VideoWidget'
import coins from './falling-coins.mp4'
import { AnswerSample, Sample } from './Sample'
import styles from './VideoSamples.module.css'

export function VideoSamples() {
  return (
    <>
      <Sample name="VideoWidget" about="弹窗播放、页面被遮住或应用进入后台时暂停">
        <div className={styles.videos}>
          <VideoWidget source={coins} width={144} height={192} radius={12} iconSize={48} />
          <VideoWidget source={coins} width={144} height={192} radius={12} />
        </div>
      </Sample>
      <AnswerSample name="showVideoDialog" run={() => showVideoDialog(coins)} />
      <Sample name="LoopingVideo" about="自动播放，不让位">
        <LoopingVideo source={coins} className={styles.looping} />
      </Sample>
      <PagerSample />
    </>
  )
}

const pager = [
  { id: 1, source: coins, preceding: 0, target: 0.5 },
  { id: 2, source: coins, preceding: 0.5, target: 1 },
]

function PagerSample() {
  const finish = () => {
    for (const { id } of pager) mediaEventBus().fireEvent(new MediaProgressEvent(id, 1))
  }
  return (
    <Sample name="VideoPagerItem" about="一次只播放一个">
      <div className={styles.pager}>
        {pager.map((data, index) => (
          <VideoPagerItem key={data.id} data={data} isFirst={index === 0} />
        ))}
      </div>
      <SecondaryButton onTap={finish}>完成进度</SecondaryButton>
    </Sample>
  )
}
