import { enumeration, type MemberOf } from '../enumeration'
import { type Field, listOf, record, required, strict, type ValueOf } from '../record'

/** What a rule does: it stops a message, or marks it. */
export const RiskType = enumeration('RiskType', {
  riskContent: { value: 'content' },
  riskWord: { value: 'words' },
})
export type RiskType = MemberOf<typeof RiskType>

/** How a rule's text is meant. */
export const MatchPattern = enumeration('MatchPattern', {
  exactMatch: { number: 2 },
  regexMatch: { number: 1 },
})
export type MatchPattern = MemberOf<typeof MatchPattern>

const text = required(strict.text)
const int = required(strict.int)

export const RiskContentItem = record({
  id: int,
  matchPattern: int,
  content: text,
  warning: text,
  source: text,
})
export type RiskContentItem = ValueOf<typeof RiskContentItem>

/** With what stands below a marked message: for its sender, and for everybody else. */
export const RiskWordItem = record({
  id: int,
  matchPattern: int,
  words: text,
  senderTips: text,
  receiverTips: text,
  source: text,
})
export type RiskWordItem = ValueOf<typeof RiskWordItem>

export const riskTypeOf = (rule: RiskContentItem | RiskWordItem): RiskType =>
  'words' in rule ? RiskType.riskWord : RiskType.riskContent

const texts: Field<string[]> = {
  read: (json, key) => strict.optionalTexts.read(json, key) ?? [],
  write: (value) => value,
}

/** What may not be written in a chat, and harmless words that would look so. */
export const RiskRulesModel = record({
  whitelistContent: texts,
  riskContent: listOf(RiskContentItem, { refuseOther: true }),
  riskWords: listOf(RiskWordItem, { refuseOther: true }),
})
export type RiskRulesModel = ValueOf<typeof RiskRulesModel>
