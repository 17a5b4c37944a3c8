import { addDays, formatDate } from '../../../shared/dates'
import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf, enteredKinds, hasRealPartner, newestFirst } from '../../core/book'
import type { Database } from '../../core/database'
import { type Bills, enteredAnywhere } from './stretches'

/** Days on which a bill is still worth an answer. */
const newsLasts = 7

/** What a person has entered by hand, and no rule has booked. */
const oneByOne = (bills: Bills) => bills.where('regular', '=', 0).where('in_bulk', '=', 0)

/** The partner's newest bill to which the caller has said nothing, nor has been told anything that isn't read yet. */
async function unansweredBill(db: Database, book: Book) {
  if (!book.partner || !hasRealPartner(book)) return
  const today = formatDate(new Date())
  return billsOf(db, book)
    .$call(oneByOne)
    .where('author_id', '=', book.partner.id)
    .where('flow_type', 'in', enteredKinds)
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
    const days = new Set<string>()
    for await (const { some } of enteredAnywhere(db, caller.id)) {
      const kept = await some.$call(oneByOne).select('day').distinct().execute()
      for (const { day } of kept) days.add(day)
    }
    return days.size > 0 ? { content: `你已经记了${days.size}天账，继续加油～` } : {}
  })
}
