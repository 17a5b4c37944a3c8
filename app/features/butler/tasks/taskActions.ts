import { formatDate } from '../../../../shared/dates'
import { type ButlerTask, butlerTaskReqTypeOf, butlerTaskTypeOf } from '../../../../shared/records/butler'
import { trackCmgoEvent } from '../../../core/analytics'
import { appRouter } from '../../../core/router'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import type { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { adHelper } from '../../ad/AdHelper'
import { countVideo } from '../../ad/countVideo'
import { showRewardedAd } from '../../ad/showRewardedAd'
import { butlerService } from '../ButlerService'

const kindOf = ({ task_req_type }: ButlerTask) => ({ type: butlerTaskReqTypeOf(task_req_type).label })

/** Does a task: a video plays over the sheet, a bill is entered on its own page. */
export async function onButlerTaskGo(
  task: ButlerTask,
  scenario: ADScenarioEnum,
  closeSheet: () => void,
): Promise<void> {
  trackCmgoEvent(butlerTaskTypeOf(task.task_type).clickEvent, kindOf(task))
  const { name } = butlerTaskReqTypeOf(task.task_req_type)
  if (name === 'account') {
    closeSheet()
    await appRouter().push('/bill')
  }
  if (name !== 'watch') return
  const reply = await countVideo(
    // The task is another one each day.
    `uncounted_video_${userService().currentUserId()}_butler_${task.task_id}_${formatDate(new Date())}`,
    async () => (await showRewardedAd(adHelper().rewardedPointsScene, scenario)) === 1,
    (requestId) =>
      runWithDelayedLoading(briefWait, () => butlerService().completeButlerTask(task, requestId)),
  )
  if (!reply) showToast('任务失败')
}

/** The sheet stays while the server hasn't paid. */
export async function onButlerTaskClaim(task: ButlerTask, closeSheet: () => void): Promise<void> {
  const isPaid = await runWithDelayedLoading(briefWait, () => butlerService().claimButlerTaskReward(task))
  if (!isPaid) return
  closeSheet()
  trackCmgoEvent(butlerTaskTypeOf(task.task_type).doneEvent, kindOf(task))
}
