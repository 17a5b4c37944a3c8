import { z } from 'zod'
import { groupBy } from '../../../shared/groupBy'
import type { ReceiptLineModel } from '../../../shared/records/receipt'
import type { Api } from '../../core/Api'
import { billsOf, bookOf, sidesOf } from '../../core/book'
import { isMoment } from '../../core/dateQueries'
import type { Bill } from '../../core/schema'
import { figuresOf } from './shownBill'

const query = z.object({ date: z.string('日期不正确').refine(isMoment, '日期不正确') })

/** A day as a shop would print it: what each side bought and earned, category by category. */
export function receiptRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/receipt', { query }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    const day = query.date.slice(0, 10)
    const bills = await billsOf(db, book).selectAll().where('day', '=', day).orderBy('flow_time').execute()
    const all = figuresOf(bills)
    const { self, ta, both } = sidesOf(bills, caller.id)
    return {
      date: day,
      receipt_number: `${day.replaceAll('-', '')}${String(book.pair?.id ?? caller.id).padStart(6, '0')}`,
      waiter: '啾朵',
      self_detail: sideOfReceipt(self),
      other_detail: sideOfReceipt(ta),
      match_detail: sideOfReceipt(both),
      total_income: all.income,
      total_expense: all.expense,
      total_balance: all.income - all.expense,
      total_store: all.store,
    }
  })
}

function sideOfReceipt(bills: Bill[]) {
  const { income, expense } = figuresOf(bills)
  return {
    amounts: [...linesOf(bills, 'income'), ...linesOf(bills, 'expense')],
    income,
    expense,
    balance: income - expense,
  }
}

function linesOf(bills: Bill[], kind: 'income' | 'expense'): ReceiptLineModel[] {
  const ofKind = bills.filter(({ flow_type }) => flow_type === kind)
  return [...groupBy(ofKind, ({ category_name }) => category_name)].map(([amount_type, list]) => {
    const sum = figuresOf(list)
    return { amount_type, count: list.length, sub_total: sum.income - sum.expense }
  })
}
