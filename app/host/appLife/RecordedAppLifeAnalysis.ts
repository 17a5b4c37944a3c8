import { formatDate } from '../../../shared/dates'
import { generateCompactUuid } from '../../../shared/records/message'
import { setUserProperties, trackAnalysisEvent, trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { readStoreJsonMap, removeStoreValue, StoreBox, setStoreValue, storedKeys } from '../../core/StoreBox'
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

function timeText(time: number): string {
  return `${formatDate(new Date(time), 'yyyy-MM-dd HH:mm:ss')}.${String(time % 1000).padStart(3, '0')}`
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

  /** Of the running period, as it stands in the storage. */
  readSessionRecordText(): string {
    if (!this.period) return '{}'
    const { created, duration } = this.period
    return JSON.stringify({ created, duration } satisfies UsageRecord)
  }

  get recordCreatedTime(): Date {
    return this.period ? new Date(this.period.created) : new Date()
  }

  /** ms, up to the last tick */
  get recordDuration(): number {
    return this.period?.duration ?? 0
  }

  /** ms. When the ticks have stood still, only they count. */
  get currentUseDuration(): number {
    const sinceTick = this.period ? Math.round(performance.now() - this.period.tickedAt) : 0
    return this.recordDuration + (sinceTick < tickPeriod ? sinceTick : 0)
  }

  override async reportAppEnd(): Promise<void> {
    if (!this.period) return
    const record = { created: this.period.created, duration: this.currentUseDuration }
    this.stopPeriod()
    this.report(record)
    removeStoreValue(this.name, this.records)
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
      .map((name) => ({ name, record: this.read(name) }))
      .sort((one, other) => (other.record?.created ?? 0) - (one.record?.created ?? 0))
    for (const { name, record } of leftOver.slice(0, mostReportedAtOnce)) {
      if (record) this.report(record)
      else await super.reportAppEnd()
      removeStoreValue(name, this.records)
    }
  }

  /** Nothing for a damaged record, which is noted. */
  private read(name: string): UsageRecord | null {
    try {
      const { created, duration } = readStoreJsonMap(this.records, name)
      if (typeof created === 'number' && typeof duration === 'number') return { created, duration }
      throw new TypeError('it has no times')
    } catch (error) {
      this.log.warning(`the usage record ${name} can't be read: ${error}`)
      trackEvent('c_app_end_error', { msg: String(error), from: '缓存' }, { repeatable: false })
      return null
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
