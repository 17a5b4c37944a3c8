import { type RawBuilder, sql } from 'kysely'
import { groupBy } from '../../../shared/groupBy'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, bookOf, enteredKinds, isApart, isOfSide, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, Category } from '../../core/schema'
import { addCategory, categoriesOf, mostCategories } from '../category/store'
import { alikeColumns } from './AlikeBills'
import { ofEarlierMatch, requireRoomForBills } from './roomForBills'
import { type Payment, paymentsNotIn } from './samePayments'
import { allDays, lastStretch, lookedThrough, stretchesOf } from './stretches'

/** Where the app offers their bills. */
export const earlierPairingsPage = '/history'

/** Those of somebody that have ended, the last one first, with the two as they were then. */
export async function earlierPairings(db: Database, userId: number) {
  const { partner } = await bookOf(db, userId)
  const ended = db.selectFrom('pair_member').select('pair_id').where('user_id', '=', userId)
  const members = await db
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .selectAll('pair_member')
    .select(['started_at', 'term_ends_at', 'currency_code'])
    .where('pair_id', 'in', ended.where('ended_at', 'is not', null))
    .orderBy('ended_at', 'desc')
    .orderBy('pair_id', 'desc')
    .execute()
  return [...groupBy(members, ({ pair_id }) => pair_id)].flatMap(([id, two]) => {
    const self = two.find(({ user_id }) => user_id === userId)
    const ta = two.find(({ user_id }) => user_id !== userId)
    return self && ta ? [{ id, self, ta, isAgain: ta.user_id === partner?.id }] : []
  })
}
type EarlierPairing = Awaited<ReturnType<typeof earlierPairings>>[number]

/**
 * Nobody takes along what the partner had brought from a time before the two knew each other. Where the same two are
 * together again, it is all there.
 */
function billsOfPairing(db: Database, { id, self, isAgain }: EarlierPairing) {
  const bills = db.selectFrom('bill').where('pair_id', '=', id).where('flow_type', 'in', enteredKinds)
  if (isAgain) return bills
  return bills
    .where(({ eb, or }) => or([eb('brought_by', 'is', null), eb('brought_by', '=', self.user_id)]))
    .where(({ eb, exists, or, selectFrom }) =>
      or([
        eb('copy_of', 'is', null),
        exists(
          selectFrom('bill as first')
            .innerJoin('pair_member', 'pair_member.pair_id', 'first.pair_id')
            .select('first.id')
            .whereRef('first.id', '=', 'bill.copy_of')
            .where('user_id', '=', self.user_id),
        ),
      ]),
    )
}

/** For stretches: those of which few are wanted would go through all days at once. */
const allOf = (db: Database, { id }: EarlierPairing) => db.selectFrom('bill').where('pair_id', '=', id)

/** How many bills each side has. */
export async function countsOf(db: Database, pairing: EarlierPairing) {
  const counts = { total_count: 0, self_count: 0, both_count: 0, ta_count: 0 }
  for await (const stretch of stretchesOf(allOf(db, pairing), allDays, lookedThrough)) {
    const { total, own, both } = await billsOfPairing(db, pairing)
      .where(isWithin(stretch))
      .select([
        sql<number>`count(*)`.as('total'),
        sql<number>`count(*) filter (where owner_id = ${pairing.self.user_id})`.as('own'),
        sql<number>`count(*) filter (where owner_id is null)`.as('both'),
      ])
      .executeTakeFirstOrThrow()
    counts.total_count += total
    counts.self_count += own
    counts.both_count += both
    counts.ta_count += total - own - both
  }
  return counts
}

/** What a copy has in common with its bill. */
const isKept: Record<keyof Bill, boolean> = {
  id: false,
  pair_id: false,
  author_id: false,
  acted_by: false,
  owner_id: false,
  flow_type: true,
  amount: true,
  category_id: false,
  category_name: false,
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
  entered_by: false,
  brought_by: true,
}
const kept = (Object.keys(isKept) as (keyof Bill)[]).filter((column) => isKept[column])

/** Bills of the present book, at once. */
const mostCompared = 2000

/**
 * Copies the last bills of one side from before a day into the present book. The present partner takes the place of the
 * former one. What is there already, by an earlier copy or a file, isn't copied again. Gives how many were, and the day
 * before which there are others.
 */
