import { isJsonObject, jsonMapOf, readJsonBool, readJsonMap, readJsonString } from '../../../shared/json'
import { lenient, record, type ValueOf } from '../../../shared/record'
import { LoginType } from '../../../shared/records/loginType'
import { textForm } from '../../../shared/textForm'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { apiPost } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { completeLogin } from './login'
import { MXLResCode, mxlResCodeOf, resultText } from './MXLResCode'
import { getSsoTokenSetting } from './OneTapCarrier'

const log = getLogger('[MXLogin]')
const busy = '系统繁忙，请稍后再试～'
const bizType = 'mx_login'

/** An account of the phone's number. */
const LoginUserRecord = record({
  token: lenient.text,
  is_new: lenient.flag,
  created_at: lenient.text,
  user_id: lenient.text,
  nickname: lenient.text,
  avatar: lenient.text,
  /** The account hasn't been used on this phone. */
  is_casual: lenient.flag,
  /** Of the reply that lists them. */
  phone: lenient.text,
})
type LoginUserRecord = ValueOf<typeof LoginUserRecord>

/** For logs: never the token. */
function accountText({ user_id, is_casual, is_new, created_at, nickname, avatar }: LoginUserRecord): string {
  const shown = { isCasual: is_casual, isNew: is_new, createdAt: created_at, nickName: nickname, avatar }
  return textForm('MXAuthInfo', { userID: user_id, ...shown })
}

/** Signs in with the phone's own number. True when the person wants to type another one. */
export async function loginWithOneTap(): Promise<boolean> {
  try {
    const { code, msg, token, wantsOther } = await whileLoading(askCarrier, '登录中...')
    if (wantsOther) return true
    const failure =
      code === MXLResCode.ok
        ? await whileLoading(() => signInWith(token), '登录中...')
        : mapLoginErrorText(msg)
    if (failure) showToast(failure)
  } catch (error) {
    log.severe(`一键登录异常: ${error}`, error)
    showToast(busy)
  }
  return false
}

async function askCarrier() {
  const answer = await getSsoTokenSetting()?.auth()
  const json: unknown = typeof answer === 'string' ? JSON.parse(answer) : { msg: '登录失败' }
  const result = jsonMapOf(json)
  const code = mxlResCodeOf(result.code)
  const token = readJsonString(readJsonMap(result, 'auth'), 'token')
  const extra = readJsonMap(result, 'extra')
  const wantsOther = readJsonBool(extra, 'clickOther')
  const msg = readJsonString(result, 'msg')
  // The token itself stays out of the log, which people send in.
  log.info(`sso 登录原生端返回参数 : ${resultText({ code, msg, data: token, extra })}`)
  if (token || wantsOther) return { code, msg, token, wantsOther }
  return { code: MXLResCode.unKnow, msg: msg || '参数错误', token, wantsOther }
}

/** The server knows the accounts of the number; the one that was used last signs in. Gives the words of a failure. */
async function signInWith(token: string): Promise<string> {
  const body = { token, biz: manifestValue('biz') }
  const reply = await apiPost('/api/sso', body, null, { bizType })
  const [first] = Array.isArray(reply.dataOnSuccess?.user_infos) ? reply.dataOnSuccess.user_infos : []
  if (!isJsonObject(first)) {
    log.info(`sso 获取临时登录用户信息失败 : ${reply.code} ${reply.msg}`)
    // The server's words say what helps: to wait, or to try the carrier once more.
    return mapLoginErrorText((!reply.isSuccess && reply.msg) || '登录失败')
  }
  const user = LoginUserRecord.fromJson({ ...first, phone: reply.dataOnSuccess?.phone })
  log.info(accountText(user))
  if (user.is_casual && !(await confirmNewDevice(user))) return '新设备确认失败'
  if ((await completeLogin(authInfoOf(user), LoginType.phone)) === 'ok') showToast('登录成功~')
  return ''
}

async function confirmNewDevice({ user_id, token }: LoginUserRecord): Promise<boolean> {
  const headers = { Authorization: `Bearer ${token}` }
  const body = { user_id, biz: manifestValue('biz') }
  const reply = await apiPost('/api/user/checktoken', body, null, { bizType, headers })
  if (!reply.isSuccess) log.info(`confirmToken error: ${reply.code} ${reply.msg}`)
  return reply.isSuccess
}

const authInfoOf = (user: LoginUserRecord) =>
  MXAuthInfo.fromJson({
    Token: user.token,
    Avatar: '',
    IsNew: user.is_new,
    ID: Number(user.user_id) || 0,
    Nickname: user.nickname,
    CreatedAt: user.created_at,
  })

const technical = /https异常|failed to connect|handshake|socket/i

/** People needn't read what a network says. */
export function mapLoginErrorText(message: string): string {
  const isTechnical = technical.test(message) || message.toLowerCase().includes(manifestValue('sms/host'))
  if (message && !isTechnical) return message
  getLogger('AppLog').severe(`一键登录脱敏错误信息: ${message}`)
  return busy
}
