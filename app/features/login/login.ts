import { LoginType } from '../../../shared/records/loginType'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { clearStoreBox } from '../../core/StoreBox'
import { showToast } from '../../ui/toast'
import { loginAuthStore } from '../account/LoginAuthStore'
import { loginStateNotifier } from '../account/LoginStateNotifier'
import { logout } from '../account/logout'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { loginPost } from './loginApiClient'
import { loginConfig } from './loginConfig'
import { loginRoutePath } from './loginRoutes'

const log = getLogger('mxlogin日志')

/** Signs in, or lets the person choose among several accounts. Else gives the words to show. */
export async function signInWithPhoneCode(digits: string, code: string): Promise<string | null> {
  const accounts = await loginWithPhoneCode(digits, code)
  if (typeof accounts === 'string') return accounts
  const [account] = accounts
  if (accounts.length === 1 && account) {
    log.info(`只绑定了一个: ${account.ID}`)
    await completeLogin(account, LoginType.phone)
  } else {
    log.info(`绑定多个: ${accounts.length}`)
    void appRouter().push(loginRoutePath('account'), { list: accounts, phone: digits })
  }
  return null
}

/** The accounts of the number when the code is right; else the words to show. */
async function loginWithPhoneCode(digits: string, code: string): Promise<MXAuthInfo[] | string> {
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

/** Of several accounts of a number: the server lets the chosen one in. Else gives the words to show. */
export async function confirmChoice({ ID, Token }: MXAuthInfo, digits: string): Promise<string | null> {
  const reply = await loginPost('/login/phone/token', { UserID: ID, Phone: `+86${digits}` }, Token)
  if (reply.code === 200) return null
  log.info(`登录失败 :${reply.msg}`)
  notifyFailure()
  return reply.msg || '登录失败'
}

/** Whether the account is in, or was signed out again because it couldn't be opened. */
type MXLoginRes = 'ok' | 'failLogout'

/** The end of every sign-in. */
export async function completeLogin(authInfo: MXAuthInfo, type: LoginType): Promise<MXLoginRes> {
  // Nothing of another account stays on the screen or goes on listening.
  if (userService().isLoggedIn()) logout('登录其他账号')
  const stored = authInfo.withChannel(type.label)
  loginAuthStore().storeAuthInfo(stored)
  const isOpen = await loginConfig()
    .onAuthorized(stored, type)
    .catch((error) => {
      log.severe(`the account can't be opened: ${error}`, error)
      showToast('登录失败，请稍候重试')
      return false
    })
  if (isOpen) {
    log.info('登录成功')
    log.info('登录成功-更新路由状态')
    loginStateNotifier().notify()
  } else {
    loginAuthStore().clearAuthInfo()
    clearStoreBox(userStore())
    notifyFailure()
  }
  return isOpen ? 'ok' : 'failLogout'
}

function notifyFailure(): void {
  log.info('失败 通知监听者')
  loginStateNotifier().notify()
}
