import { isJsonObject } from '../../shared/json'
import { getLogger } from '../core/log'
import { isDebugEnabled } from '../core/manifest'
import type { RouteState } from '../core/router'
import { getStoreValue } from '../core/StoreBox'
import { commonStore } from '../core/stores'
import { userService } from '../features/account/UserService'
import { assistantGoalStatus } from '../features/assistant/goalStatus'
import { loginRoutePath } from '../features/login/loginRoutes'
import { monthlyReportPages } from '../features/report/monthly/reportAnalysis'
import { isIphone } from '../host/device'
import { isPrivacyAgreed } from '../host/PrivacyInitCoordinator'
import { showToast } from '../ui/toast'
import { startup } from './startup'

const withdrawn = ['/report/analysis_year', '/report/analysis_month', '/report/analysis_intro']
/** Reachable before consent, before the start has finished and without a sign-in. */
const open = ['privacyweb', 'debug', 'login_page', 'newUser', 'contact_customer', 'proxy']

/** Ways into an account. */
const signIn = (['main', 'inputPhone', 'inputCode', 'account'] as const).map(loginRoutePath)

/** Where a location leads instead, or nothing when it may be opened. */
export function appRouteRedirect({ path, extra }: RouteState): string | null {
  const log = getLogger('AppLog')
  const names = (words: string[]) => words.some((word) => path.includes(word))
  if (names(withdrawn) && !monthlyReportPages().areOpen) {
    if (userService().isLoggedIn()) showToast('AI报告分析入口已下线')
    return '/report'
  }
  if (path === '/debug/ui' && !isDebugEnabled()) return '/home'
  if (names(open)) return null
  if (!startup.done || !isPrivacyAgreed()) {
    log.info('重定向到隐私协议页面')
    return '/'
  }
  if (!userService().isLoggedIn()) {
    if (signIn.includes(path)) return null
    const isFirstTime = getStoreValue(true, 'is_show_guide', commonStore())
    log.info(isFirstTime ? '重定向到前置引导页' : '重定向到登录页面')
    return isFirstTime ? '/pre_guidance' : '/login_page'
  }
  const userId = userService().currentUserId()
  if (userId !== null && assistantGoalStatus(userId) >= 1) {
    log.info('小助手目标完成中断，重定向到目标引导页面')
    return '/assistant_target_guidance'
  }
  // Which category it is about doesn't stand in its address.
  const isAboutCategory = isJsonObject(extra) && extra.typeName && extra.selectedTime
  if (path === '/reportDetails' && !isAboutCategory) return '/report'
  if (path === '/bill/auto_record_setting' && isIphone()) return '/bill/auto_record_setting/ios'
  return null
}
