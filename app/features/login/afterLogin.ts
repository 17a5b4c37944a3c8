import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { crashReporter } from '../../host/CrashReporter'
import { showToast } from '../../ui/toast'
import type { MXAuthInfo } from '../account/MXAuthInfo'
import { refreshUserSession } from '../account/profileSync'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { storeAssistantGoalStatus } from '../assistant/goalStatus'

const log = getLogger('AppLog')

/** From an accepted sign-in to the first page. False, and told, when the profile can't be loaded. */
export async function onLoginAuthorized(authInfo: MXAuthInfo): Promise<boolean> {
  log.info('用户授权成功')
  log.info('开始获取用户信息')
  if (!(await refreshUserSession()) || !userService().isLoggedIn()) {
    showToast('登录失败，请稍候重试')
    log.info(`登录失败 ---> 拉取用户信息失败了~~ 授权之后的信息:${authInfo}`)
    return false
  }
  crashReporter().setCrashReporterUserId(String(userService().currentUserId()))
  setStoreValue(authInfo.IsNew, 'is_new_user', userStore())
  // Whoever isn't new may have finished on another phone what was begun on this one.
  storeAssistantGoalStatus(commonStore(), userService().currentUserId() ?? 0, authInfo.IsNew ? 1 : 0)
  await appRouter().go(authInfo.IsNew ? '/assistant_target_guidance' : '/home')
  trackFirstLogin()
  return true
}

/** Once per installation: the mark outlives a logout. */
function trackFirstLogin(): void {
  if (!getStoreValue(true, 'is_first_launched', commonStore())) return
  setStoreValue(false, 'is_first_launched', commonStore())
  trackEvent('download_app_start')
}
