import { isJsonObject, type JsonObject, readJsonMap } from '../../../shared/json'
import { lenient, record, type ValueOf } from '../../../shared/record'
import type { LoginType } from '../../../shared/records/loginType'
import { textForm } from '../../../shared/textForm'
import { getLogger } from '../../core/log'
import { host } from '../../host/bridge'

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
export type MXAuthState = ValueOf<typeof MXAuthState> & { rawData: JsonObject }

const failedCall = { success: false, errorCode: -100_000, msg: '发生异常' }

/** The ways to sign in that the person has agreed to. */
export function tellConsent(types: readonly LoginType[]): void {
  const platforms = types.map(({ platform }) => platform)
  host.invoke(channel, 'mx_login:privacy_ok', platforms).catch(() => {})
}

export async function isAppInstalled({ name, platform }: LoginType): Promise<boolean> {
  const answer = await host.invoke(channel, 'mx_login:isInstall', { platform }).catch(() => false)
  log.info(`platform installed check: ${name} -> ${answer}`)
  return answer === true
}

export async function authorise({ platform }: LoginType): Promise<MXAuthState> {
  const answer = await host.invoke(channel, 'mx_login:auth', { platform }).catch(() => failedCall)
  const json = isJsonObject(answer) ? answer : failedCall
  const state = { ...MXAuthState.fromJson(json), rawData: readJsonMap(json, 'rawData') }
  const { success, errorCode, msg, openId, unionId } = state
  log.info(textForm('MXAuthState', { success, errorCode, msg, openId, unionId }))
  return state
}
