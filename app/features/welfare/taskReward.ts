import { formatPlaceholders } from '../../../shared/placeholders'
import { generateCompactUuid } from '../../../shared/records/message'
import { EarningItemModel } from '../../../shared/records/welfare'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { apiGet, apiPut } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showOneShotLottieDialog } from '../../ui/motion/OneShotLottieDialog'
import { userService } from '../account/UserService'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { watchRewardedAd } from '../ad/watchRewardedAd'
import { earningTabTypeFromName } from './earnings/earnings'
import { showRewardReceiveDialog } from './RewardReceiveDialog'

/** Whoever pays for videos. While it is busy it lets nobody start another one. */
export interface RewardFlowOwner {
  rewardFlowBusy: boolean
}

/** Plays a video for a reward task. True when it was watched to the end. */
export function watchAdForTaskReward(owner: RewardFlowOwner): Promise<boolean> {
  return whileBusy(owner, () => watchRewardedAd(adHelper().rewardedWelfareScene, ADScenarioEnum.welfareHome))
}

/** The coins fly, then the dialog tells how many there were. */
export function presentTaskReward(owner: RewardFlowOwner, reward: EarningItemModel): Promise<void> {
  const { amount, earning_type, tag } = reward
  return whileBusy(owner, async () => {
    await showOneShotLottieDialog('coin')
    await showRewardReceiveDialog({ amount, type: earningTabTypeFromName(earning_type), tag })
  })
}

/** Names a video that was watched, until the server has answered for it. */
const unpaidVideo = (taskId: number) => `unpaid_video_${userService().currentUserId()}_${taskId}`

/** What a video that was counted has brought: nothing until it is paid. */
interface Claim {
  reward: EarningItemModel | null
}

/** All of it for one video of a task. Gives nothing when no video was counted. */
export async function claimWatchTaskReward(owner: RewardFlowOwner, taskId: number): Promise<Claim | null> {
  if (owner.rewardFlowBusy) return null
  return whileBusy(owner, async () => {
    // When the network was gone at the end of the last video, that one is paid first.
    if (!getStoreValue('', unpaidVideo(taskId), commonStore())) {
      if (!(await watchAdForTaskReward(owner))) return null
      setStoreValue(generateCompactUuid(), unpaidVideo(taskId), commonStore())
    }
    const claim = await runWithDelayedLoading(briefWait, () => receiveTaskReward(taskId))
    if (claim?.reward) await presentTaskReward(owner, claim.reward)
    return claim
  })
}

async function receiveTaskReward(taskId: number): Promise<Claim | null> {
  const requestId = getStoreValue('', unpaidVideo(taskId), commonStore())
  const counted = await apiPut(formatPlaceholders('/api/reward/task/%1', [taskId]), undefined, null, {
    requestId,
  })
  const path = formatPlaceholders('/api/reward/task/receive/%1', [taskId])
  const paid = counted.isSuccess
    ? await apiGet(path, EarningItemModel, undefined, { requestId, isAsked: true })
    : null
  if ((paid ?? counted).isAnswered) setStoreValue('', unpaidVideo(taskId), commonStore())
  return paid && { reward: paid.dataOnSuccess }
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
