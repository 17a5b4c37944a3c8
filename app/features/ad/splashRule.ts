import { parseLocalDateTime } from '../../../shared/dates'
import { getLogger } from '../../core/log'
import { isPrivacyAgreed } from '../../host/PrivacyInitCoordinator'
import { userService } from '../account/UserService'
import { adHelper } from './AdHelper'
import { loadSplashAdConfig } from './adConfigs'
import { splashAdManager } from './SplashAdManager'

/** ms between two ads that cover the screen. */
export const leastGap = 30_000
const log = getLogger('AppLog')

/** Whether this start waits for an ad. None does when the ad layer couldn't be set up. */
export function shouldShowSplashAd(): boolean {
  if (!isPrivacyAgreed() || !checkSplashAdRule()) return false
  return splashAdManager().placement !== null && !adHelper().splashSuppressed
}

export function checkSplashAdRule(): boolean {
  const mayShow = isPrivacyAgreed() && userService().isLoggedIn() && isNoNewUser()
  if (Date.now() - adHelper().lastFullScreenAdAt < leastGap) {
    log.info('距离上次展示时间不超过30s，不展示开屏广告')
    return false
  }
  log.info(`是否需要展示开屏广告: ${mayShow}`)
  return mayShow
}

function isNoNewUser(): boolean {
  const config = loadSplashAdConfig()
  const { newUserAdShowGapSeconds, hotLaunchAdShowGapSeconds } = config
  if (newUserAdShowGapSeconds === 0 || hotLaunchAdShowGapSeconds === 0) return false
  const registeredAt = registrationTime()
  log.info(`检查是否满足新用户不展示广告 ---> 开屏配置:${config}, 注册时间: ${registeredAt}`)
  return hasPassedSince(registeredAt, newUserAdShowGapSeconds)
}

export const registrationTime = () => userService().getUserInfo()?.registered_at ?? ''

/** True without a time; one that can't be read counts as now. */
export function hasPassedSince(time: string, seconds: number): boolean {
  if (!time) return true
  const start = parseLocalDateTime(time)?.getTime() ?? Date.now()
  return Date.now() > start + seconds * 1000
}
