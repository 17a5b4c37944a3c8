import { sql } from 'kysely'
import { formatDate } from '../../shared/dates'
import type { Change } from './database'
import { Refusal } from './Refusal'

/** Of one person within a day. Renaming a category changes all its bills. Uploaded files count by themselves. */
const most = { rows: 500_000, bytes: 100 * 1024 * 1024 }
/** So many times as much where a call writes little: whoever has brought much along still enters bills and ends a match. */
const farther = 4

/** What people have written into the book today. A server that starts anew begins to count anew. */
export class StoredToday {
  private day = ''
  private readonly people = new Map<number, { rows: number; bytes: number }>()

  /** Carries out what somebody wants stored, and counts it. Refused where that person has stored too much already. */
  async count<Made>(
    userId: number,
    change: Change,
    { size, bringsMany }: { size: number; bringsMany: boolean },
    carryOut: () => Promise<Made>,
  ): Promise<Made> {
    const today = formatDate(new Date())
    if (today !== this.day) this.people.clear()
    this.day = today
    const stored = this.people.get(userId) ?? { rows: 0, bytes: 0 }
    const times = bringsMany ? 1 : farther
    if (stored.rows >= most.rows * times || stored.bytes >= most.bytes * times)
      throw new Refusal('今天保存的内容太多啦，请明天再试~')
    const before = await rowsMade(change)
    const made = await carryOut()
    const rows = (await rowsMade(change)) - before
    this.people.set(userId, { rows: stored.rows + rows, bytes: stored.bytes + size })
    return made
  }
}

/** By the ids that were given so far. What changes or deletes rows takes no more room. */
async function rowsMade(change: Change): Promise<number> {
  const { rows } = await sql<{ count: number }>`select sum(seq) as count from sqlite_sequence`.execute(change)
  return rows[0]?.count ?? 0
}
