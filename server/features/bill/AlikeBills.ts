import { sql } from 'kysely'
import { minutePattern } from '../../../shared/dates'

/** What is compared of a bill, here or in a file. */
export interface AlikeBill {
  flow_type: string
  /** cents, whatever their sign */
  amount: number
  /** To the minute at least. */
  datetime: string
}

export const alikeColumns = [
  'flow_type',
  'amount',
  sql<string>`day || substr(flow_time, 11, 6)`.as('datetime'),
] as const

/**
 * Finds in a book what comes once more by a file: kind, amount and minute are the same, or only the day where that is
 * enough. Of several alike as many are found as there are.
 */
export class AlikeBills {
  private readonly counts = new Map<string, number>()

  constructor(private readonly moment = minutePattern) {}

  add(bill: AlikeBill): void {
    const key = this.keyOf(bill)
    this.counts.set(key, (this.counts.get(key) ?? 0) + 1)
  }

  find(bill: AlikeBill): boolean {
    const key = this.keyOf(bill)
    const count = this.counts.get(key) ?? 0
    this.counts.set(key, count - 1)
    return count > 0
  }

  private keyOf({ flow_type, amount, datetime }: AlikeBill): string {
    return `${flow_type} ${Math.abs(amount)} ${datetime.slice(0, this.moment.length)}`
  }
}
