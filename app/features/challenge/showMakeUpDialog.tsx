import { useEffect, useState } from 'react'
import { appEventBus } from '../../core/AppEventBus'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import makeUp from '../../ui/pictures/make-up-day.svg'
import { MakeUpVideoWatchedEvent } from './events'
import type { HabitChallengeViewModel } from './HabitChallengeViewModel'

interface Props {
  viewModel: HabitChallengeViewModel
  /** Of the day that was missed. */
  number: number
}

/** Offers to make up for a day by a video. */
export function showMakeUpDialog(viewModel: HabitChallengeViewModel, number: number): Promise<unknown> {
  return showCustomMessageDialog({
    title: '糟糕！忘记打卡啦！',
    content: <MakeUpDialogContent viewModel={viewModel} number={number} />,
    buttons: 'both',
    confirmText: '补签',
    onButton: (isConfirmed) => viewModel.confirmMakeUpCheckIn(number, isConfirmed),
  })
}

function MakeUpDialogContent({ viewModel, number }: Props) {
  const [count, setCount] = useState(viewModel.viewedCount(number))
  useEffect(
    () =>
      appEventBus().subscribeEvent(
        MakeUpVideoWatchedEvent,
        (event) => setCount((shown) => (shown < viewModel.makeUpVideosNeeded ? event.count : shown)),
        'vipMakeUpContentVipCheckInEvent',
      ),
    [viewModel],
  )
  return (
    <>
      <p className="regular13_666666" style={{ whiteSpace: 'pre-line', marginBottom: 26 }}>
        {`不用担心，看视频即可免费补签\n（${count}/${viewModel.makeUpVideosNeeded}）`}
      </p>
      <img src={makeUp} alt="" width={160} height={110} style={{ margin: '0 auto 16px' }} />
    </>
  )
}
