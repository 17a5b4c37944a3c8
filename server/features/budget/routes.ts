import type { z } from 'zod'
import { daysBetween } from '../../../shared/dates'
import { type BookMonth, bookMonthBefore } from '../../../shared/months'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { type Book, bookOf, daysOfMonth, ownerIn } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { shownPicture } from '../category/store'
import { budgetBody, mergeTargets } from './rules'
import { type BudgetOwner, budgetOf, isEmpty, saveBudget, spentOn, withoutDeleted } from './store'

export function budgetRoutes(api: Api): void {
  const { db } = api.services

  /** The caller's own budget. */
  api.on('GET', '/api/targets/v2', { query: monthQuery }, async ({ caller, query, origin }) =>
    shownBudget(db, await bookOf(db, caller.id), caller.id, query, origin),
  )

  api.on('GET', '/api/targets/v3', { query: monthQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    return {
      self: await shownBudget(db, book, caller.id, query, origin),
      ta: await shownBudget(db, book, book.partner?.id ?? 0, query, origin),
      both: await shownBudget(db, book, null, query, origin),
    }
  })

  api.on('PATCH', '/api/targets/v2', { body: budgetBody }, (call) =>
    api.once(call, async (change, tell) => {
      const { body, caller } = call
      const book = await bookOf(change, caller.id)
      const owner = ownerIn(book, body.user_id)
      const month = { year: body.year, month: body.month }
      await saveBudget(change, book, owner, month, await newBudget(change, book, owner, month, body))
      if (book.partner) await tell(book.partner.id, { type: TMMessageBodyType.saveChange })
    }),
  )
}

async function newBudget(
  change: Change,
  book: Book,
  owner: BudgetOwner,
  month: BookMonth,
  { use_prev, total_target, type_target_list, changed }: z.infer<typeof budgetBody>,
) {
  if (use_prev) {
    const last = await budgetOf(change, book, owner, bookMonthBefore(month))
    if (isEmpty(last)) throw new Refusal('上个月还没有设置预算哦~')
    return last
  }
  const old = await budgetOf(change, book, owner, month)
  const total = total_target ?? old.total
  if (!type_target_list) return { ...old, total }
  const sent = await withoutDeleted(change, book, type_target_list)
  return { total, categories: changed ? mergeTargets(old.categories, sent, changed) : sent }
}

/** A budget with what was spent so far. */
async function shownBudget(db: Database, book: Book, owner: BudgetOwner, month: BookMonth, origin: string) {
  const { total, categories } = await budgetOf(db, book, owner, month)
  const spent = await spentOn(db, book, owner, month)
  const { from, until } = daysOfMonth(book, month)
  return {
    daily_target: Math.trunc(total / daysBetween(from, until)),
    total_expense: [...spent.values()].reduce((sum, amount) => sum + amount, 0),
    total_target: total,
    has_prev: !isEmpty(await budgetOf(db, book, owner, bookMonthBefore(month))),
    type_target_list: categories.map(({ category_id, target, ...category }) => ({
      amount_type_id: category_id,
      expense: spent.get(category_id) ?? 0,
      target,
      amount_type_icon: shownPicture(category, origin),
      amount_type_name: category.name,
    })),
  }
}
