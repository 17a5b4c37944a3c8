import type { JsonObject } from '../../../../shared/json'
import { objectOf, record, strict } from '../../../../shared/record'
import { getLogger } from '../../../core/log'
import { host } from '../../../host/bridge'
import { apiGet, apiPost } from '../../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'

const log = getLogger('MxAlipayAuth')

/** Strict: an answer of another form is no answer. */
const Answer = record({
  success: strict.flag,
  msg: strict.text,
  resultCode: strict.text,
  resultData: objectOf(record({ result: strict.text })),
})

/** Binds an account of the payment app: the person agrees there, and the server takes the code that comes back. */
export class AlipayAuthService {
  /** Whether the account is bound now. */
  async startAlipayAuth(): Promise<boolean> {
    try {
      return await this.authorise()
    } catch (error) {
      log.info(`支付宝授权失败 ${error}`)
      return false
    }
  }

  private async authorise(): Promise<boolean> {
    const info = await this.fetchAlipayAuthInfo()
    if (!info) {
      log.info('支付宝授权失败：authInfo为空')
      return false
    }
    const request = { auth_info: info, scheme: 'fenmo' }
    const answer = await host.invoke<JsonObject | null>('mx_alipay_auth', 'auth', request)
    if (!answer) return false
    const { success, msg, resultCode, resultData } = Answer.fromJson(answer)
    log.info(`支付宝授权 success=${success} msg=${msg} code=${resultCode}`)
    const code = parseAuthCode(resultData.result)
    if (code) return this.submitAlipayAuthCode(code)
    log.info('支付宝授权失败：authCode为空')
    return false
  }

  async fetchAlipayAuthInfo(): Promise<string> {
    const { dataOnSuccess: data } = await runWithDelayedLoading(briefWait, () =>
      apiGet('/api/reward/auth/alipay'),
    )
    if (typeof data?.jump_link !== 'string') throw new Error('获取支付宝授权信息失败')
    return data.jump_link
  }

  async submitAlipayAuthCode(code: string): Promise<boolean> {
    log.fine('an authorisation code has come')
    const { isSuccess } = await runWithDelayedLoading(briefWait, () =>
      apiPost('/api/reward/auth/alipay', { auth_code: code }),
    )
    return isSuccess
  }
}

/** The value of "auth_code" among pairs like "a=1&auth_code=2". */
export function parseAuthCode(result: string | null | undefined): string | null {
  const key = 'auth_code='
  const pair = result?.split('&').find((part) => part.startsWith(key))
  return pair?.slice(key.length) ?? null
}
