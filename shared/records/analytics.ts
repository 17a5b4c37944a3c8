import { enumeration, type MemberOf } from '../enumeration'
import { optionalListOf, record, strict, type ValueOf } from '../record'

/** How an event is recorded. */
export const IntoType = enumeration('IntoType', { event: { value: 'event' }, track: { value: 'track' } })
export type IntoType = MemberOf<typeof IntoType>

/** What a frequency rule is for. */
export const PokeType = enumeration('PokeType', {
  userSet: { value: 'user_set', defaultRule: 'once_change' },
  event: { value: 'track', defaultRule: 'always' },
})
export type PokeType = MemberOf<typeof PokeType>

export const PokeRule = record({ poke_type: strict.text, name: strict.text, rule: strict.text })
export type PokeRule = ValueOf<typeof PokeRule>

/** How often what may be reported, as the server says. */
export const FrequencyRulesModel = record({
  list: optionalListOf(PokeRule),
  default_user_set_rule: strict.optionalText,
  default_track_rule: strict.optionalText,
  timestamp: strict.optionalInt,
})
export type FrequencyRulesModel = ValueOf<typeof FrequencyRulesModel>
