import { formatPlaceholders } from '../../../shared/placeholders'
import { EarningItemModel } from '../../../shared/records/welfare'
import { getLogger } from '../../core/log'
import { apiGet, apiPut } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showOneShotLottieDialog } from '../../ui/motion/OneShotLottieDialog'
import { userService } from '../account/UserService'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { countVideo } from '../ad/countVideo'
import { watchRewardedAd } from '../ad/watchRewardedAd'
import { earningTabTypeFromName } from './earnings/earnings'
import { showRewardReceiveDialog } from './RewardReceiveDialog'

/** Whoever pays for videos. While it is busy it lets nobody start another one. */
export interface RewardFlowOwner {
  rewardFlowBusy: boolean
  /** Tasks whose last video was paid. */
  readonly pendingRevealIds?: Set<number>
}

/** Plays a video for a reward task. True when it was watched to the end. */
export function watchAdForTaskReward(owner: RewardFlowOwner): Promise<boolean> {
  return whileBusy(owner, () => watchRewardedAd(adHelper().rewardedWelfareScene, ADScenarioEnum.welfareHome))
}

/** The coins fly, then the dialog tells how many there were. They are paid, also when that can't be shown. */
export function presentTaskReward(owner: RewardFlowOwner, reward: EarningItemModel): Promise<void> {
  const { amount, earning_type, tag } = reward
  return whileBusy(owner, async () => {
    try {
      await showOneShotLottieDialog('coin')
      await showRewardReceiveDialog({ amount, type: earningTabTypeFromName(earning_type), tag })
    } catch (error) {
      getLogger('AppLog').warning(`a reward wasn't shown: ${error}`, error)
    }
  })
}

/** What a video that was counted has brought: nothing until it is paid. */
interface Claim {
  reward: EarningItemModel | null
}

/** All of it for one video of a task. Gives nothing when no video was counted. */
export async function claimWatchTaskReward(owner: RewardFlowOwner, taskId: number): Promise<Claim | null> {
  if (owner.rewardFlowBusy) return null
  return whileBusy(owner, async () => {
    const reply = await countVideo(
      `unpaid_video_${userService().currentUserId()}_${taskId}`,
      () => watchAdForTaskReward(owner),
      (requestId) => runWithDelayedLoading(briefWait, () => receiveTaskReward(taskId, requestId)),
    )
    const claim = reply?.claim ?? null
    if (!claim?.reward) return claim
    if (claim.reward.is_finished) owner.pendingRevealIds?.add(taskId)
    await presentTaskReward(owner, claim.reward)
    return claim
  })
}

async function receiveTaskReward(taskId: number, requestId: string) {
  const task = formatPlaceholders('/api/reward/task/%1', [taskId])
  const { isSuccess, isAnswered } = await apiPut(task, undefined, null, { requestId })
  if (!isSuccess) return { isAnswered, claim: null }
  const path = formatPlaceholders('/api/reward/task/receive/%1', [taskId])
  const paid = await apiGet(path, EarningItemModel, undefined, { requestId, isAsked: true })
  return { isAnswered: paid.isAnswered, claim: { reward: paid.dataOnSuccess } }
}

async function whileBusy<Result>(owner: RewardFlowOwner, work: () => Promise<Result>): Promise<Result> {
  const wasBusy = owner.rewardFlowBusy
  owner.rewardFlowBusy = true
  try {
    return await work()
  } finally {
    owner.rewardFlowBusy = wasBusy
  }
}
