import { z } from 'zod'
import type { Api } from '../../core/Api'
import { billsOf, bookOf, enteredKinds, isOfSide, isWithin, requirePair } from '../../core/book'
import { datesQuery, periodOf } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { tellNoticesGo } from '../notice/store'
import { billChanged } from './messages'
import { removeBills } from './store'
import { type BillsChanged, lastStretch } from './stretches'

const id = z
  .string()
  .regex(/^-?\d+$/, '账单归属不正确')
  .transform(Number)
  .optional()
/** `match_id` is the pairing that the page was opened in: whatever is chosen there means its book alone. */
const cleared = z.intersection(datesQuery, z.object({ amount_user: id, match_id: id }))

export function clearRoute(api: Api): void {
  api.on('DELETE', '/api/flows/batch', { query: cleared }, async (call) => {
    const period = periodOf(call.query)
    const { count } = await api.onceInSteps<BillsChanged>(call, async (change, tell, last) => {
      const { amount_user, match_id } = call.query
      const book = await bookOf(change, call.caller.id)
      const pair = requirePair(book, '清除账单')
      const meant = last?.pair_id ?? match_id
      if (meant !== undefined && meant !== pair.id) throw new Refusal('匹配关系有变化，请重新打开页面')
      const entered = billsOf(change, book)
        .where('flow_type', 'in', enteredKinds)
        .where(isOfSide(book, amount_user))
      const stretch = await lastStretch(entered, { ...period, until: last?.rest ?? period.until })
      const bills = entered.where(isWithin(stretch))
      await tellNoticesGo(change, tell, bills)
      const count = (last?.count ?? 0) + (await removeBills(change, book, bills))
      if (!stretch.rest && count > 0 && book.partner) await tell(book.partner.id, billChanged(0))
      return { pair_id: pair.id, count, rest: stretch.rest }
    })
    return { count }
  })
}
