import { formatDate } from '../../../shared/dates'
import { readJsonInt } from '../../../shared/json'
import { bookMonthOfDay } from '../../../shared/months'
import type { BillFlowModel } from '../../../shared/records/bill'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { Retry } from '../../net/Retry'
import { monthLabelOf, thisBookMonth } from '../book/bookMonths'

/**
 * Decides which month the home page shows: that of the newest bill, or the first one of a new month would hide. Somebody
 * may pick another month, which stays until the partner enters a new bill.
 */
export class HomeMonthChoice {
  /** The month as "2026年12月", none until the newest bill is known. An answer to an older choice chooses nothing. */
  private choice = { month: null as string | null, isPicked: false }
  /** Without an answer it is the present month, which may not be that of the newest bill. */
  private readonly retry = new Retry(() => this.isPicked || this.followNewestBill())
  private isOver = false

  /** `load` runs when the newest bill leads to another month. */
  constructor(private readonly load: () => Promise<boolean>) {}

  get month(): string | null {
    return this.choice.month
  }

  get isPicked(): boolean {
    return this.choice.isPicked
  }

  /** The returned function takes it back, unless another choice has followed. */
  pick(month: string): () => void {
    const before = this.choice
    const picked = { month, isPicked: true }
    this.choice = picked
    return () => {
      if (this.choice === picked) this.choice = before
    }
  }

  /** The first bill of a new month brings that month before any answer does. True when the bill's month is the chosen one. */
  followSaved({ datetime }: BillFlowModel): boolean {
    const month = monthLabelOf(bookMonthOfDay(datetime, commonStore().startDay))
    const isNew = this.month !== null && month > this.month && datetime <= formatDate(new Date())
    if (isNew && !this.isPicked) this.choice = { month, isPicked: false }
    return month === this.month
  }

  /** Whether another month has come, to which that bill has led; null when it leads to none. */
  async followNewestBill(): Promise<boolean | null> {
    const asked = { month: this.month, isPicked: false }
    this.choice = asked
    const reply = await apiGet('/api/flows/latest')
    if (this.isOver) return null
    this.retry.heed(reply)
    if (this.choice !== asked) return null
    const latest = reply.dataOnSuccess
    const month = latest
      ? { year: readJsonInt(latest, 'year'), month: readJsonInt(latest, 'month') }
      : thisBookMonth()
    this.choice = { month: monthLabelOf(month), isPicked: false }
    return this.month === asked.month ? null : this.load()
  }

  readonly end = (): void => {
    this.isOver = true
    this.retry.stop()
  }
}
