import { getLogger } from '../core/log'
import { isDebugEnabled } from '../core/manifest'
import type { RouteState } from '../core/router'
import { userService } from '../features/account/UserService'
import { isPrivacyAgreed } from '../host/PrivacyInitCoordinator'
import { showToast } from '../ui/toast'
import { startup } from './startup'

const withdrawn = ['/report/analysis_year', '/report/analysis_month', '/report/analysis_intro']
/** Reachable before consent, before the start has finished and without a sign-in. */
const open = ['privacyweb', 'debug', 'login_page', 'newUser', 'contact_customer', 'proxy']

/** Ways into an account. */
const signIn = ['/mxlogin', '/mxlogin/phoneinput', '/mxlogin/codeinput', '/mxlogin/account']

/** Where a location leads instead, or nothing when it may be opened. */
export function appRouteRedirect({ path }: RouteState): string | null {
  const log = getLogger('AppLog')
  const names = (words: string[]) => words.some((word) => path.includes(word))
  if (names(withdrawn)) {
    if (userService().isLoggedIn()) showToast('AI报告分析入口已下线')
    return '/report'
  }
  if (path === '/debug/ui' && !isDebugEnabled()) return '/home'
  if (names(open)) return null
  if (!startup.done || !isPrivacyAgreed()) {
    log.info('重定向到隐私协议页面')
    return '/'
  }
  if (!userService().isLoggedIn() && !signIn.includes(path)) {
    log.info('重定向到登录页面')
    return '/login_page'
  }
  return null
}
