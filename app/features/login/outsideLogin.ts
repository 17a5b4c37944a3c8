import type { JsonObject } from '../../../shared/json'
import { isJsonObject, readJsonMap, readJsonString } from '../../../shared/json'
import { lenient, record, type ValueOf } from '../../../shared/record'
import { LoginType } from '../../../shared/records/loginType'
import { getLogger } from '../../core/log'
import { host } from '../../host/bridge'
import { showToast } from '../../ui/toast'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { completeLogin } from './login'
import { loginPost } from './loginApiClient'

const log = getLogger('mxlogin日志')
const channel = 'mxmid/channel'

/** What another app answers when it is asked who somebody is. */
const MXAuthState = record({
  success: lenient.flag,
  errorCode: lenient.int,
  msg: lenient.text,
  authCode: lenient.text,
  accessToken: lenient.text,
  openId: lenient.text,
  unionId: lenient.text,
})
type MXAuthState = ValueOf<typeof MXAuthState> & { rawData: JsonObject }

const failedCall = { success: false, errorCode: -100_000, msg: '发生异常' }

/** The ways to sign in that the person has agreed to. */
export function tellConsent(types: readonly LoginType[]): void {
  const platforms = types.map(({ platform }) => platform)
  host.invoke(channel, 'mx_login:privacy_ok', platforms).catch(() => {})
}

export async function isAppInstalled({ platform }: LoginType): Promise<boolean> {
  const answer = await host.invoke(channel, 'mx_login:isInstall', { platform }).catch(() => false)
  return answer === true
}

async function authorise({ platform }: LoginType): Promise<MXAuthState> {
  const answer = await host.invoke(channel, 'mx_login:auth', { platform }).catch(() => failedCall)
  const state = isJsonObject(answer) ? answer : failedCall
  return { ...MXAuthState.fromJson(state), rawData: readJsonMap(state, 'rawData') }
}

const bodies: Partial<Record<LoginType['name'], (state: MXAuthState) => JsonObject>> = {
  wechat: ({ authCode }) => ({ Authcode: authCode }),
  qq: ({ accessToken, unionId, openId }) => ({ Accesstoken: accessToken, UnionId: unionId, Openid: openId }),
  apple: ({ rawData }) => ({
    clienttoken: readJsonString(rawData, 'identityToken'),
    clientuserid: readJsonString(rawData, 'userIdentifier'),
    Authcode: readJsonString(rawData, 'authorizationCode'),
  }),
}

const appleWasRefused = -3

/** Has another app say who the person is, and signs in. Every failure is told. */
export async function loginWithSocialAccount(type: LoginType): Promise<void> {
  const state = await authorise(type)
  const body = bodies[type.name]
  if (!state.success || !body) {
    const isRefused = type === LoginType.apple && state.errorCode === appleWasRefused
    log.info(`${type.label}: ${state.errorCode} ${state.msg}`)
    return showToast(isRefused ? '授权失败' : state.msg || '登录失败')
  }
  const reply = await loginPost(`/login/${type.name}`, body(state))
  if (reply.code === 200 && isJsonObject(reply.data)) {
    await completeLogin(MXAuthInfo.fromJson(reply.data), type)
    return
  }
  log.info(`网络-登录失败-${reply.msg}`)
  showToast('登录失败')
}
