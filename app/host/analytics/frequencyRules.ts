import { FrequencyRulesModel, PokeRule, PokeType } from '../../../shared/records/analytics'
import { manifestValue } from '../../core/manifest'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { apiGet } from '../../net/apiRequest'

const rules = new StoreBox('mx_frequency_store')
/** By name: the day and person of the last time. */
const lastDays = new StoreBox('day_event')

const defaultKey = (type: PokeType) => `default_${type.value}_rule`
const defaultRule = (type: PokeType) => getStoreValue(type.defaultRule, defaultKey(type), rules)

/** Only the rule that is looked for is read as a whole: there may be hundreds, and events are many. */
function ruleOf(type: PokeType, name: string): string {
  try {
    const list: unknown = JSON.parse(getStoreValue('[]', 'list', rules))
    const own =
      Array.isArray(list) && list.find((rule) => rule.name === name && rule.poke_type === type.value)
    return own ? PokeRule.fromJson(own).rule : defaultRule(type)
  } catch {
    return defaultRule(type)
  }
}

/** Whether the server wants it now. `isCounted`: today's first was noted for it already. */
export function passesRule(type: PokeType, name: string, person: string, isCounted = false): boolean {
  const rule = ruleOf(type, name)
  if (rule === 'close' || rule === 'offline') return false
  return rule !== 'once_per_day' || isCounted || isFirstToday(name, person)
}

/** Asked and noted in one step. */
export function isFirstToday(name: string, person: string): boolean {
  const now = new Date()
  const day = `${now.getFullYear()}_${now.getMonth() + 1}_${now.getDate()}__${person}`
  if (getStoreValue('', name, lastDays) === day) return false
  setStoreValue(day, name, lastDays)
  return true
}

/** Asks for rules that are newer than those of this phone. */
export async function fetchFrequencyRules(): Promise<void> {
  const timestamp = getStoreValue(0, 'timestamp', rules)
  const query = {
    timestamp,
    default_user_set_rule: defaultRule(PokeType.userSet),
    default_track_rule: defaultRule(PokeType.event),
  }
  const path = `/frequency_rules/${manifestValue('biz')}`
  const options = { bizType: 'redivi', encryptType: 'aes' } as const
  const sent = (await apiGet(path, FrequencyRulesModel, query, options)).dataOnSuccess
  if (!sent) return
  if ((sent.timestamp ?? 0) > timestamp) setStoreValue(sent.timestamp, 'timestamp', rules)
  for (const type of PokeType.members) {
    const rule = type === PokeType.event ? sent.default_track_rule : sent.default_user_set_rule
    if (rule) setStoreValue(rule, defaultKey(type), rules)
  }
  if (sent.list?.length) setStoreValue(sent.list.map(PokeRule.toJson), 'list', rules)
}
