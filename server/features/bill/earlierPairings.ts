import { type SelectQueryBuilder, sql } from 'kysely'
import { groupBy } from '../../../shared/groupBy'
import { type Book, enteredKinds, isOfSide, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, Schema } from '../../core/schema'
import { addCategory, categoriesOf } from '../category/store'
import { requireRoomForBills } from './roomForBills'
import { allDays, lastStretch } from './stretches'

/** Where the app offers their bills. */
export const earlierPairingsPage = '/history'

/** Those of somebody that have ended, the last one first, with the two as they were then. */
export async function earlierPairings(db: Database, userId: number) {
  const ended = db.selectFrom('pair_member').select('pair_id').where('user_id', '=', userId)
  const members = await db
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .selectAll('pair_member')
    .select(['started_at', 'term_ends_at'])
    .where('pair_id', 'in', ended.where('ended_at', 'is not', null))
    .orderBy('ended_at', 'desc')
    .orderBy('pair_id', 'desc')
    .execute()
  return [...groupBy(members, ({ pair_id }) => pair_id)].flatMap(([id, two]) => {
    const self = two.find(({ user_id }) => user_id === userId)
    const ta = two.find(({ user_id }) => user_id !== userId)
    return self && ta ? [{ id, self, ta }] : []
  })
}
type EarlierPairing = Awaited<ReturnType<typeof earlierPairings>>[number]

const billsOfPairing = (db: Database, id: number) =>
  db.selectFrom('bill').where('pair_id', '=', id).where('flow_type', 'in', enteredKinds)

/** How many bills each side has. */
export async function countsOf(db: Database, { id, self }: EarlierPairing) {
  const { total_count, self_count, both_count } = await billsOfPairing(db, id)
    .select([
      sql<number>`count(*)`.as('total_count'),
      sql<number>`count(*) filter (where owner_id = ${self.user_id})`.as('self_count'),
      sql<number>`count(*) filter (where owner_id is null)`.as('both_count'),
    ])
    .executeTakeFirstOrThrow()
  return { total_count, self_count, both_count, ta_count: total_count - self_count - both_count }
}

/** What a copy has in common with its bill. Its account is only a name: no balance moves a second time. */
const isKept: Record<keyof Bill, boolean> = {
  id: false,
  pair_id: false,
  author_id: false,
  acted_by: false,
  owner_id: false,
  flow_type: true,
  amount: true,
  category_id: false,
  category_name: true,
  category_icon: false,
  remark: true,
  day: true,
  flow_time: true,
  auto: true,
  asset_id: false,
  asset_name: true,
  asset_icon: true,
  images: true,
  request_id: false,
  lat: true,
  lng: true,
  plan_name: false,
  regular: true,
  balance_before: false,
  transfer_id: false,
  in_bulk: false,
  copy_of: false,
}
const kept = (Object.keys(isKept) as (keyof Bill)[]).filter((column) => isKept[column])

/**
 * Copies the last bills of one side from before a day into the present book, where the present partner takes the place
 * of the former one. What is there already, by an earlier copy too, isn't copied again. Gives how many were, and the day
 * before which there are others.
 */
export async function copyBills(
  change: Change,
  { id, self, ta }: EarlierPairing,
  book: Book,
  side: number | null | undefined,
  until = allDays.until,
): Promise<{ count: number; rest: string | null }> {
  const { pair, partner } = book
  if (!pair || !partner) throw new Refusal('匹配搭子后才能恢复账单哦~')
  const old = billsOfPairing(change, id).where(
    isOfSide({ userId: self.user_id, partner: { id: ta.user_id } }, side),
  )
  const stretch = await lastStretch(old, { ...allDays, until })
  const first = sql`coalesce(bill.copy_of, bill.id)`
  const missing = old
    .where(isWithin(stretch))
    .where(
      sql<boolean>`not exists (select 1 from bill as own where pair_id = ${pair.id} and copy_of = ${first})`,
    )
    .where(
      sql<boolean>`not exists (select 1 from bill as own where pair_id = ${pair.id} and id = ${first} and copy_of is null)`,
    )
  const days = await missing.select('day').execute()
  await requireRoomForBills(
    change,
    book,
    days.map(({ day }) => day),
  )
  await addMissingCategories(change, book, missing)
  const person = (column: string) =>
    sql`iif(${sql.ref(column)} = ${ta.user_id}, ${partner.id}, ${sql.ref(column)})`
  const { numAffectedRows } = await sql`
    insert into bill (${sql.join(kept.map((column) => sql.ref(column)))}, category_id, category_icon,
      pair_id, author_id, acted_by, owner_id, in_bulk, copy_of, request_id)
    select ${sql.join(kept.map((column) => sql.ref(`old.${column}`)))}, category.id, '/icons/' || picture,
      ${pair.id}, ${person('author_id')}, ${person('acted_by')}, ${person('owner_id')}, 1,
      coalesce(copy_of, old.id), lower(hex(randomblob(16)))
    from bill as old join category
      on category.pair_id = ${pair.id} and category.flow_type = old.flow_type and name = category_name
    where old.id in ${missing.select('id')} order by old.id`.execute(change)
  return { count: Number(numAffectedRows), rest: stretch.rest }
}

async function addMissingCategories(
  change: Change,
  book: Book,
  bills: SelectQueryBuilder<Schema, 'bill', object>,
): Promise<void> {
  const known = new Set((await categoriesOf(change, book)).map(({ flow_type, name }) => flow_type + name))
  const named = await bills
    .select(['flow_type', 'category_name as name', 'category_icon'])
    .groupBy(['flow_type', 'category_name'])
    .execute()
  for (const { flow_type, name, category_icon } of named) {
    const picture = category_icon.replace(/^\/icons\//, '')
    if (!known.has(flow_type + name)) await addCategory(change, book, { flow_type, name, picture })
  }
}
