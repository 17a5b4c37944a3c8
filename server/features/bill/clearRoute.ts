import { z } from 'zod'
import type { Api } from '../../core/Api'
import { billsOf, bookOf, enteredKinds, isOfSide, isWithin, requirePair } from '../../core/book'
import { datesQuery, periodOf } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { tellNoticesGo } from '../notice/store'
import { billChanged } from './messages'

const id = z
  .string()
  .regex(/^-?\d+$/, '账单归属不正确')
  .transform(Number)
  .optional()
/** `match_id` is the pairing that the page was opened in: whatever is chosen there means its book alone. */
const cleared = z.intersection(datesQuery, z.object({ amount_user: id, match_id: id }))

export function clearRoute(api: Api): void {
  api.on('DELETE', '/api/flows/batch', { query: cleared }, (call) =>
    api.once<{ count: number }>(call, async (change, tell) => {
      const { amount_user, match_id } = call.query
      const book = await bookOf(change, call.caller.id)
      const pair = requirePair(book, '清除账单')
      if (match_id !== undefined && match_id !== pair.id) throw new Refusal('匹配关系有变化，请重新打开页面')
      const bills = billsOf(change, book)
        .where(isWithin(periodOf(call.query)))
        .where('flow_type', 'in', enteredKinds)
        .where(isOfSide(book, amount_user))
      await tellNoticesGo(change, tell, bills)
      const { numDeletedRows } = await change
        .deleteFrom('bill')
        .where('id', 'in', bills.select('id'))
        .executeTakeFirstOrThrow()
      const count = Number(numDeletedRows)
      if (count > 0 && book.partner) await tell(book.partner.id, billChanged(0))
      return { count }
    }),
  )
}
