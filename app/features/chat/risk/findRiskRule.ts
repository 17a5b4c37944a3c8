import {
  MatchPattern,
  type RiskContentItem,
  type RiskRulesModel,
  type RiskWordItem,
} from '../../../../shared/records/chatRisk'
import { getLogger } from '../../../core/log'

export type RiskRule = RiskContentItem | RiskWordItem

/** The first rule that a text breaks: those that stop it come before those that only mark it. */
export function findRiskRule(text: string, rules: RiskRulesModel): RiskRule | null {
  const { whitelistContent, riskContent, riskWords } = rules
  const isBroken = (rule: RiskRule) => {
    const [found] = matchOf(text, 'words' in rule ? rule.words : rule.content, rule.matchPattern) ?? []
    return found !== undefined && !whitelistContent.some((harmless) => matchOf(found, harmless))
  }
  return riskContent.find(isBroken) ?? riskWords.find(isBroken) ?? null
}

const expressions = new Map<string, RegExp>()
/** For a pattern that can't be read: the other rules still count. */
const findsNothing = /(?!)/

function matchOf(text: string, pattern: string, matchPattern?: number): RegExpExecArray | null {
  const isExact = matchPattern === MatchPattern.exactMatch.number
  const source = isExact ? pattern.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&') : pattern
  const expression = expressions.get(source) ?? compiled(source)
  expressions.set(source, expression)
  return expression.exec(text)
}

function compiled(source: string): RegExp {
  try {
    return new RegExp(source, 'i')
  } catch (error) {
    getLogger('MX_Open_IM').warning(`风控模块 风险检测  风险匹配  checkRisk异常 : ${error}`)
    return findsNothing
  }
}
