import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { showLoadingDialog } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import type { ADScenarioEnum } from './ADScenarioEnum'
import { type AdPlacement, adHelper } from './AdHelper'
import { loadRewardAdConfig } from './adConfigs'
import { type RewardedOutcome, rewardedAdManager } from './RewardedAdManager'

/** 1: watched to the end, 0: closed before or failed, 2: there was no video. */
export type RewardResultCode = 0 | 1 | 2
type Outcome = [result: RewardResultCode, message: string, toast?: string]

const notPlayed: Outcome = [0, '广告拉取失败', '广告拉取失败,请稍后再试~~~']
const outcomes: Record<RewardedOutcome, Outcome> = {
  didCloseAndReward: [1, '关闭激励广告,完成激励广告观看'],
  didClose: [0, '关闭激励广告,未完成激励广告观看', '取消广告观看'],
  failLoad: [2, '激励视频加载失败'],
  failToPlay: notPlayed,
  unknown: notPlayed,
  silence: [0, '激励广告。', '失败'],
}

const log = getLogger('AppLog')
const loadingTag = 'RewardedAdLoading'
const longestLoading = 5000

/** Drawn once per run: the videos of these people come from a placement of their own, and know their scene. */
export const inRewardBuSample = single(() => Math.random() < loadRewardAdConfig().buRate)

/**
 * Plays a video for which the person gets something, and tells the person when that didn't work out; that there was
 * no video at all (2) is the caller's to tell. While one is under way, another ends at once with 0.
 */
export async function showRewardedAd(
  scene: AdPlacement,
  { label }: ADScenarioEnum,
): Promise<RewardResultCode> {
  const helper = adHelper()
  const manager = rewardedAdManager()
  if (manager.isBusy) return 0
  showLoadingDialog('loading', { tag: loadingTag })
  const timer = setTimeout(() => dismissOverlay(loadingTag), longestLoading)
  helper.lastFullScreenAdAt = Date.now()
  log.info('message  广告')
  const noteAd = () => {
    clearTimeout(timer)
    dismissOverlay(loadingTag)
    helper.lastFullScreenAdAt = Date.now()
  }
  const onReward = () => {
    noteAd()
    log.info('完成获得奖励，广告没有结束，不返还回调')
  }
  const outcome = await (inRewardBuSample()
    ? manager.requestRewardedVideo(helper.rewardedSamplePlacement, scene, label, onReward)
    : manager.requestRewardedVideo(helper.rewardedPlacement, helper.rewardedDefaultScene, label, onReward))
  noteAd()
  const [result, message, toast = ''] = outcomes[outcome]
  log.info(message)
  showToast(toast)
  return result
}
