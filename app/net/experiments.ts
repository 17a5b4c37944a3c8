import { formatDate } from '../../shared/dates'
import { enumeration } from '../../shared/enumeration'
import { isJsonObject, type JsonObject, readJsonMap, readJsonString } from '../../shared/json'
import { abTestStore } from '../core/abTests'
import { getLogger } from '../core/log'
import { manifestValue } from '../core/manifest'
import { getStoreValue, hasStoreValue, readStoreJsonMap, StoreBox, setStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'
import { apiPost } from './apiRequest'

/** For whom the server decides. */
export const MXABType = enumeration('MXABType', {
  userID: { value: 'user_id', prefix: 'u_' },
  deviceID: { value: 'device_id', prefix: 'd_' },
  groupID: { value: 'group_id', prefix: 'g_' },
})

/** What the server decided for a user; nothing when it couldn't be asked. */
export interface ExperimentDecision {
  variantKey: string
  data: JsonObject | null
}

const decisions = new StoreBox('mx_ab_experiments')
const log = getLogger('ABLogger')

/** Asks once a day, and again for a key that today's answer doesn't have. */
export async function decideExperiment(
  experiment: string,
  variantKey: string,
  userId: string,
): Promise<ExperimentDecision> {
  if (!experiment || !variantKey || !userId) {
    log.info(`实验进组失败,业务参数异常, exp: ${experiment}, key: ${variantKey};decisionID:${userId}`)
    return { variantKey, data: null }
  }
  try {
    const known = decisionOfToday(experiment, variantKey, userId)
    return { variantKey, data: known ?? (await activate(experiment, variantKey, userId)) }
  } catch (error) {
    log.info(`实验进组失败, exp: ${experiment}, key: ${variantKey};异常信息:${error}`)
    return { variantKey, data: null }
  }
}

const boxKey = (experiment: string) => `__${manifestValue('biz')}_${experiment}__`

function decisionOfToday(experiment: string, variantKey: string, userId: string): JsonObject | null {
  const record = readJsonMap(readStoreJsonMap(decisions, boxKey(experiment)), userId)
  if (readJsonString(record, 'cacheDate') !== formatDate(new Date())) return null
  const data = readJsonMap(record, 'data')
  const result = readJsonMap(data, 'result')
  return Object.keys(result).length === 0 || variantKey in result ? data : null
}

async function activate(experiment: string, variantKey: string, userId: string): Promise<JsonObject> {
  const type = MXABType.userID
  const body = {
    biz: manifestValue('biz'),
    experiment_name: experiment,
    variant_key: variantKey,
    decision_id: userId,
    user_id: userId,
    prefix: type.prefix,
    device_id: getStoreValue('', 'deviceid', deviceInfoBox()),
  }
  const options = { bizType: 'abtest', encryptType: 'rsa' } as const
  const reply = await apiPost('/api/experiments/activate', body, null, options)
  const data = isJsonObject(reply.data) ? reply.data : {}
  if (data.is_dont_store !== true && reply.code !== -1) {
    const kept = readStoreJsonMap(decisions, boxKey(experiment))
    const record = { accoutType: type.value, cacheDate: formatDate(new Date()), data }
    setStoreValue({ ...kept, [userId]: record }, boxKey(experiment), decisions)
  }
  return data
}

/** The value of a decision when it is of the asked kind, which the first argument names: '', 0 or false. */
export function readExperimentValue<Value extends string | number | boolean>(
  kind: Value,
  { variantKey, data }: ExperimentDecision,
): Value | null {
  const value = readJsonMap(data ?? {}, 'result')[variantKey] ?? null
  if (value === null || typeof value === typeof kind) return value as Value | null
  log.info(`AB实验取值转换异常, 取值的key是:${variantKey}`)
  return null
}

/** Whether a user is meant at all: found out once, and kept for good. */
export async function readExperimentFilterResult(
  filter: () => Promise<boolean>,
  experiment: string,
  variantKey: string,
  userId: string,
): Promise<boolean> {
  const key = `u${userId}_exp_${experiment}_${variantKey}_filter_result`
  if (!hasStoreValue(key, abTestStore)) setStoreValue(await filter(), key, abTestStore)
  return getStoreValue(false, key, abTestStore)
}
