import { getLogger } from '../../core/log'
import { isDebugEnabled } from '../../core/manifest'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { loginAuthStore } from '../account/LoginAuthStore'
import { loginPost } from './loginApiClient'

export type SmsBussinessType = 'login' | 'bind'

const recordKeys: Record<SmsBussinessType, string> = { login: 'kPhoneLoginKey', bind: 'kPhoneBindKey' }
const sendPaths: Record<SmsBussinessType, string> = { login: '/sms/login/send', bind: '/sms/bind/send' }

export const codeLength = 6
/** seconds */
export const resendWait = 60
const mostCodes = 10
const tooManyCodes = '发送短信已达10次上限，请24小时后重试'

const now = () => Math.floor(Date.now() / 1000)
const windowLength = () => (isDebugEnabled() ? 600 : 86_400)

interface SendRecord {
  count: number
  /** Seconds since the epoch of the send that opened the running wait. */
  stamp: number
}

/** Kept over restarts: "count+stamp". A damaged text counts as none, and is logged under that name. */
function readRecord(type: SmsBussinessType, nameInLog = '解析保存时间error：'): SendRecord | null {
  const text = getStoreValue('', recordKeys[type], loginAuthStore())
  const match = /^(\d+)\+.*?(\d+)$/.exec(text)
  if (text && !match) getLogger('mxlogin日志').info(nameInLog + text)
  return match && { count: Number(match[1]), stamp: Number(match[2]) }
}

export function canSendSms(type: SmsBussinessType): boolean {
  const record = readRecord(type)
  if (!record) return true
  getLogger('mxlogin日志').info(`发送验证码 次数：${record.count} 时间:${record.stamp}`)
  return now() - record.stamp >= windowLength() || record.count < mostCodes
}

/** 1 to 60; 60 means that nobody has to wait. */
export function smsResendWaitSeconds(type: SmsBussinessType): number {
  const record = readRecord(type)
  // The second in which the code was sent counts as the first one of the wait.
  const elapsed = record ? now() - record.stamp || 1 : 0
  return elapsed >= 1 && elapsed < resendWait ? resendWait - elapsed : resendWait
}

export function recordSmsSend(type: SmsBussinessType): void {
  const old = readRecord(type, '保存时间 error：')
  const age = old ? now() - old.stamp : windowLength()
  const stamp = old && age < resendWait ? old.stamp : now()
  const count = old && age < windowLength() ? old.count + 1 : 1
  setStoreValue(`${count}+${stamp}`, recordKeys[type], loginAuthStore())
}

/** While the app runs: the last code of each kind, as far as the phone knows it. */
const lastCodes = single(() => new Map<SmsBussinessType, { digits: string; code: string }>())

export function wasCodeSentTo(type: SmsBussinessType, digits: string): boolean {
  return lastCodes().get(type)?.digits === digits
}

/** A server that plays the SMS tells the code; empty otherwise. */
export function shownCode(type: SmsBussinessType, digits: string): string {
  return wasCodeSentTo(type, digits) ? (lastCodes().get(type)?.code ?? '') : ''
}

export function typedCode(text: string): string {
  return text.replaceAll(/\D/g, '').slice(0, codeLength)
}

/** True when the server has sent a code. */
export async function sendSmsCode(type: SmsBussinessType, digits: string): Promise<boolean> {
  if (!canSendSms(type)) {
    showToast(tooManyCodes, { replace: true })
    return false
  }
  const { code, data, msg } = await whileLoading(() => loginPost(sendPaths[type], { to: `+86${digits}` }), '')
  if (code !== 200) {
    showToast(msg || '发送失败')
    return false
  }
  recordSmsSend(type)
  const shown = String(data ?? '')
  lastCodes().set(type, { digits, code: shown })
  showToast(`发送成功 ${shown}`.trim())
  return true
}
