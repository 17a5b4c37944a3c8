import type { ExpressionBuilder } from 'kysely'
import type { Database } from './database'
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

/** The bills of a book. Every reading, changing and deleting of bills starts here or in `isInBook`. */
export function billsOf(db: Database, book: Book) {
  return db.selectFrom('bill').where(isInBook(book))
}

/** The condition that keeps a query inside the caller's book, whatever ids a request names. */
export function isInBook({ userId, pair }: Book) {
  return ({ and, eb }: ExpressionBuilder<Schema, 'bill'>) =>
    pair ? eb('pair_id', '=', pair.id) : and([eb('pair_id', 'is', null), eb('author_id', '=', userId)])
}
