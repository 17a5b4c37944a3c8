import type { RiskRulesModel } from '../../../../shared/records/chatRisk'
import { getLogger, listenToLog } from '../../../core/log'
import type { MessageInterceptReject } from '../interceptors'
import { findRiskRule, type RiskRule } from './findRiskRule'

/** A text to be checked, with the rules of that moment. The answer comes by the port that travels along. */
export interface RiskCheckTask {
  text: string
  rules: RiskRulesModel
}

export type RiskCheckAnswer = RiskRule | MessageInterceptReject | null

// The phone's log is on the other side.
listenToLog(({ message }) => self.postMessage(message))

self.onmessage = ({ data, ports }: MessageEvent<RiskCheckTask>) => ports[0]?.postMessage(runRiskTask(data))

function runRiskTask({ text, rules }: RiskCheckTask): RiskCheckAnswer {
  try {
    return findRiskRule(text, rules)
  } catch (error) {
    getLogger('MX_Open_IM').warning(`风控模块 隔离线程任务  任务处理失败: ${error}`)
    return { error: '任务处理失败' }
  }
}
