import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { crashReporter } from '../../host/CrashReporter'
import { showToast } from '../../ui/toast'
import { loginAuthStore } from './LoginAuthStore'
import { loginPost } from './loginApiClient'
import { MXAuthInfo } from './MXAuthInfo'
import { fetchCurrency, fetchStartDay, refreshUserSession } from './profileSync'
import { userService } from './UserService'
import { userStore } from './UserStore'

const log = getLogger('AppLog')

/** The accounts of a number, when the code is right; else the words to show. */
export async function loginWithPhoneCode(digits: string, code: string): Promise<MXAuthInfo[] | string> {
  const reply = await loginPost('/login/phone', { Phone: `+86${digits}`, PhoneCode: code })
  if (reply.code !== 200 || !Array.isArray(reply.data) || reply.data.length === 0)
    return reply.msg || '登录失败'
  try {
    return reply.data.map((account) => MXAuthInfo.fromJson(account))
  } catch (error) {
    log.severe(`an account of the sign-in can't be read: ${error}`)
    return '登录失败'
  }
}

/** The end of every sign-in. Leaves no credentials behind when the profile can't be loaded. */
export async function completeLogin(authInfo: MXAuthInfo, channel: string): Promise<boolean> {
  loginAuthStore().storeAuthInfo(authInfo.withChannel(channel))
  const isReady = await onLoginAuthorized(authInfo)
  if (!isReady) loginAuthStore().clearAuthInfo()
  return isReady
}

async function onLoginAuthorized(authInfo: MXAuthInfo): Promise<boolean> {
  log.info('用户授权成功')
  if (!(await refreshUserSession())) {
    showToast('登录失败，请稍候重试')
    log.info(`登录失败 ---> 拉取用户信息失败了~~ 授权之后的信息:${authInfo}`)
    return false
  }
  crashReporter().setCrashReporterUserId(String(userService().currentUserId()))
  setStoreValue(authInfo.IsNew, 'is_new_user', userStore())
  await fetchCurrency()
  await fetchStartDay()
  await appRouter().go(authInfo.IsNew ? '/newUser' : '/home')
  if (getStoreValue(true, 'is_first_launched', userStore())) {
    setStoreValue(false, 'is_first_launched', userStore())
    trackEvent('download_app_start')
  }
  return true
}
