import { showToast } from '../../ui/toast'
import type { ADScenarioEnum } from './ADScenarioEnum'
import type { AdPlacement } from './AdHelper'
import { showRewardedAd } from './showRewardedAd'

/** True when the video was watched to its end. Whatever came in between has been told. */
export async function watchRewardedAd(scene: AdPlacement, scenario: ADScenarioEnum): Promise<boolean> {
  const result = await showRewardedAd(scene, scenario)
  if (result === 2) showToast('视频获取失败')
  return result === 1
}
