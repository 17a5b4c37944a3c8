import type { RiskType } from '../../../../shared/records/chatRisk'
import { single } from '../../../core/single'
import { mxim } from '../MXIM'

/** Hears of each rule that a text breaks. Nobody takes its reports yet. */
export class ChatRiskReporter {
  report(_text: string, _ruleId: number, _kind: RiskType): void {
    mxim().log.info('风险上报失败 未携带风险上报对象 ')
  }
}

export const chatRiskReporter = single(() => new ChatRiskReporter())
