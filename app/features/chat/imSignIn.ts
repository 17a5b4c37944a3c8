import { ImAccountModel } from '../../../shared/records/chat'
import type { UserProfileModel } from '../../../shared/records/user'
import { appEventBus } from '../../core/AppEventBus'
import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { host } from '../../host/bridge'
import { connectivityService } from '../../host/ConnectivityService'
import { ChatSdkError, chatSdk } from '../../host/chatSdk'
import { mxPush } from '../../host/push'
import { apiPost } from '../../net/apiRequest'
import { UserProfileRefreshedEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { imService } from './IMService'
import { buildImClientConfig, type ImClientConfig } from './imConfig'
import { type ImLoginResult, type ImUserInfo, MXIMStatus } from './imTypes'
import { registerImListeners } from './incoming'
import { mxim } from './MXIM'

const log = getLogger('IMService')

/** s */
const longestDelay = 128

function* loginRetryDelays(): Generator<number> {
  for (let delay = 1; ; delay = Math.min(delay * 2, longestDelay)) yield delay
}

const setUp = single(() => ({ isBegun: false, registering: null as number | null }))

/** Once, after the consent. From then on whoever is signed in to the app is signed in to the chat too. */
export async function initIMService(): Promise<void> {
  log.info('IM 初始化')
  if (setUp().isBegun) return log.info('IM 已经初始化，无需重复初始化')
  setUp().isBegun = true
  const signIn = () => void registerOrLoginIm(userService().getUserInfo())
  appEventBus().subscribeEvent(UserProfileRefreshedEvent, signIn, 'IMInitializer')
  connectivityService().connection.subscribe(signIn)
  mxim().addListener(imService())
  if (await initImClient(buildImClientConfig())) {
    log.info('IM 初始化成功~~~~~~~')
    signIn()
  } else {
    setUp().isBegun = false
    log.info('IM 初始化失败~~~~~~~')
  }
}

async function initImClient(config: ImClientConfig): Promise<boolean> {
  const im = mxim()
  checkOwnTexts()
  im.config = config
  const lifecycle = appLifecycleTracker().state
  im.log.info(`initIM state : ${lifecycle.value}`)
  lifecycle.subscribe(() => im.log.info(`didChangeAppLifecycleState ${lifecycle.value}`))
  try {
    const { options, pushConfig, extension } = config
    await chatSdk.initialise({ ...options, pushConfig, extSettings: { extension } })
    im.log.info(`init: ${JSON.stringify(options)}`)
    registerImListeners()
    await chatSdk.startCallback()
  } catch (error) {
    im.log.severe(`init im GetStorage fail. ${error}`, error)
    im.ready.complete(false)
    return false
  }
  im.ready.complete(true)
  im.tellListeners((listener) => listener.onReady?.())
  void im.refreshUnreadCount()
  return true
}

/** By the server's rules, which are asked for at once. */
function checkOwnTexts(): void {
  const load = async () => (await import('./risk/ChatRiskService')).chatRiskService()
  mxim().requestInterceptors.push(async (passed) => (await load()).checkMessageRisk(passed))
  load().catch((error) => mxim().log.warning(`服务端获取风险配置失败: ${error}`))
}

/** Nothing for who is signed in to the chat already. */
async function registerOrLoginIm(profile: UserProfileModel | null): Promise<void> {
  if (!profile) return log.info('用户信息为 null ---------不进行聊天注册登录操作')
  // A login of an earlier start goes on without a connection: what the phone has of the chat can be read.
  if (!connectivityService().isOnline.value && !(await chatSdk.isLoggedInBefore()))
    return log.info('网络异常---------不进行聊天注册登录操作')
  const { id, im_name: name, im_token: token } = profile
  if (!name || !token) return registerImAccount(id ?? 0)
  const im = mxim()
  // Somebody has signed in anew, perhaps in another window: the old token opens nothing any more.
  if (im.chatAccount && im.chatAccount !== accountOf(name, token)) await im.logoutIm()
  const isWanted = userService().getUserInfo()?.im_token === token
  if (!isWanted || im.chatUser) return
  log.info(`已有聊天账号 ${name}---开始登录`)
  void loginImAccount(name, token)
}

/** Until the server has made an account for that user; the new profile brings its name and token. */
async function registerImAccount(userId: number): Promise<void> {
  if (setUp().registering === userId) return
  setUp().registering = userId
  const isWanted = () => setUp().registering === userId && userService().currentUserId() === userId
  log.info('用户没有注册聊天---开始注册')
  for (const delay of loginRetryDelays()) {
    const reply = await apiPost('/api/user/im/register', undefined, ImAccountModel, { isAsked: false })
    const { im_token: _secret, ...account } = reply.dataOnSuccess ?? {}
    log.info(reply.isSuccess ? `注册成功: ${JSON.stringify(account)}` : '注册失败')
    if (!isWanted() || (reply.isSuccess && (await refreshUserProfile()))) break
    await pause(delay)
    if (!isWanted()) break
  }
  if (setUp().registering === userId) setUp().registering = null
}

/** `told` hears how it ends, also when somebody signs out meanwhile. */
export async function loginImAccount(
  name: string,
  token: string,
  told?: (isLoggedIn: boolean) => void,
): Promise<void> {
  log.info('开始登录聊天')
  const result = await imLogin(name, token)
  if (result !== 'ok') {
    told?.(false)
    return log.info(`登录聊天失败 ${result}`)
  }
  log.info('登录聊天成功')
  told?.(true)
  await mxPush().syncPushInfo(String(userService().currentUserId() ?? ''), name)
}

const accountOf = (name: string, token: string) => `${name}:${token}`

/** One login at a time: whoever asks for the same one waits for it, another account ends it. */
function imLogin(name: string, token: string): Promise<ImLoginResult> {
  const im = mxim()
  const account = accountOf(name, token)
  if (im.pendingLogin && im.chatAccount === account) return im.pendingLogin.result
  im.pendingLogin?.ended.abort()
  im.chatAccount = account
  const ended = new AbortController()
  const login = { ended, result: logIn(name, token, ended.signal) }
  im.pendingLogin = login
  void login.result.then(() => {
    if (im.pendingLogin === login) im.pendingLogin = null
  })
  return login.result
}

async function logIn(name: string, token: string, ended: AbortSignal): Promise<ImLoginResult> {
  const im = mxim()
  if (!(await im.ready.promise)) {
    im.log.severe('MXIM not init.')
    return 'failLogout'
  }
  registerImListeners()
  if (!(await loginWithRetry(name, token, ended))) return 'failLogout'
  const user = await syncOwnImUserInfo(name)
  im.log.info('Login success')
  im.log.info(`Login ok. ${name}`)
  await afterImLogin()
  if (ended.aborted) return 'failLogout'
  im.chatUser = user
  void im.refreshUnreadCount()
  im.onImStatusChanged(MXIMStatus.logined)
  return 'ok'
}

/** The service asks for a new login after these. */
const codesOfStaleLogin = [200, 218]

/** Tries until it works. False when the login was ended, as by a sign-out. */
async function loginWithRetry(name: string, token: string, ended: AbortSignal): Promise<boolean> {
  const { log } = mxim()
  for (const delay of loginRetryDelays()) {
    try {
      const isLoggedIn = await chatSdk.isLoggedInBefore()
      const former = isLoggedIn ? await chatSdk.currentUser() : null
      if (ended.aborted) return false
      if (!isLoggedIn) await chatSdk.login({ userId: name, pwdOrToken: token, isPassword: false })
      if (ended.aborted) return false
      if (!isLoggedIn || former === name) return true
      log.info(`Logined userId:${former},currten userId:${name}`)
      log.info('当前已登录的id与传入的id不一致，需要重新登录')
      await chatSdk.logout()
    } catch (error) {
      if (ended.aborted) return false
      log.warning(`Login Exception : ${error}`)
      if (error instanceof ChatSdkError && codesOfStaleLogin.includes(error.code))
        await chatSdk.logout().catch((problem) => log.warning(`Logout Exception : ${problem}`))
    }
    log.info(`Login ${delay}s后重新尝试登录`)
    await pause(delay, ended)
    if (ended.aborted) return false
  }
  return false
}

/** Without the server too: a login of an earlier start goes on. */
async function syncOwnImUserInfo(userId: string): Promise<ImUserInfo> {
  const { log } = mxim()
  log.info(`_asyncUserInfo==>userId:${userId},fuid:`)
  const [profile] = await chatSdk.fetchProfiles([userId]).catch(() => [])
  if (profile) return profile
  log.severe(`No userinfo. ${userId}`)
  return { userId, nickname: '', avatarUrl: '' }
}

/** What the phone's own side wants to know of a login. */
async function afterImLogin(): Promise<void> {
  const { config, log } = mxim()
  if (!config) return
  const { channel, sound, pushConfig } = config
  void host.invoke('mx_im', 'initChannel', { channelId: channel.id, channelName: channel.name, sound })
  try {
    await chatSdk.updateImPushStyle({ pushStyle: 1 })
    await chatSdk.updatePushNickname({ nickname: 'TA' })
  } catch (error) {
    log.warning(`update push info error :${error}`)
  }
  await host.invoke('mx_im', 'loginSuccess', {
    honorEnable: true,
    huaweiEnable: pushConfig.enableHWPush,
    meizuEnable: false,
    meizuAppId: '',
    meizuAppKey: '',
  })
}

function pause(seconds: number, ended?: AbortSignal): Promise<void> {
  return new Promise((done) => {
    const timer = setTimeout(done, seconds * 1000)
    ended?.addEventListener('abort', () => {
      clearTimeout(timer)
      done()
    })
  })
}
