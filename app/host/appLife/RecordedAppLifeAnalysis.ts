import { dateTimeText } from '../../../shared/dates'
import type { JsonObject } from '../../../shared/json'
import { generateCompactUuid } from '../../../shared/records/message'
import { setUserProperties, trackAnalysisEvent, trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import {
  getStoreValue,
  readStoreJsonMap,
  removeStoreValue,
  StoreBox,
  setStoreValue,
  storedKeys,
} from '../../core/StoreBox'
import { AppLifeAnalysis } from './AppLifeAnalysis'

const tickPeriod = 5000
const mostReportedAtOnce = 10

interface UsageRecord {
  /** ms since the epoch */
  created: number
  /** ms, up to the last tick */
  duration: number
}

interface Period extends UsageRecord {
  tickedAt: number
  timer: ReturnType<typeof setInterval>
}

const timeText = (time: number) => dateTimeText(new Date(time))

/** Records of earlier versions hold a number. */
function readRecord({ created, duration }: JsonObject): UsageRecord {
  const time = typeof created === 'string' ? Date.parse(created.replace(' ', 'T')) : created
  if (typeof time === 'number' && Number.isFinite(time) && typeof duration === 'number')
    return { created: time, duration }
  throw new TypeError('it has no times')
}

/**
 * Keeps a record of the running period in the storage. When the app is killed, the next start finds the record and
 * reports it.
 */
export class RecordedAppLifeAnalysis extends AppLifeAnalysis {
  private readonly log = getLogger('MXAppLifeAnalysis')
  private readonly records = new StoreBox('app.life')
  private readonly prefix = `${manifestValue('biz')}_`
  /** Of this page load. */
  private readonly id = generateCompactUuid()
  private readonly name = this.prefix + this.id
  private period: Period | null = null

  override async start(next: () => Promise<void>): Promise<void> {
    // Held as long as the page lives: other tabs see by it that this record isn't left over.
    void navigator.locks.request(this.name, () => new Promise(() => {}))
    await super.start(next)
  }

  /** Of the running period, else what the storage has of it. */
  readSessionRecordText(): string {
    if (this.period) {
      const { created, duration } = this.period
      return JSON.stringify({ created: timeText(created), duration })
    }
    const text = getStoreValue('', this.name, this.records).trim()
    return text.startsWith('{') && text.endsWith('}') ? text : '{}'
  }

  get recordCreatedTime(): Date {
    return new Date(this.record.created)
  }

  /** ms, up to the last tick */
  get recordDuration(): number {
    return this.record.duration
  }

  private get record(): UsageRecord {
    const missing = { created: Date.now(), duration: 0 }
    return readRecord({ ...missing, ...JSON.parse(this.readSessionRecordText()) })
  }

  /** ms. When the ticks have stood still, only they count. */
  get currentUseDuration(): number {
    const sinceTick = this.period ? Math.trunc(performance.now() - this.period.tickedAt) : 0
    return this.recordDuration + (sinceTick < tickPeriod ? sinceTick : 0)
  }

  override async reportAppEnd(reason = '默认'): Promise<void> {
    const { created } = this.period ?? this.record
    const record = { created, duration: this.currentUseDuration }
    this.stopPeriod()
    await this.reportRecord(this.name, reason, () => record)
  }

  protected override trackAppStart(): void {
    this.log.info(`开始事件时间:${timeText(Date.now())},PID:${this.id}`)
    this.stopPeriod()
    const timer = setInterval(() => this.tick(), tickPeriod)
    this.period = { created: Date.now(), duration: 0, tickedAt: performance.now(), timer }
    this.write()
    super.trackAppStart()
  }

  protected override async reportEarlierRuns(): Promise<void> {
    const { held = [] } = await navigator.locks.query()
    const leftOver = storedKeys(this.records)
      .filter((name) => name.startsWith(this.prefix) && !held.some((lock) => lock.name === name))
      .map((name) => ({ name, written: this.writtenAt(name) }))
      .sort((one, other) => other.written - one.written)
    for (const { name } of leftOver.slice(0, mostReportedAtOnce))
      await this.reportRecord(name, '缓存', () => readRecord(readStoreJsonMap(this.records, name)))
  }

  /** By its last tick; 0 for a damaged record. */
  private writtenAt(name: string): number {
    try {
      const { created, duration } = readRecord(readStoreJsonMap(this.records, name))
      return created + duration
    } catch {
      return 0
    }
  }

  /** When that fails the phone's own measure stands in. The record goes in any case. */
  private async reportRecord(name: string, reason: string, read: () => UsageRecord): Promise<void> {
    try {
      this.report(read())
    } catch (error) {
      this.log.warning(`the usage record ${name} can't be reported: ${error}`)
      trackEvent('c_app_end_error', { msg: String(error), from: reason }, { repeatable: false })
      await super.reportAppEnd()
    } finally {
      removeStoreValue(name, this.records)
    }
  }

  private report({ created, duration }: UsageRecord): void {
    const times = `文件创建时间:${timeText(created)}, 结束事件时间:${timeText(Date.now())}`
    this.log.info(`${times}, 计算出来的耗时:${duration}`)
    const end = created + duration
    trackAnalysisEvent({
      name: 'ta_app_end',
      parameters: { __timestamp__: end, version: 208, duration_ms: duration },
    })
    setUserProperties({ total_online_time_ms: duration, __timestamp__: end })
  }

  private tick(): void {
    if (!this.period) return
    this.period.duration += tickPeriod
    this.period.tickedAt = performance.now()
    this.write()
  }

  private write(): void {
    setStoreValue(this.readSessionRecordText(), this.name, this.records)
  }

  private stopPeriod(): void {
    clearInterval(this.period?.timer)
    this.period = null
  }
}
