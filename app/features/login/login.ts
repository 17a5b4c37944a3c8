import { LoginType } from '../../../shared/records/loginType'
import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { crashReporter } from '../../host/CrashReporter'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { loginAuthStore } from '../account/LoginAuthStore'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { fetchCurrency, fetchStartDay, refreshUserSession } from '../account/profileSync'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { loginPost } from './loginApiClient'

const log = getLogger('AppLog')

/** Signs in, or lets the person choose among several accounts. Else gives the words to show. */
export function signInWithPhoneCode(digits: string, code: string): Promise<string | null> {
  return whileLoading(async () => {
    const accounts = await accountsOfNumber(digits, code)
    if (typeof accounts === 'string') return accounts
    const [account] = accounts
    if (accounts.length === 1 && account) await completeLogin(account, LoginType.phone)
    else void appRouter().push('/mxlogin/account', { list: accounts, phone: digits })
    return null
  }, '登录中...')
}

/** When the code is right; else the words to show. */
async function accountsOfNumber(digits: string, code: string): Promise<MXAuthInfo[] | string> {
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

/** Of several accounts of a number: the server lets the chosen one in. */
export async function confirmChoice({ ID, Token }: MXAuthInfo, digits: string): Promise<boolean> {
  const reply = await loginPost('/login/phone/token', { UserID: ID, Phone: `+86${digits}` }, Token)
  return reply.code === 200
}

/** The end of every sign-in. Leaves no credentials behind when the profile can't be loaded. */
export async function completeLogin(authInfo: MXAuthInfo, type: LoginType): Promise<boolean> {
  loginAuthStore().storeAuthInfo(authInfo.withChannel(type.label))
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
