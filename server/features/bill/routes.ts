import { z } from 'zod'
import type { Api } from '../../core/Api'
import { type Book, bookOf } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill } from '../../core/schema'
import { readNoticesOfBill } from '../notice/store'
import { billValues, columnsOfValues } from './billValues'
import { billChanged } from './messages'
import { isHttpAddress, isMoment, storedAddress } from './rules'
import { shownBill } from './shownBill'
import { deleteBill, findBill, requireBill, saveNewBill, updateBill } from './store'

const wrongTime = '账单日期不正确'
const moment = z.string(wrongTime).refine(isMoment, wrongTime)

/** Comments and reactions that come along are a stale copy and aren't looked at. */
const billBody = billValues.extend({
  lat: z.number('位置不正确').min(-90, '位置不正确').max(90, '位置不正确').nullish(),
  lng: z.number('位置不正确').min(-180, '位置不正确').max(180, '位置不正确').nullish(),
  date: moment,
  flow_time: moment,
  auto: z.boolean().nullish(),
  asset_icon: z.string().max(1000, '文字过长').nullish(),
  images: z.array(z.unknown()).nullish(),
})

function columnsOf(body: z.infer<typeof billBody>, book: Book, origin: string) {
  return {
    ...columnsOfValues(body, book, origin),
    acted_by: book.userId,
    day: body.date.slice(0, 10),
    flow_time: body.flow_time,
    auto: body.auto ? 1 : 0,
    asset_icon: body.asset_icon ?? '',
    images: JSON.stringify(
      (body.images ?? []).filter(isHttpAddress).map((address) => storedAddress(address, origin)),
    ),
  }
}

/** People change what they entered; savings, adjustments and transfers belong to their plan or account. */
async function requireEntered(change: Change, book: Book, id: number): Promise<Bill> {
  const bill = await requireBill(change, book, id)
  if (bill.flow_type !== 'expense' && bill.flow_type !== 'income')
    throw new Refusal('这条记录不能在这里修改或删除')
  return bill
}

/** Somebody may save a bill as it was; nobody has to hear of that. */
function hasChange(bill: Bill, { acted_by: _, ...values }: ReturnType<typeof columnsOf>): boolean {
  return Object.entries(values).some(([column, value]) => bill[column as keyof Bill] !== value)
}

export function billRoutes(api: Api): void {
  const { db } = api.services

  api.on('POST', '/api/flows', { body: billBody }, async ({ caller, body, origin, requestId }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const bill = await saveNewBill(change, {
        ...columnsOf(body, book, origin),
        pair_id: book.pair?.id ?? null,
        author_id: caller.id,
        request_id: requestId || crypto.randomUUID(),
        // A later change leaves the place as it was.
        lat: body.lat ?? null,
        lng: body.lng ?? null,
      })
      if (book.partner) await tell(book.partner.id, billChanged(bill.id))
      return shownBill(change, bill, origin)
    }),
  )

  api.on('GET', '/api/flows/:id{[0-9]+}', {}, async ({ caller, param, origin }) => {
    const bill = await findBill(db, await bookOf(db, caller.id), Number(param('id')))
    // Without words: a page that is still open stays quiet, others have their own.
    if (!bill) throw new Refusal('', 404)
    await readNoticesOfBill(db, caller.id, bill.id)
    return shownBill(db, bill, origin)
  })

  api.on('PUT', '/api/flows/:id{[0-9]+}', { body: billBody }, async ({ caller, body, param, origin }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const id = Number(param('id'))
      const old = await requireEntered(change, book, id)
      const values = columnsOf(body, book, origin)
      if (!hasChange(old, values)) return shownBill(change, old, origin)
      const bill = await updateBill(change, book, id, values)
      if (book.partner) await tell(book.partner.id, billChanged(id))
      return shownBill(change, bill, origin)
    }),
  )

  api.on('DELETE', '/api/flows/:id{[0-9]+}', {}, async ({ caller, param }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const id = Number(param('id'))
      await requireEntered(change, book, id)
      await deleteBill(change, book, id)
      if (book.partner) await tell(book.partner.id, billChanged(id))
      return null
    }),
  )
}
