import { sql } from 'kysely'
import type { Book } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Wish } from '../../core/schema'

/** Of one pair, with those that have come true. */
export const mostWishes = 500

/** The wishes of a book. Every reading and changing of wishes starts here. */
export function wishesOf(db: Database, { pair }: Book) {
  return db.selectFrom('wish').where('pair_id', '=', pair?.id ?? 0)
}

/** Every pairing begins with the same ones. */
export async function addStockWishes(change: Change, pairId: number): Promise<void> {
  const copied = sql`is_stock, priority, title, cover, target, unit, method, item`
  await sql`insert into wish (pair_id, ${copied})
    select ${pairId}, ${copied} from wish where pair_id is null order by id`.execute(change)
}

/** One without a plan: what there is a plan for changes only with it. */
export async function requireFreeWish(change: Change, book: Book, id: number): Promise<Wish> {
  const wish = await wishesOf(change, book).selectAll().where('id', '=', id).executeTakeFirst()
  if (!wish) throw new Refusal('这个心愿不存在，或者已经删除了', 404)
  const plans = change.selectFrom('plan').select('id').where('wish_id', '=', id)
  if (await plans.executeTakeFirst()) throw new Refusal('这个心愿已经有存钱计划啦~')
  return wish
}

/** One that hasn't come true either. */
export async function requireOpenWish(change: Change, book: Book, id: number): Promise<Wish> {
  const wish = await requireFreeWish(change, book, id)
  if (wish.completed_at) throw new Refusal('这个心愿已经实现啦~', 404)
  return wish
}
