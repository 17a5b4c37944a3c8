import { IntoType, PokeType } from '../../../shared/records/analytics'
import type { EventParameters, EventRecorder } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { getOnlineConfig } from '../../core/onlineConfig'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { lookupService, PackageModule } from '../../core/serviceRegistry'
import { single } from '../../core/single'
import { deviceInfoBox } from '../../core/stores'
import { host } from '../bridge'
import { analysisClock } from './AnalysisClock'
import { fetchFrequencyRules, passesRule } from './frequencyRules'

/** What the analytics ask of the app. The app registers one. */
export abstract class AnalyticsHostAdapter {
  /** Empty when nobody is signed in. */
  abstract userId(): string
}

const channel = 'mx_base_analysis'
const unknownUser = 'Invalid_ID'
const log = getLogger('AppAnalysis')

/** Stamps what the app records with number, time and person, and gives it to the phone, which sends it. */
export class AppAnalysis extends PackageModule implements EventRecorder {
  private readonly sequence = new StoreBox('seq_ids_store')

  override firstStartHook(): void {
    host.handle(channel, (method) => {
      if (method !== 'analysis:getUserId') throw new Error(`No implementation found for method ${method}`)
      return this.loadUserId()
    })
    void this.tell('analysis:init')
  }

  override secondStartHook(): void {
    void fetchFrequencyRules()
  }

  trackEvent(name: string, parameters: EventParameters, { repeatable = true }): void {
    void this.track(name, parameters, repeatable)
  }

  trackCmgoEvent(name: string, parameters: EventParameters): void {
    if (getOnlineConfig('intercept_cmgo_event_switch', 0) === 0) {
      log.info(`cmgo 事件:${name} 被拦截了~`)
      return
    }
    void this.record(IntoType.event, name, parameters)
  }

  /** Past all rules, and without number, time and person: for measures, which say nothing of people. */
  trackDirectEvent(name: string, parameters: EventParameters): void {
    void this.tell('analysis:trackT', { ev: name, arg: parameters })
  }

  setUserProperties(properties: EventParameters): void {
    const names = Object.keys(properties)
    const refused = names.filter((name) => !passesRule(PokeType.userSet, name, ''))
    if (refused.length > 0) log.info(`用户属性:${JSON.stringify(refused)} 被频次限制拦截,不提交~~~`)
    if (refused.length === names.length) return
    const wanted = Object.entries(properties).filter(([name]) => !refused.includes(name))
    const arg = {
      ...Object.fromEntries(wanted),
      __seq_id: this.nextSeqId('u'),
      __timestamp__: properties.__timestamp__ ?? analysisClock().nowMillis(),
    }
    void this.tell('analysis:userSet', { arg, user_id: this.loadUserId() })
  }

  private async track(name: string, parameters: EventParameters, repeatable: boolean): Promise<void> {
    if (!passesRule(PokeType.event, name, await this.distinctId(), !repeatable)) {
      log.info(`事件:${name} 被频次限制拦截,不提交~~~`)
      return
    }
    await this.record(IntoType.track, name, { __seq_id: this.nextSeqId('e'), ...parameters })
  }

  private async record(kind: IntoType, name: string, parameters: EventParameters): Promise<void> {
    const arg = Object.fromEntries(
      Object.entries(parameters).filter(([key, value]) => {
        const isGiven = value !== null && value !== undefined
        if (!isGiven) log.info(`业务埋点存在 null 值: key = ${key}`)
        return isGiven
      }),
    )
    arg.__timestamp__ ??= analysisClock().nowMillis()
    log.info(`${name} ${JSON.stringify(arg)}`)
    await this.tell(`analysis:${kind.value}`, { ev: name, arg, user_id: this.loadUserId() })
  }

  /** Whose day it is for what counts once a day: the person, else the phone. */
  private async distinctId(): Promise<string> {
    const user = this.loadUserId()
    return user && user !== unknownUser ? user : String(await this.tell('analysis:distinctID_get'))
  }

  private loadUserId(): string {
    try {
      return lookupService(AnalyticsHostAdapter).userId()
    } catch (error) {
      log.info(`load user_id failed: ${error}`)
      return unknownUser
    }
  }

  private nextSeqId(kind: 'e' | 'u'): number {
    const key = `${kind}_${manifestValue('biz')}_${getStoreValue('', 'deviceid', deviceInfoBox())}`
    const next = getStoreValue(0, key, this.sequence) + 1
    setStoreValue(next, key, this.sequence)
    return next
  }

  /** Nobody waits for a record: one that the phone can't take is logged and gone. */
  private tell(method: string, argument?: unknown): Promise<unknown> {
    return host.invoke(channel, method, argument).catch((error) => log.warning(`${method}: ${error}`))
  }
}

export const appAnalysis = single(() => new AppAnalysis())
