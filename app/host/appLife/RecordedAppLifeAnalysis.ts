import { generateCompactUuid } from '../../../shared/records/message'
import { setUserProperties, trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { readStoreJsonMap, removeStoreValue, StoreBox, setStoreValue, storedKeys } from '../../core/StoreBox'
import { AppLifeAnalysis } from './AppLifeAnalysis'

const tickPeriod = 5000
const mostReportedAtOnce = 10

interface Period {
  created: number
  /** ms, up to the last tick */
  duration: number
  tickedAt: number
  timer: ReturnType<typeof setInterval>
}

interface UsageRecord {
  /** ms since the epoch */
  created: number
  /** ms */
  duration: number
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
  private readonly name = this.prefix + generateCompactUuid()
  private period: Period | null = null

  override async start(next: () => Promise<void>): Promise<void> {
    // Held as long as the page lives: other tabs see by it that this record isn't left over.
    void navigator.locks.request(this.name, () => new Promise(() => {}))
    await super.start(next)
  }

  override async reportAppEnd(): Promise<void> {
    const { period } = this
    if (!period) return
    const sinceTick = Math.round(performance.now() - period.tickedAt)
    this.stopPeriod()
    this.report({
      created: period.created,
      duration: period.duration + (sinceTick < tickPeriod ? sinceTick : 0),
    })
    removeStoreValue(this.name, this.records)
  }

  protected override trackAppStart(): void {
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
    const end = created + duration
    trackEvent('ta_app_end', { __timestamp__: end, version: 208, duration_ms: duration })
    setUserProperties({ total_online_time_ms: duration, __timestamp__: end })
  }

  private tick(): void {
    if (!this.period) return
    this.period.duration += tickPeriod
    this.period.tickedAt = performance.now()
    this.write()
  }

  private write(): void {
    if (!this.period) return
    const { created, duration } = this.period
    setStoreValue({ created, duration } satisfies UsageRecord, this.name, this.records)
  }

  private stopPeriod(): void {
    clearInterval(this.period?.timer)
    this.period = null
  }
}
