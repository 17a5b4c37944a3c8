import { formatDate } from '../../../shared/dates'
import { getLogger } from '../../core/log'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { deviceStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { userService } from '../account/UserService'
import { adHelper } from './AdHelper'
import { loadInterstitialAdConfig } from './adConfigs'
import { hasPassedSince, leastGap, registrationTime } from './splashRule'

const log = getLogger('AppLog')
const todaysKey = () => `intersitial_ad_count_${formatDate(new Date())}`
const shownToday = () => getStoreValue(0, todaysKey(), deviceStore())

export function countInterstitialShown(): void {
  setStoreValue(shownToday() + 1, todaysKey(), deviceStore())
}

/** Whether an ad may lie over a page now. Whoever is allowed to has shown one. */
export function interstitialRule(): boolean {
  const refusal = refusalOf()
  if (refusal) log.info(refusal)
  else adHelper().lastFullScreenAdAt = Date.now()
  return !refusal
}

function refusalOf(): string | null {
  const { dayLimitCount, betweenAdShowGapSeconds } = loadInterstitialAdConfig()
  const sinceLast = Date.now() - adHelper().lastFullScreenAdAt
  if (dayLimitCount <= 0) return '插屏广告被禁用'
  if (appLifecycleTracker().state.value !== 'resumed') return 'inApp == false 不弹窗'
  if (!interstitialNewUserAllowed()) return '新用户不显示插屏广告'
  if (!userService().isMatched()) return '未匹配不弹窗'
  if (adHelper().isSplashShowing) return '开屏广告正在展示，不展示插屏广告'
  if (sinceLast < leastGap) return '距离上次展示时间不超过30s，不展示插屏广告'
  if (sinceLast < betweenAdShowGapSeconds * 1000)
    return `距离上次展示时间不超过${betweenAdShowGapSeconds}秒，不展示`
  if (shownToday() >= dayLimitCount)
    return `今天插屏广告次数已到达上限，上限为${dayLimitCount}，当前：${shownToday()} 不展示`
  return null
}

function interstitialNewUserAllowed(): boolean {
  const config = loadInterstitialAdConfig()
  const registeredAt = registrationTime()
  log.info(`检查是否满足新用户不展示插屏广告 ---> 插屏配置:${config}, 注册时间: ${registeredAt}`)
  return hasPassedSince(registeredAt, config.registerGapSeconds)
}
