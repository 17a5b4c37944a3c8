import { record, required, strict, type ValueOf } from '../../../shared/record'
import { getLogger } from '../../core/log'
import { apiGet } from '../apiRequest'

/** What lets the phone write to the storage for a while. Times are seconds since the epoch. */
const CosCredentials = record({
  secret_id: required(strict.text),
  secret_key: required(strict.text),
  token: required(strict.text),
  start_time: strict.optionalInt,
  expired_time: required(strict.int),
})
export type CosCredentials = ValueOf<typeof CosCredentials>

const none: CosCredentials = { secret_id: '', secret_key: '', token: '', start_time: null, expired_time: 0 }

/** Asked anew each time. Empty ones after a failure: the storage then says what is wrong. */
export async function fetchCosCredentials(): Promise<CosCredentials> {
  const reply = await apiGet('/file/token/tencent', CosCredentials)
  if (reply.dataOnSuccess) return reply.dataOnSuccess
  getLogger('腾讯云 网络日志').info(`请求密钥失败 http请求失败: ${reply.code} ${reply.msg}`)
  return none
}