export async function copyBills(
  change: Change,
  pairing: EarlierPairing,
  book: Book,
  side: number | null | undefined,
  until = allDays.until,
): Promise<{ count: number; rest: string | null }> {
  const { pair, partner, userId } = book
  if (!pair || !partner) throw new Refusal('匹配搭子后才能恢复账单哦~')
  const { self, ta, isAgain } = pairing
  const old = billsOfPairing(change, pairing).where(
    isOfSide({ userId: self.user_id, partner: { id: ta.user_id } }, side),
  )
  const ofPairing = await lastStretch(allOf(change, pairing), { ...allDays, until })
  // The book may have hundreds on each of these days, and all are compared.
  const ofBook = await lastStretch(billsOf(change, book), ofPairing, mostCompared)
  const stretch = ofBook.rest ? ofBook : ofPairing
  const first = sql<number>`coalesce(bill.copy_of, bill.id)`
  const notCopied = await old
    .where(isWithin(stretch))
    .where(
      sql<boolean>`not exists (select 1 from bill as own where pair_id = ${pair.id} and copy_of = ${first})`,
    )
    .where(
      sql<boolean>`not exists (select 1 from bill as own where pair_id = ${pair.id} and id = ${first} and copy_of is null)`,
    )
    .select(['bill.id', 'day', 'owner_id', first.as('first'), ...paymentColumns, ...alikeColumns])
    .execute()
  const ownerOf = ({ owner_id }: Pick<Bill, 'owner_id'>) =>
    owner_id === null || owner_id === userId ? owner_id : partner.id
  const payments = notCopied.map((bill) => ({ ...bill, owner: ownerOf(bill) }))
  const missing = paymentsNotIn(await paymentsOf(change, book, payments), payments, isAgain)
  if (missing.length === 0) return { count: 0, rest: stretch.rest }
  await requireRoomForBills(
    change,
    book,
    missing.map(({ day }) => day),
    [],
    ofEarlierMatch,
  )
  const sources = anyOf(missing.map(({ id }) => id))
  const categories = JSON.stringify(await presentCategories(change, book, sources))
  const person = (column: string) =>
    sql`iif(${sql.ref(column)} <> ${userId}, ${partner.id}, ${sql.ref(column)})`
  const writer = sql`coalesce(entered_by, author_id)`
  // The other one may not even know of a new match, and copies can be changed at once.
  const owners = isApart(book) ? [userId] : [userId, partner.id]
  // "cross" and "or", and a plus elsewhere, have SQLite look for each bill by its id, and not among all there are.
  const ownAccount = sql`(select asset_id from bill as other cross join asset on asset.id = asset_id
    where (other.id = coalesce(old.copy_of, old.id) or other.copy_of = coalesce(old.copy_of, old.id))
      and user_id in (${sql.join(owners)}) limit 1)`
  const { rows: copies } = await sql<Pick<Bill, 'id' | 'copy_of'>>`
    insert into bill (${sql.join(kept.map((column) => sql.ref(column)))}, category_id, category_name, category_icon,
      pair_id, author_id, acted_by, owner_id, asset_id, entered_by, in_bulk, copy_of, request_id)
    select ${sql.join(kept.map((column) => sql.ref(`old.${column}`)))}, category.value ->> 'id',
      category.value ->> 'name', '/icons/' || (category.value ->> 'picture'),
      ${pair.id}, ${person('author_id')}, ${person('acted_by')}, ${person('owner_id')}, ${ownAccount},
      iif(${writer} = ${person('author_id')}, null, ${writer}), 1,
      coalesce(copy_of, old.id), lower(hex(randomblob(16)))
    from bill as old join json_each(${categories}) as category on category.value ->> 'old' = old.category_id
    where old.id in ${sources} order by old.id returning id, copy_of`.execute(change)
  const firsts = anyOf(missing.map(({ first }) => first))
  await releaseOthers(
    change,
    owners,
    firsts,
    copies.map(({ id }) => id),
  )
  if (isAgain) {
    const oldOf = new Map(missing.map(({ id, first }) => [first, id]))
    await copyTalk(
      change,
      copies.map(({ id, copy_of }) => ({ id, old: oldOf.get(copy_of ?? 0) })),
    )
  }
  return { count: copies.length, rest: stretch.rest }
}

