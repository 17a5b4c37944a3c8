import { formatDate } from '../../shared/dates'
import { enumeration } from '../../shared/enumeration'
import { jsonMapOf, readJsonMap, readJsonString } from '../../shared/json'
import { lenient, record, type ValueOf } from '../../shared/record'
import { abTestStore } from '../core/abTests'
import { getLogger } from '../core/log'
import { manifestValue } from '../core/manifest'
import type { Widened } from '../core/onlineConfig'
import { getStoreValue, hasStoreValue, readStoreJsonMap, StoreBox, setStoreValue } from '../core/StoreBox'
import { deviceId } from '../host/device'
import { apiPost } from './apiRequest'
import { serverSettings } from './serverSettings'

/** For whom the server decides. */
export const MXABType = enumeration('MXABType', {
  userID: { value: 'user_id', prefix: 'u_' },
  deviceID: { value: 'device_id', prefix: 'd_' },
  groupID: { value: 'group_id', prefix: 'g_' },
})

/** What the server is asked for. */
const ExperimentRequest = record({
  experiment: lenient.text,
  variantKey: lenient.text,
  uid: lenient.text,
  decisionID: lenient.text,
  activateType: lenient.text,
})
type ExperimentRequest = ValueOf<typeof ExperimentRequest>

/** What the server decided for a user on a day. */
const ExperimentRecord = record({
  exp: lenient.text,
  decisionID: lenient.text,
  accoutType: lenient.text,
  data: lenient.map,
  cacheDate: lenient.text,
})
type ExperimentRecord = ValueOf<typeof ExperimentRecord>

/** There is no record when the server couldn't be asked. */
export interface ExperimentDecision {
  variantKey: string
  record: ExperimentRecord | null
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
    return { variantKey, record: null }
  }
  try {
    const activateType = MXABType.userID.value
    const request = { experiment, variantKey, uid: userId, decisionID: userId, activateType }
    return { variantKey, record: decisionOfToday(request) ?? (await activate(request)) }
  } catch (error) {
    log.info(`实验进组失败, exp: ${experiment}, key: ${variantKey};异常信息:${error}`)
    return { variantKey, record: null }
  }
}

const boxKey = (experiment: string) => `__${manifestValue('biz')}_${experiment}__`
const today = () => formatDate(new Date(), 'yyyy-M-d')

function decisionOfToday({ experiment, variantKey, decisionID }: ExperimentRequest): ExperimentRecord | null {
  const text = readJsonString(readStoreJsonMap(decisions, boxKey(experiment)), decisionID)
  const kept = text ? ExperimentRecord.fromJson(JSON.parse(text)) : null
  if (kept?.cacheDate !== today() || kept.exp !== experiment) return null
  const result = resultOf(kept)
  return Object.keys(result).length === 0 || variantKey in result ? kept : null
}

async function activate(request: ExperimentRequest): Promise<ExperimentRecord> {
  const { experiment, variantKey, uid, decisionID, activateType } = request
  const type = MXABType.members.find(({ value }) => value === activateType) ?? MXABType.userID
  const body = {
    biz: manifestValue('biz'),
    experiment_name: experiment,
    variant_key: variantKey,
    decision_id: decisionID,
    user_id: type === MXABType.deviceID ? '' : uid,
    prefix: type.prefix,
    device_id: deviceId(),
  }
  const extras = { rsaPubKey: serverSettings().rsaPublicKey }
  const options = { bizType: 'abtest', encryptType: 'rsa', isAsked: false, extras } as const
  const reply = await apiPost('/api/experiments/activate', body, null, options)
  const data = jsonMapOf(reply.data)
  const made = { exp: experiment, decisionID, accoutType: activateType, data, cacheDate: today() }
  if (data.is_dont_store !== true && reply.code !== -1) {
    const kept = readStoreJsonMap(decisions, boxKey(experiment))
    const text = JSON.stringify(ExperimentRecord.toJson(made))
    setStoreValue({ ...kept, [decisionID]: text }, boxKey(experiment), decisions)
  }
  return made
}

/** The values by their keys. */
const resultOf = ({ data }: ExperimentRecord) => readJsonMap(data, 'result')

/** The value of a decision when it is of the asked kind, which the first argument names: '', 0, false, [] or {}. */
export function readExperimentValue<Value>(kind: Value, decision: ExperimentDecision): Widened<Value> | null {
  const { variantKey, record } = decision
  const value = (record && resultOf(record)[variantKey]) ?? null
  const fits = typeof value === typeof kind && Array.isArray(value) === Array.isArray(kind)
  if (value === null || fits) return value as Widened<Value> | null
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
  if (hasStoreValue(key, abTestStore)) return getStoreValue(false, key, abTestStore)
  const isMeant = await filter()
  setStoreValue(isMeant, key, abTestStore)
  return isMeant
}
