import { isJsonObject, type JsonObject, readJsonString } from '../../../shared/json'
import { LoginType } from '../../../shared/records/loginType'
import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { showToast } from '../../ui/toast'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { completeLogin } from './login'
import { loginPost } from './loginApiClient'
import { authorise, type MXAuthState } from './outsideApps'

const log = getLogger('mxlogin日志')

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

/** One request at a time, whichever page asks. */
const request = single(() => ({ isUnderWay: false }))

/** Has another app say who the person is, and signs in. Every failure is told. */
export async function loginWithSocialAccount(type: LoginType): Promise<void> {
  const state = await authorise(type)
  if (!state.success) {
    log.info(state.msg || '登录失败')
    const isRefused = type === LoginType.apple && state.errorCode === appleWasRefused
    return showToast(isRefused ? '授权失败' : state.msg || '登录失败')
  }
  const body = bodies[type.name]?.(state)
  if (!body) {
    log.info(`登录失败--${type.label}-error:${state.msg}`)
    return showToast('登录失败')
  }
  if (request().isUnderWay) return log.info(`登录授权中--${type.label}`)
  request().isUnderWay = true
  const sent = Object.fromEntries(Object.entries(body).filter(([, value]) => value !== ''))
  const account = await accountOf(type, sent).finally(() => {
    request().isUnderWay = false
  })
  if (account) await completeLogin(account, type)
  else showToast('登录失败')
}

async function accountOf(type: LoginType, body: JsonObject): Promise<MXAuthInfo | null> {
  const { code, data, msg, error } = await loginPost(`/login/${type.name}`, body)
  try {
    if (code === 200 && isJsonObject(data)) return MXAuthInfo.fromJson(data)
    log.info(`网络-登录失败-${msg}--${error ?? code}`)
  } catch (problem) {
    log.severe(`网络-登录失败-${msg}--${problem}`, problem)
  }
  return null
}
