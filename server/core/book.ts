import { type ExpressionBuilder, type SelectQueryBuilder, sql } from 'kysely'
import { addDays } from '../../shared/dates'
import { type BookMonth, bookMonthOfDay, daysOfBookMonth } from '../../shared/months'
import type { Period } from '../../shared/periods'
import type { Database } from './database'
import { today } from './moments'
import { Refusal } from './Refusal'
import type { Pair, Schema, User } from './schema'

/** Whose book a call works on: the caller's with the partner, or the caller's alone. */
export interface Book {
  userId: number
  pair: Pair | null
  /** A person, or the mascot: a user who owns bills but never signs in. */
  partner: User | null
}

export const hasRealPartner = ({ pair }: Book) => pair !== null && pair.term_ends_at === null

/** A change happens inside a transaction, which is a database too. */
export async function bookOf(db: Database, userId: number): Promise<Book> {
  const pair = await db
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_member.pair_id')
    .selectAll('pair')
    .where('user_id', '=', userId)
    .where('ended_at', 'is', null)
    .executeTakeFirst()
  if (!pair) return { userId, pair: null, partner: null }
  const partner = await db
    .selectFrom('pair_member')
    .innerJoin('user', 'user.id', 'pair_member.user_id')
    .selectAll('user')
    .where('pair_id', '=', pair.id)
    .where('user_id', '!=', userId)
    .executeTakeFirst()
  return { userId, pair, partner: partner ?? null }
}

/** What needs two people, such as "一起存钱", is refused without a partner. */
export function requirePair({ pair }: Book, purpose: string): Pair {
  if (!pair) throw new Refusal(`匹配搭子后才能${purpose}哦~`)
  return pair
}

type Two = Pick<Book, 'userId'> & { partner: Pick<User, 'id'> | null }
const wrongOwner = '账单归属不正确'

/** One of the two, or none for what belongs to both: apps name nobody for that, or -1 or -2. Anybody else is refused. */
export function ownerIn({ userId, partner }: Two, named: number | null | undefined): number | null {
  if (!named || named === -1 || named === -2) return null
  if (named !== userId && named !== partner?.id) throw new Refusal(wrongOwner)
  return named
}

/** The condition that a bill is of one side. Nobody named means all bills; 0 is the id of nobody. */
export function isOfSide(two: Two, named: number | null | undefined) {
  if (named === 0) throw new Refusal(wrongOwner)
  const owner = ownerIn(two, named)
  return ({ and, eb }: ExpressionBuilder<Schema, 'bill'>) =>
    named === null || named === undefined ? and([]) : eb('owner_id', owner === null ? 'is' : '=', owner)
}

/** By whose they are: the caller's, the partner's, and those of both, which have no owner. */
export const sidesOf = <Row extends { owner_id: number | null }>(rows: Row[], userId: number) => ({
  self: rows.filter(({ owner_id }) => owner_id === userId),
  ta: rows.filter(({ owner_id }) => owner_id !== null && owner_id !== userId),
  both: rows.filter(({ owner_id }) => owner_id === null),
})

/** What the other one has brought along takes no room from anybody, who couldn't delete it. */
export const isNotOthers = ({ userId }: Pick<Book, 'userId'>) =>
  sql<boolean>`coalesce(brought_by, ${userId}) = ${userId}`

/** Days after which two who share a book may change all of it: a partner of a minute could take away years. */
const daysApart = 7

/** Whether what each had before the match is still only theirs to change or delete. */
export const isApart = ({ pair }: Pick<Book, 'pair'>, day = today()) =>
  pair !== null && pair.started_at.slice(0, 10) > addDays(day, -daysApart)

export function requireNotOthers(book: Pick<Book, 'userId' | 'pair'>, broughtBy: number | null): void {
  if (broughtBy !== null && broughtBy !== book.userId && isApart(book))
    throw new Refusal('这是对方在匹配前就有的，匹配一周后才能修改或删除哦~')
}

/** Enough to find its bills. */
export type NamedBook = Pick<Book, 'userId'> & { pair: Pick<Pair, 'id'> | null }

/** The bills of a book. Every reading, changing and deleting of bills starts here or in `isInBook`. */
export function billsOf(db: Database, book: NamedBook) {
  return db.selectFrom('bill').where(isInBook(book))
}

/** The condition that keeps a query inside the caller's book, whatever ids a request names. */
export function isInBook({ userId, pair }: NamedBook) {
  return ({ and, eb }: ExpressionBuilder<Schema, 'bill'>) =>
    pair
      ? eb('pair_id', '=', pair.id)
      : and([
          eb('pair_id', 'is', null),
          eb('author_id', '=', userId),
          eb('flow_type', 'not in', assetEntryKinds),
        ])
}

/** What people enter, and may bring in, take out or clear at once. Everything else belongs to its plan or account. */
export const enteredKinds = ['expense', 'income']

/** What a book's lists and sums show: savings too. */
export const listedKinds = ['expense', 'income', 'store']

/** Adjustments and transfers only move accounts. They are in no book, so that no partner ever sees them. */
export const assetEntryKinds = ['record', 'transfer']

export function isOwnAssetEntry({ userId }: Pick<Book, 'userId'>) {
  return ({ and, eb }: ExpressionBuilder<Schema, 'bill'>) =>
    and([eb('pair_id', 'is', null), eb('author_id', '=', userId), eb('flow_type', 'in', assetEntryKinds)])
}

/** The condition that a bill lies in a period. */
export function isWithin({ from, until }: Period) {
  return ({ and, eb }: ExpressionBuilder<Schema, 'bill'>) =>
    and([eb('day', '>=', from), eb('day', '<', until)])
}

export const newestFirst = <Row>(bills: SelectQueryBuilder<Schema, 'bill', Row>) =>
  bills.orderBy('day', 'desc').orderBy('flow_time', 'desc').orderBy('id', 'desc')

/** The day on which the months of the book begin. */
export const startDayOf = ({ pair }: Pick<Book, 'pair'>) => pair?.start_day ?? 1

/** The month of the book that runs. */
export const presentMonthOf = (book: Pick<Book, 'pair'>) => bookMonthOfDay(today(), startDayOf(book))

export const daysOfMonth = (book: Book, month: BookMonth) => daysOfBookMonth(month, startDayOf(book))
