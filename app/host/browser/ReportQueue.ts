import type { JsonObject } from '../../../shared/json'
import { generateCompactUuid } from '../../../shared/records/message'
import type { ReportKind } from '../../../shared/reportKinds'
import { maskSecrets } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { removeStoreValue, StoreBox, storedKeys, tryStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { readStoredRecord } from '../../core/stores'
import { deviceId } from '../device'
import { plainFetch } from '../network'
import { isPrivacyAgreed } from '../PrivacyInitCoordinator'

/** Where each kind of report goes, as the manifest names it. */
const addresses: Record<ReportKind, string> = {
  event: 'redivi/event_url',
  track: 'redivi/event_url',
  trackT: 'redivi/event_url',
  userSet: 'redivi/user_url',
  error: 'tt/report_url',
  crash: 'tt/report_url',
}

interface Report {
  id: string
  kind: ReportKind
  device_id: string
  content: JsonObject
}

const longestBatch = 50
const mostKept = 2000
/** Of one text in a report: a batch has to pass the server, and all reports together the storage. */
const longestText = 2000
/** ms, in which others may join it */
const pauseBeforeSending = 3000
const pauseAfterFailure = 5000

/**
 * What the phone has to tell the people who run the app. It waits in the storage for the privacy consent and the
 * server, through reloads too; each report has an id, so that one which is sent twice counts once.
 */
export class ReportQueue {
  private readonly waiting = new StoreBox('host.reports')
  private timer: ReturnType<typeof setTimeout> | null = null
  private count = 0

  add(kind: ReportKind, content: JsonObject): void {
    const id = generateCompactUuid()
    const report: Report = { id, kind, device_id: deviceId(), content }
    // Keys in the order of time.
    this.count += 1
    const key = `${Date.now()} ${String(this.count).padStart(9, '0')} ${id}`
    const asSent = (_key: string, value: unknown) =>
      typeof value === 'string' ? maskSecrets(value).slice(0, longestText) : value
    const text = JSON.stringify(report, asSent)
    if (!tryStoreValue(text, key, this.waiting)) {
      this.makeRoom()
      tryStoreValue(text, key, this.waiting)
    }
    this.sendSoon()
  }

  /** The storage is full. The rest of the app needs it too. */
  private makeRoom(): void {
    const keys = storedKeys(this.waiting).sort()
    this.forget(keys.slice(0, Math.ceil(keys.length / 2)))
  }

  /** Also what an earlier run has left. */
  sendSoon(): void {
    this.sendIn(pauseBeforeSending)
  }

  private sendIn(pause: number): void {
    this.timer ??= setTimeout(async () => {
      const next = await this.sendAll().then(
        () => pauseBeforeSending,
        () => pauseAfterFailure,
      )
      this.timer = null
      if (storedKeys(this.waiting).length > 0) this.sendIn(next)
    }, pause)
  }

  private async sendAll(): Promise<void> {
    if (!isPrivacyAgreed()) return
    const keys = storedKeys(this.waiting).sort()
    this.forget(keys.slice(0, -mostKept))
    const reports = keys.slice(-mostKept).flatMap((key) => this.read(key) ?? [])
    for (const address of new Set(Object.values(addresses))) {
      const mine = reports.filter(({ report }) => addresses[report.kind] === address)
      for (let start = 0; start < mine.length; start += longestBatch) {
        const batch = mine.slice(start, start + longestBatch)
        await send(
          manifestValue(address),
          batch.map(({ report }) => report),
        )
        this.forget(batch.map(({ key }) => key))
      }
    }
  }

  /** Nothing when another tab has just sent it, or it is damaged; then it goes. */
  private read(key: string): { key: string; report: Report } | null {
    const report = readStoredRecord(this.waiting, key, { fromJson: (json) => json as unknown as Report })
    if (!report) this.forget([key])
    return report && { key, report }
  }

  private forget(keys: string[]): void {
    for (const key of keys) removeStoreValue(key, this.waiting)
  }
}

/** Fails while the server isn't there. What it refuses would be refused again, and counts as sent. */
async function send(address: string, records: unknown[]): Promise<void> {
  const reply = await plainFetch(address, { method: 'POST', body: JSON.stringify({ records }) })
  const { code } = await reply.json()
  if (code >= 500) throw new Error(`the server answers ${code}`)
}

export const reportQueue = single(() => new ReportQueue())
