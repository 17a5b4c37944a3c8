import { sql } from 'kysely'
import { formatDate } from '../../shared/dates'
import { withNeighbours } from './addressOf'
import type { Change } from './database'
import { isFillingUp, isNearlyFull, requireDisk } from './disk'
import { Refusal } from './Refusal'

/** Of one person within a day. Renaming a category changes all its bills. Uploaded files count by themselves. */
const most = { rows: 500_000, bytes: 100 * 1024 * 1024 }
/** So many times as much where a call writes little: whoever has brought much along still enters bills and ends a match. */
const farther = 4
/** Each change leaves a note that it was carried out, and tells the partner's phone. Two busy people make some hundred. */
const mostChanges = 20_000
/**
 * While the disk is nearly full: what is left lasts for days of everybody's single bills. One call may write hundreds, as
 * that of a scheduled one which begins a year ago.
 */
const ofTheLast = { part: 0.02, changes: 2000 }
/** While it fills up: as much as of files. A few accounts would else take the room of everybody's photos. */
const whileItFills = 0.5
/** So many times as much for all who bring much at once from one address. Thousands may share it: single calls go on. */
const ofAddress = 2
/** What each of them may have stored before that counts: a few accounts would else keep all others from any import. */
const little = { rows: 30_000, bytes: 10 * 1024 * 1024 }

/** What people have written into the book today. A server that starts anew begins to count anew. */
export class StoredToday {
  private day = ''
  private readonly stored = new Map<number | string, { rows: number; bytes: number; changes: number }>()

  constructor(private readonly folder: string) {}

  /**
   * Carries out what somebody wants stored, and counts it. Refused where there was too much already, or the last of the disk
   * is left for others.
   */
  async count<Made>(
    userId: number,
    change: Change,
    { size, bringsMany, address }: { size: number; bringsMany: boolean; address: string | null },
    carryOut: () => Promise<Made>,
  ): Promise<Made> {
    if (bringsMany) requireDisk(this.folder)
    const today = formatDate(new Date())
    if (today !== this.day) this.stored.clear()
    this.day = today
    const own = this.stored.get(userId)
    const hasLittle = !own || (own.rows < little.rows && own.bytes < little.bytes)
    const counts = [
      { who: userId, most: bringsMany ? 1 : farther, mostChanges },
      ...(isFillingUp(this.folder)
        ? [{ who: `${userId} while it fills`, most: whileItFills, mostChanges }]
        : []),
      ...(isNearlyFull(this.folder)
        ? [{ who: `${userId} of the last`, most: ofTheLast.part, mostChanges: ofTheLast.changes }]
        : []),
      ...(address && bringsMany
        ? [
            {
              who: withNeighbours(address),
              most: hasLittle ? Number.POSITIVE_INFINITY : ofAddress,
              mostChanges: Number.POSITIVE_INFINITY,
            },
          ]
        : []),
    ].map((count) => ({ ...count, ...(this.stored.get(count.who) ?? { rows: 0, bytes: 0, changes: 0 }) }))
    const isTooMuch = (one: (typeof counts)[number]) =>
      one.rows >= most.rows * one.most || one.bytes >= most.bytes * one.most || one.changes >= one.mostChanges
    if (counts.some(isTooMuch)) throw new Refusal('今天保存的内容太多啦，请明天再试~')
    const before = await sizeOf(change)
    const made = await carryOut()
    const after = await sizeOf(change)
    // With the note that it was carried out.
    const rows = after.rows - before.rows + 1
    // A short call may copy thousands of long bills.
    const bytes = Math.max(size, after.bytes - before.bytes)
    for (const one of counts)
      this.stored.set(one.who, {
        rows: one.rows + rows,
        bytes: one.bytes + bytes,
        changes: one.changes + 1,
      })
    return made
  }
}

/**
 * Of the book. Rows by the ids that were given so far; messages of the chat have a series of their own. What changes or
 * deletes rows takes no more room.
 */
async function sizeOf(change: Change): Promise<{ rows: number; bytes: number }> {
  const { rows } = await sql<{ rows: number; bytes: number }>`
    select coalesce((select sum(seq) from sqlite_sequence), 0) + (select last from chat_series) as rows,
      (page_count - freelist_count) * page_size as bytes
    from pragma_page_count, pragma_freelist_count, pragma_page_size`.execute(change)
  return rows[0] ?? { rows: 0, bytes: 0 }
}
