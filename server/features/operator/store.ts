import { type RawBuilder, sql } from 'kysely'
import type { Database } from '../../core/database'
import { nextSize } from '../../core/nextSize'
import type { PhoneReportTable } from '../../core/schema'
import { othersFirst } from '../../core/Turns'

export const keptFor = 30 * 24 * 60 * 60 * 1000

/** Bytes of one user; of what no user has sent, those of one kind: many events push out no error. */
const mostBytes = 20 * 1024 * 1024
/** What a report takes at most beside its content. */
const rowSize = 400
/** Reports that are looked at in one piece, first and at most, and that go at once: each may lie on a page of its own. */
const [firstSeen, mostSeen, gone] = [100, 5000, 100]
/** Of those that are too old: each may have a megabyte. */
const oldGone = 10

type Report = Omit<PhoneReportTable, 'user_id'>

/**
 * Keeps what phones tell whenever they like. A report that is there already stays as it is; the oldest makes room, so
 * that the book doesn't grow without end.
 */
export function reportKeeper(db: Database, most = mostBytes) {
  const added = new Map<number | string, number>()
  return async (userId: number | null, reports: Report[]): Promise<void> => {
    if (reports.length === 0) return
    await db
      .insertInto('phone_report')
      .values(reports.map((report) => ({ ...report, user_id: userId })))
      .onConflict((conflict) => conflict.column('id').doNothing())
      .execute()
    for (const { kind, content } of reports) {
      const room = userId ?? kind
      added.set(room, rowSize + Buffer.byteLength(content) + (added.get(room) ?? 0))
    }
    for (const [room, size] of added) {
      // Looking at all of them takes time.
      if (size < most / 20) continue
      added.delete(room)
      const isInRoom =
        typeof room === 'number' ? sql`user_id = ${room}` : sql`user_id is null and kind = ${room}`
      await keepNewest(db, isInRoom, most)
    }
  }
}

async function keepNewest(db: Database, isInRoom: RawBuilder<unknown>, most: number): Promise<void> {
  let [oldest, size, some] = [Number.MAX_SAFE_INTEGER, 0, firstSeen]
  for (; size <= most; await othersFirst()) {
    const begin = performance.now()
    const { rows } = await sql<{ place: number; size: number }>`
      select rowid as place, octet_length(content) + ${rowSize} as size from phone_report
      where ${isInRoom} and rowid < ${oldest} order by rowid desc limit ${some}`.execute(db)
    if (rows.length === 0) return
    for (const row of rows) {
      size += row.size
      if (size > most) break
      oldest = row.place
    }
    some = nextSize(some, begin, mostSeen)
  }
  for (let count = gone; count === gone; await othersFirst()) {
    const { numAffectedRows } = await sql`delete from phone_report where rowid in (
      select rowid from phone_report where ${isInRoom} and rowid < ${oldest} order by rowid limit ${gone})`.execute(
      db,
    )
    count = Number(numAffectedRows)
  }
}

/** But no installation: a phone tells of it once. */
export async function forgetOldReports(db: Database): Promise<void> {
  const kinds = db.selectFrom('phone_report').select(({ fn }) => fn.min('kind').as('kind'))
  const after = async (last: string) => (await kinds.where('kind', '>', last).executeTakeFirst())?.kind
  for (let kind = await after(''); kind; kind = await after(kind))
    for (let count = kind === 'install' ? 0 : oldGone; count === oldGone; await othersFirst()) {
      const { numAffectedRows } = await sql`delete from phone_report where rowid in (
        select rowid from phone_report where kind = ${kind} and at < ${Date.now() - keptFor} limit ${oldGone})`.execute(
        db,
      )
      count = Number(numAffectedRows)
    }
}

/** What phones told last, in the order in which it came. */
export async function lastReports(db: Database, kind: string, most: number) {
  const newestFirst = await db
    .selectFrom('phone_report')
    .selectAll()
    .where('kind', '=', kind)
    .orderBy(sql`rowid`, 'desc')
    .limit(most)
    .execute()
  return newestFirst.reverse()
}

export function countReports(db: Database) {
  return db
    .selectFrom('phone_report')
    .select(['kind', ({ fn }) => fn.countAll<number>().as('count'), ({ fn }) => fn.max('at').as('last')])
    .groupBy('kind')
    .execute()
}

export async function answerLogRequests(db: Database, userId: number): Promise<void> {
  await db
    .updateTable('log_request')
    .set({ answered_at: Date.now() })
    .where('user_id', '=', userId)
    .where('answered_at', 'is', null)
    .execute()
}

/** True once for each time that logs of this user were asked for. */
export async function takeNotice(db: Database, userId: number): Promise<boolean> {
  const noticed = await db
    .updateTable('log_request')
    .set({ noticed_at: Date.now() })
    .where('id', '=', ({ selectFrom }) =>
      selectFrom('log_request')
        .select(({ fn }) => fn.min('id').as('id'))
        .where('user_id', '=', userId)
        .where('noticed_at', 'is', null),
    )
    .returning('id')
    .execute()
  return noticed.length > 0
}

/** The variant that a user got once; a new one when there is none, or the experiment has dropped it. */
export async function variantOf(
  db: Database,
  experiment: string,
  userId: number,
  weights: Record<string, number>,
): Promise<string> {
  const kept = await db
    .selectFrom('experiment_variant')
    .select('variant')
    .where('experiment', '=', experiment)
    .where('user_id', '=', userId)
    .executeTakeFirst()
  if (kept && kept.variant in weights) return kept.variant
  const variant = draw(weights)
  await db.replaceInto('experiment_variant').values({ experiment, user_id: userId, variant }).execute()
  return variant
}

function draw(weights: Record<string, number>): string {
  const variants = Object.entries(weights)
  let rest = Math.random() * variants.reduce((total, [, weight]) => total + weight, 0)
  const drawn = variants.find(([, weight]) => {
    rest -= weight
    return rest < 0
  })
  return drawn?.[0] ?? variants[0]?.[0] ?? ''
}
