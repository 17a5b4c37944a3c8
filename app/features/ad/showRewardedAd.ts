import { host } from '../../host/bridge'
import type { ADScenarioEnum } from './ADScenarioEnum'

/** 1: watched to the end, 0: closed before, 2: there was no video. */
export type RewardResultCode = 0 | 1 | 2

export function showRewardedAd({ label }: ADScenarioEnum): Promise<RewardResultCode> {
  return host.invoke<RewardResultCode>('rewarded_video', 'show', label)
}
