import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { bookOf, requirePair } from '../../core/book'
import { monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { targetBody } from './rules'
import { budgetOf, saveBudget } from './store'
import { budgetTotals, targetsOf } from './targets'

/** What two people plan for a month. */
export function targetRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/targets', { query: monthQuery }, async ({ caller, query }) =>
    targetsOf(db, await bookOf(db, caller.id), query),
  )

  /** The sum of three budgets: the shared one takes the difference, and nobody's own is touched. */
  api.on('PATCH', '/api/targets/expense', { body: targetBody }, (call) =>
    api.once(call, async (change, tell) => {
      const { target_amount, ...month } = call.body
      const book = await bookOf(change, call.caller.id)
      const { self, ta } = await budgetTotals(change, book, month)
      if (target_amount < self + ta) throw new Refusal('不能低于你们各自预算的总和哦~')
      const { categories } = await budgetOf(change, book, null, month)
      await saveBudget(change, book, null, month, { total: target_amount - self - ta, categories })
      if (book.partner) await tell(book.partner.id, { type: TMMessageBodyType.saveChange })
    }),
  )

  api.on('PATCH', '/api/targets/income', { body: targetBody }, (call) =>
    api.once(call, async (change, tell) => {
      const { target_amount: income, ...month } = call.body
      const book = await bookOf(change, call.caller.id)
      await change
        .insertInto('month_target')
        .values({ pair_id: requirePair(book, '设置预算').id, ...month, income })
        .onConflict((old) => old.columns(['pair_id', 'year', 'month']).doUpdateSet({ income }))
        .execute()
      if (book.partner) await tell(book.partner.id, { type: TMMessageBodyType.saveChange })
    }),
  )
}
