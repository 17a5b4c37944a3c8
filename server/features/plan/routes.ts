import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import { billChanged } from '../bill/messages'
import { deleteBill, findBill } from '../bill/store'

export function planRoutes(api: Api): void {
  api.on('DELETE', '/api/plan/record/:id{[0-9]+}', {}, async ({ caller, param }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const id = Number(param('id'))
      const record = await findBill(change, book, id)
      if (record?.flow_type !== 'store') throw new Refusal('存入记录不存在!', 404)
      await deleteBill(change, book, id)
      if (book.partner) await tell(book.partner.id, billChanged(id))
    }),
  )
}
