import type { JsonObject } from '../../../../shared/json'
import { RiskRulesModel, RiskWordItem, riskTypeOf } from '../../../../shared/records/chatRisk'
import { appLocaleManager } from '../../../core/AppLocaleManager'
import { manifestValue } from '../../../core/manifest'
import { getStoreValue, StoreBox, setStoreValue } from '../../../core/StoreBox'
import { single } from '../../../core/single'
import type { SdkMessage } from '../../../host/chatSdk'
import { apiGet } from '../../../net/apiRequest'
import type { MessageInterceptor } from '../interceptors'
import { mxim } from '../MXIM'
import { chatRiskReporter } from './ChatRiskReporter'
import type { RiskCheckAnswer, RiskCheckTask } from './riskWorker'

/** ms. Some expressions never come to an end with some texts. */
const longestCheck = 10_000

/** Looks at the texts that the app sends by itself. What the server has last said about them holds without it too. */
export class ChatRiskService {
  private rules = RiskRulesModel.fromJson({})
  private readonly loaded = new Map<string, RiskRulesModel>()
  private readonly box: StoreBox
  /** Many rules may take their time, and the screen mustn't wait for them. */
  private worker: Worker | null = null

  constructor(private readonly businessId: string) {
    this.box = new StoreBox(`${businessId}_im_risk`)
    void this.loadRiskRules(appLocaleManager().currentLocale.language)
    appLocaleManager().addLocaleListener(({ language }) => void this.loadRiskRules(language))
  }

  readonly checkMessageRisk: MessageInterceptor = async ({ message }) => {
    const text = textOf(message)
    if (text === null || 'revoke' in message.attributes) return { message, extra: {} }
    let rule: RiskCheckAnswer
    try {
      rule = await this.check({ text, rules: this.rules })
    } catch (error) {
      mxim().log.warning(`任务提交失败: ${error}`)
      return { error: '任务提交失败' }
    }
    if (!rule) return { message, extra: {} }
    if ('error' in rule) return rule
    chatRiskReporter().report(text, rule.id, riskTypeOf(rule))
    if (!('words' in rule)) return { error: rule }
    const attributes = { ...message.attributes, riskModel: RiskWordItem.toJson(rule) }
    return { message: { ...message, attributes }, extra: { riskError: rule } }
  }

  private async loadRiskRules(language: string): Promise<void> {
    const key = `risk_${language}`
    const known = this.loaded.get(key)
    if (known) {
      this.rules = known
      return
    }
    const query = { biz: this.businessId }
    const reply = await apiGet('/risk/rule', RiskRulesModel, query, { bizType: 'risk' })
    if (!reply.dataOnSuccess) {
      mxim().log.warning(`服务端获取风险配置失败: ${reply.msg} `)
      return this.loadCachedRiskRules(key)
    }
    this.rules = reply.dataOnSuccess
    this.loaded.set(key, this.rules)
    setStoreValue(RiskRulesModel.toJson(this.rules), key, this.box)
  }

  private loadCachedRiskRules(key: string): void {
    try {
      const text = getStoreValue('', key, this.box)
      if (text) this.rules = RiskRulesModel.fromJson(JSON.parse(text))
    } catch (error) {
      mxim().log.warning(`获取缓存数据失败: ${error}`)
    }
  }

  private async check(task: RiskCheckTask): Promise<RiskCheckAnswer> {
    this.worker ??= new Worker(new URL('./riskWorker.ts', import.meta.url), { type: 'module' })
    const { worker } = this
    worker.onmessage = ({ data }) => mxim().log.warning(data)
    const { port1: answer, port2: reply } = new MessageChannel()
    let limit: ReturnType<typeof setTimeout> | undefined
    try {
      return await new Promise((done) => {
        const fail = (why: string) => {
          mxim().log.warning(`风控模块 隔离线程任务  任务处理失败: ${why}`)
          worker.terminate()
          if (this.worker === worker) this.worker = null
          done({ error: '任务处理失败' })
        }
        limit = setTimeout(() => fail('a rule takes too long'), longestCheck)
        answer.onmessage = ({ data }) => done(data)
        worker.onerror = () => fail('the worker has ended')
        worker.postMessage(task, [reply])
      })
    } finally {
      clearTimeout(limit)
      answer.close()
    }
  }
}

export const chatRiskService = single(() => new ChatRiskService(manifestValue('biz')))

/** Of the app's own kinds only those that hold a "body" have one. */
function textOf({ body, attributes }: SdkMessage): string | null {
  if (body.type === 'text') return body.text
  if (body.type !== 'custom') return null
  const all: JsonObject = { ...body.params, ...attributes }
  return typeof all.body === 'string' ? all.body : null
}