/** In which book a bill has stood first, and whether it came into that by a file. */
const paymentColumns = [
  sql<number>`coalesce(entered_by, author_id)`.as('writer'),
  sql<number | null>`coalesce((select pair_id from bill as first where id = bill.copy_of), pair_id)`.as(
    'origin',
  ),
  sql<number>`coalesce((select in_bulk and copy_of is null from bill as first where id = bill.copy_of),
    in_bulk and copy_of is null)`.as('is_of_file'),
] as const

/** What the book has on the days of these bills. */
async function paymentsOf(change: Change, book: Book, bills: Pick<Bill, 'day'>[]): Promise<Payment[]> {
  return billsOf(change, book)
    .where('day', 'in', anyOf(bills.map(({ day }) => day)))
    .select(['owner_id as owner', ...paymentColumns, ...alikeColumns])
    .execute()
}

/** A bill moves an own account once, in whatever book it can be corrected. */
async function releaseOthers(
  change: Change,
  userIds: number[],
  firsts: RawBuilder<number>,
  ids: number[],
): Promise<void> {
  const ofPayments = sql`(select id from bill where id in ${firsts}
    union all select id from bill where copy_of in ${firsts} and asset_id is not null)`
  await sql`update bill set asset_id = null where id in ${ofPayments} and id not in ${anyOf(ids)}
      and +asset_id in (select id from asset where user_id in (${sql.join(userIds)}))`.execute(change)
}

/** Somebody has given a bill an account. */
export const releaseFromCopies = (change: Change, userId: number, { id, copy_of }: Bill) =>
  releaseOthers(change, [userId], anyOf([copy_of ?? id]), [id])

/** What the same two people have said about the bills. */
async function copyTalk(change: Change, copies: { id: number; old?: number | undefined }[]): Promise<void> {
  const pairs = sql`(select value ->> 'id' as copy_id, value ->> 'old' as old_id from json_each(${JSON.stringify(copies)}))`
  await sql`insert into comment (bill_id, author_id, text, at)
    select copy_id, author_id, text, at from ${pairs} join comment on bill_id = old_id order by id`.execute(
    change,
  )
  await sql`insert into reaction (bill_id, emoji, at)
    select copy_id, emoji, at from ${pairs} join reaction on bill_id = old_id order by id`.execute(change)
  await sql`insert into reaction_user (reaction_id, user_id)
    select new.id, reaction_user.user_id from ${pairs} join reaction as old on old.bill_id = old_id
    join reaction_user on reaction_id = old.id
    join reaction as new on new.bill_id = copy_id and new.emoji = old.emoji
    order by reaction_user.rowid`.execute(change)
}

/**
 * Which category of the present book each of theirs has become, whatever it is called now. A missing one is added while
 * there is room: a former partner may have made hundreds.
 */
async function presentCategories(change: Change, book: Book, bills: RawBuilder<number>) {
  const named = await change
    .selectFrom('bill')
    .leftJoin('category', 'category.id', 'category_id')
    .where('bill.id', 'in', bills)
    .groupBy(['category_id', 'bill.flow_type'])
    .select(['category_id as old', 'bill.flow_type', 'category_name as name', 'category_icon'])
    .select(sql<number>`coalesce(first_id, category_id)`.as('first'))
    .execute()
  const known: Pick<Category, 'id' | 'first_id' | 'flow_type' | 'name' | 'picture'>[] = await categoriesOf(
    change,
    book,
  )
  const present = []
  for (const { old, flow_type, name, category_icon, first } of named) {
    const ofKind = known.filter((category) => category.flow_type === flow_type)
    // Several may have become of one, as where only one of two partners has renamed it.
    const same = ofKind.filter(({ id, first_id }) => (first_id ?? id) === first)
    const isNamed = (one: { name: string }) => one.name === name
    let category = same.find(isNamed) ?? same[0] ?? ofKind.find(isNamed)
    if (!category && ofKind.length >= mostCategories)
      category = ofKind.find((one) => one.name === '其他') ?? ofKind[0]
    if (!category) {
      const values = { flow_type, name, picture: category_icon.replace(/^\/icons\//, '') }
      category = { ...values, id: await addCategory(change, book, values), first_id: null }
      known.push(category)
    }
    present.push({ old, id: category.id, name: category.name, picture: category.picture })
  }
  return present
}
