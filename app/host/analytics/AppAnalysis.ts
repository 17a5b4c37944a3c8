import { IntoType, PokeType } from '../../../shared/records/analytics'
import type { AnalysisEvent, EventParameters, EventRecorder } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { Observable } from '../../core/Observable'
import { getOnlineConfig } from '../../core/onlineConfig'
import { getStoreValue, hasStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { lookupService, PackageModule } from '../../core/serviceRegistry'
import { single } from '../../core/single'
import { host } from '../bridge'
import { deviceId } from '../device'
import { analysisClock } from './AnalysisClock'
import { fetchFrequencyRules, isFirstToday, passesRule } from './frequencyRules'

/** What the analytics ask of the app. The app registers one. */
export abstract class AnalyticsHostAdapter {
  /** Empty when nobody is signed in. */
  abstract userId(): string
}

/** What has gone out, and about whom. */
class AnalysisRecord {
  constructor(
    readonly userId: string,
    readonly params: EventParameters,
  ) {}
}

export class TrackedEvent extends AnalysisRecord {
  constructor(
    userId: string,
    params: EventParameters,
    readonly name: string,
  ) {
    super(userId, params)
  }
}

export class UserPropertiesSet extends AnalysisRecord {}

const channel = 'mx_base_analysis'
const unknownUser = 'Invalid_ID'
/** The measures of use. */
const p0Events = ['ta_app_start', 'ta_app_end', 'c_feature_st', 'c_feature_end']
const log = getLogger('AppAnalysis')

/** Stamps what the app records with number, time and person, and gives it to the phone, which sends it. */
export class AppAnalysis extends PackageModule implements EventRecorder {
  /** The last record; listeners are told of each. */
  readonly eventStream = new Observable<AnalysisRecord | null>(null)
  /** Told of each event before it is stamped. */
  readonly listeners: ((name: string, parameters: EventParameters) => void)[] = []
  private readonly sequence = new StoreBox('seq_ids_store')
  private readonly userInfo = new StoreBox('__analysis_user_info')

  override firstStartHook(): void {
    host.handle(channel, (method) => {
      if (method !== 'analysis:getUserId') throw new Error(`No implementation found for method ${method}`)
      return this.loadUserId()
    })
    this.loadUserId()
    void this.tell('analysis:init')
  }

  override secondStartHook(): void {
    void fetchFrequencyRules()
    this.loadUserId()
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

  trackAnalysisEvent({ name, parameters }: AnalysisEvent): void {
    if (!p0Events.includes(name)) log.info(`当前事件:${name} 不在 P0 事件列表中，请检查~~~~`)
    else if (!/^(c|ta)_/.test(name)) log.info(`当前事件:${name} 名称不规范，请检查~~~~`)
    else void this.track(name, parameters)
  }

  /** Past all rules, and without number, time and person: for measures, which say nothing of people. */
  trackDirectEvent({ name, parameters }: AnalysisEvent): void {
    void this.tell('analysis:trackT', { ev: name, arg: parameters })
  }

  setUserProperties(properties: EventParameters): void {
    const [wanted, refused]: [EventParameters, EventParameters] = [{}, {}]
    for (const [name, value] of Object.entries(properties))
      (passesRule(PokeType.userSet, name, '') ? wanted : refused)[name] = value
    if (Object.keys(refused).length > 0)
      log.info(`用户属性:${JSON.stringify(refused)} 被频次限制拦截,不提交~~~`)
    if (Object.keys(wanted).length === 0) return
    const arg = {
      ...wanted,
      __seq_id: this.nextSeqId('u'),
      __timestamp__: properties.__timestamp__ ?? analysisClock().nowMillis(),
    }
    const user_id = this.loadUserId()
    this.eventStream.value = new UserPropertiesSet(user_id, arg)
    void this.tell('analysis:userSet', { arg, user_id })
  }

  private async track(name: string, parameters: EventParameters, repeatable = true): Promise<void> {
    const person = await this.distinctId()
    if (!repeatable && !isFirstToday(name, person)) return
    if (!passesRule(PokeType.event, name, person, !repeatable)) {
      log.info(`事件:${name} 被频次限制拦截,不提交~~~`)
      return
    }
    await this.record(IntoType.track, name, parameters)
  }

  private async record(kind: IntoType, name: string, parameters: EventParameters): Promise<void> {
    for (const listener of this.listeners) listener(name, parameters)
    const number = kind === IntoType.track ? { __seq_id: this.nextSeqId('e') } : {}
    const arg = Object.fromEntries(
      Object.entries({ ...number, ...parameters }).filter(([key, value]) => {
        const isGiven = value !== null && value !== undefined
        if (!isGiven) log.info(`业务埋点存在 null 值: key = ${key}`)
        return isGiven
      }),
    )
    arg.__timestamp__ ??= analysisClock().nowMillis()
    const user_id = this.loadUserId()
    if (kind === IntoType.track) this.eventStream.value = new TrackedEvent(user_id, arg, name)
    log.info(`${name} ${JSON.stringify(arg)}`)
    await this.tell(`analysis:${kind.value}`, { ev: name, arg, user_id })
  }

  /** Whose day it is for what counts once a day: the person, else the phone. */
  private async distinctId(): Promise<string> {
    const user = this.loadUserId()
    return user && user !== unknownUser ? user : String(await this.tell('analysis:distinctID_get'))
  }

  private loadUserId(): string {
    const userId = this.askForUserId()
    if (!hasStoreValue('user_id', this.userInfo) || getStoreValue('', 'user_id', this.userInfo) !== userId)
      setStoreValue(userId, 'user_id', this.userInfo)
    return userId
  }

  private askForUserId(): string {
    try {
      return lookupService(AnalyticsHostAdapter).userId()
    } catch (error) {
      log.info(`load user_id failed: ${error}`)
      return unknownUser
    }
  }

  private nextSeqId(kind: 'e' | 'u'): number {
    const key = `${kind}_${manifestValue('biz')}_${deviceId()}`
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
