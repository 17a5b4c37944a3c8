import { addDays, formatDate } from '../../../shared/dates'
import type { Api } from '../../core/Api'
import {
  type Book,
  billsOf,
  bookOf,
  enteredKinds,
  hasRealPartner,
  isWithin,
  newestFirst,
} from '../../core/book'
import type { Database } from '../../core/database'
import { allDays, lookedThrough, stretchesOf } from './stretches'

/** Days on which a bill is still worth an answer. */
const newsLasts = 7

/** What a person has entered one by one, and no rule has booked. */
const enteredBy = (db: Database, book: Book, userId: number) =>
  billsOf(db, book)
    .where('author_id', '=', userId)
    .where('flow_type', 'in', enteredKinds)
    .where('regular', '=', 0)
    .where('in_bulk', '=', 0)

/** The partner's newest bill to which the caller has said nothing, nor has been told anything that isn't read yet. */
async function unansweredBill(db: Database, book: Book) {
  if (!book.partner || !hasRealPartner(book)) return
  const today = formatDate(new Date())
  return enteredBy(db, book, book.partner.id)
    .where('auto', '=', 0)
    .where('day', '>', addDays(today, -newsLasts))
    .where('day', '<=', today)
    .where(({ not, exists, or, selectFrom }) => {
      const comment = selectFrom('comment')
        .select('id')
        .whereRef('bill_id', '=', 'bill.id')
        .where('author_id', '=', book.userId)
      const reaction = selectFrom('reaction')
        .innerJoin('reaction_user', 'reaction_user.reaction_id', 'reaction.id')
        .select('id')
        .whereRef('bill_id', '=', 'bill.id')
        .where('user_id', '=', book.userId)
      const notice = selectFrom('notice')
        .select('id')
        .whereRef('bill_id', '=', 'bill.id')
        .where('user_id', '=', book.userId)
        .where('is_read', '=', 0)
      return not(or([exists(comment), exists(reaction), exists(notice)]))
    })
    .select(['id', 'category_name', 'amount', 'remark'])
    .$call(newestFirst)
    .limit(1)
    .executeTakeFirst()
}

/** Friendly words that keep a book going. */
export function nudgeRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flow/card', {}, async ({ caller }) => {
    const bill = await unansweredBill(db, await bookOf(db, caller.id))
    if (!bill) return { flow_id: 0 }
    const { id, category_name, amount, remark } = bill
    return { flow_id: id, title: 'Ta记了一笔新账单', amount_type: category_name, amount, remark }
  })

  api.on('GET', '/api/flows/feedback', {}, async ({ caller }) => {
    const book = await bookOf(db, caller.id)
    let days = 0
    for await (const stretch of stretchesOf(billsOf(db, book), allDays, lookedThrough)) {
      const { count } = await enteredBy(db, book, caller.id)
        .where(isWithin(stretch))
        .select(({ fn }) => fn.count<number>('day').distinct().as('count'))
        .executeTakeFirstOrThrow()
      days += count
    }
    return days > 0 ? { content: `你已经记了${days}天账，继续加油～` } : {}
  })
}
