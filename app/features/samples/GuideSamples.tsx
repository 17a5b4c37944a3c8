import { appRouter, topRoutePage } from '../../core/router'
import { GuideBubble } from '../../ui/GuideBubble'
import { useOwnViewModel } from '../../ui/useOwnViewModel'
import { armHomeGuides } from '../home/guides/homeGuides'
import { CheckInNotifyGuide } from '../notice/prompts/notifyGuides'
import { NotifySetVM } from '../notice/settings/NotifySetVM'
import { AnswerSample, Sample } from './Sample'

export function GuideSamples() {
  return (
    <>
      <AnswerSample
        name="HomeGuideOverlays"
        about="回到首页：先是钱包卡片，再是小助手"
        run={() => {
          armHomeGuides()
          return appRouter().go('/home')
        }}
      />
      <AnswerSample
        name="BillHighLightOverlay"
        about="第一个任务；每台手机只提示一次"
        run={() => appRouter().push('/bill', { scene: 0 })}
      />
      <NotifyGuideSample />
      <Sample name="GuideBubble">
        <GuideBubble hasMascot tail="down" tailAt={60}>
          你已经记了30天账，继续加油～
        </GuideBubble>
        <GuideBubble tail="up" tailAt={60}>
          从这里开始
        </GuideBubble>
      </Sample>
    </>
  )
}

function NotifyGuideSample() {
  const viewModel = useOwnViewModel(() => new NotifySetVM({ page: topRoutePage() }))
  return (
    <Sample name="NotificationSwitchRow" about="通知关闭时先问一声；已经打开的不再显示">
      <CheckInNotifyGuide viewModel={viewModel} />
    </Sample>
  )
}
