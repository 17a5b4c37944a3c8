import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { type AdKind, type AdReport, type AdStatus, adSdk } from '../../host/adSdk'

type AdStatusKey = `${AdKind}.${AdStatus}`
type Listener = (report: AdReport) => void

export const adLog = getLogger('MXMidAD')
const delay = 10

/** Brings what the ad company reports to whoever waits for it. */
export class AdEventHub {
  private readonly listeners = new Map<AdStatusKey, Set<Listener>>()

  /** Until the returned function is called. */
  addListener(key: AdStatusKey, take: Listener): () => void {
    const entry: Listener = (report) => take(report)
    this.listeners.set(key, this.listenersOf(key).add(entry))
    return () => this.listenersOf(key).delete(entry)
  }

  /** Takes the reports on that kind of ad from now on. */
  follow(kind: AdKind): void {
    adSdk.onReport(kind, (report) => {
      const { status, placement, error, extra } = report
      adLog.info(`${kind}.${status} ${placement} ${error || JSON.stringify(extra)}`)
      this.dispatch(`${kind}.${status}`, report)
    })
  }

  /** Later, so that a listener may remove others meanwhile. */
  private dispatch(key: AdStatusKey, report: AdReport): void {
    for (const take of this.listenersOf(key)) {
      setTimeout(() => {
        adLog.info(`_callEvent ${key}`)
        take(report)
      }, delay)
    }
  }

  private listenersOf(key: AdStatusKey): Set<Listener> {
    return this.listeners.get(key) ?? new Set()
  }
}

export const adEventHub = single(() => new AdEventHub())
