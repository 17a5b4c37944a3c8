import type { RiskRulesModel } from '../../../../shared/records/chatRisk'
import { findRiskRule } from './findRiskRule'

/** A text to be checked, with the rules of that moment. The answer comes by the port that travels along. */
export interface RiskCheckTask {
  text: string
  rules: RiskRulesModel
}

self.onmessage = ({ data, ports }: MessageEvent<RiskCheckTask>) =>
  ports[0]?.postMessage(findRiskRule(data.text, data.rules))
