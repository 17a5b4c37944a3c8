import { z } from 'zod'
import type { Push } from '../../../shared/records/push'
import type { Api } from '../../core/Api'
import { type Book, bookOf, enteredKinds, requireNotOthers } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Bill, User } from '../../core/schema'
import { accountOfBill, deleteAdjustment } from '../asset/store'
import { categoryColumns } from '../category/store'
import { currencyOf } from '../match/currencies'
import { push } from '../notice/push'
import { readNoticesOfBill } from '../notice/store'
import { billBody, columnOfField, columnsOf } from './billBody'
import { countEnteredBill } from './countEnteredBill'
import { releaseFromCopies } from './earlierPairings'
import { billBooked, billChanged } from './messages'
import { shownBill } from './shownBill'
import {
  deleteBill,
  findBill,
  isInEarlierBook,
  requireBill,
  saveNewBill,
  takeOffAccount,
  updateBill,
} from './store'

const changedBill = billBody.extend({ changed: z.array(z.string()).optional() })

/** People change what they entered; savings and transfers belong to their plan or account. */
async function requireEntered(change: Change, book: Book, id: number): Promise<Bill> {
  const bill = await requireBill(change, book, id)
  if (!enteredKinds.includes(bill.flow_type)) throw new Refusal('这条记录不能在这里修改或删除')
  if (bill.copy_of === null) requireNotOthers(book, bill.brought_by)
  return bill
}

/** For the partner, whose phone may lie there with the app closed. */
function pushedBill({ nickname }: User, { pair }: Book, bill: Bill): Push {
  const kind = bill.flow_type === 'income' ? '收入' : '支出'
  const amount = `${currencyOf(pair?.currency_code).symbol}${(bill.amount / 100).toFixed(2)}`
  return {
    title: `${nickname}记了一笔账`,
    text: [`${kind} ${amount}`, bill.category_name, bill.remark].filter(Boolean).join(' · '),
    route: '/bill/select_transaction_details',
    extra: { flow_id: bill.id },
  }
}

const billIsGone = () => new Refusal('这笔账单已被删除，再次保存会新记一笔', 404)

/** The call that has made a bill comes again with other values. What the partner did to the bill meanwhile stays. */
async function correctBill(
  change: Change,
  book: Book,
  id: number,
  values: ReturnType<typeof columnsOf>,
): Promise<Bill> {
  const bill = await findBill(change, book, id)
  if (!bill) throw billIsGone()
  if (bill.acted_by !== book.userId) throw new Refusal('对方刚刚修改了这笔账单，请到账单里查看')
  return updateBill(change, book, bill, values)
}

/** A bill keeps the account that it has, also the partner's, or the name of one that is gone. */
function assetOfBill(change: Change, book: Book, body: z.infer<typeof changedBill>, old: Bill) {
  const { asset_id, asset_name, asset_icon } = old
  if (body.changed && !body.changed.includes('asset_id')) return {}
  const isKept = (body.asset_id || null) === asset_id && (asset_id !== null || body.asset_name === asset_name)
  return isKept ? { asset_id, asset_name, asset_icon } : accountOfBill(change, book.userId, body.asset_id)
}

/** The category that an open editor still names may be gone by now. */
async function categoryOfBill(change: Change, book: Book, body: z.infer<typeof changedBill>) {
  const isTouched = !body.changed || body.changed.some((field) => /^(flow|amount)_type/.test(field))
  return isTouched ? categoryColumns(change, book, body) : {}
}

/** Two people may edit one bill: a save names what was touched, and the rest stays as the partner has left it. */
function onlyChanged(values: ReturnType<typeof columnsOf>, changed: string[] | undefined) {
  if (!changed) return values
  const touched = Object.entries(columnOfField).filter(([field]) => changed.includes(field))
  const columns = touched.map(([, column]) => [column, values[column]])
  return { ...Object.fromEntries(columns), acted_by: values.acted_by } as Partial<typeof values>
}

/** Somebody may save a bill as it was; nobody has to hear of that. */
function hasChange(bill: Bill, { acted_by: _, ...values }: Partial<ReturnType<typeof columnsOf>>): boolean {
  return Object.entries(values).some(([column, value]) => bill[column as keyof Bill] !== value)
}

const savedQuery = z.object({ request_id: z.string().min(1).max(100) })

export function billRoutes(api: Api): void {
  const { db, settingsFile } = api.services

  /** Whoever comes back to a bill whose answer got lost would put the next one in its place. */
  api.on('GET', '/api/flows/saved', { query: savedQuery }, async ({ caller, query, origin }) => {
    const [id] = await api.madeBefore<number>(caller.id, 'POST /api/flows', query.request_id)
    const bill = id && (await findBill(db, await bookOf(db, caller.id), id))
    return { is_saved: id !== undefined, bill: bill ? await shownBill(db, bill, origin) : null }
  })

  api.on('POST', '/api/flows', { body: billBody }, async (call) => {
    const { caller, body, origin, stored } = call
    const id = await api.once<number>(call, async (change, tell, made) => {
      const book = await bookOf(change, caller.id)
      const values = {
        ...columnsOf(body, book, stored),
        ...(await categoryColumns(change, book, body)),
        ...(await accountOfBill(change, caller.id, body.asset_id)),
      }
      const bill = made
        ? await correctBill(change, book, made, values)
        : await saveNewBill(change, {
            ...values,
            pair_id: book.pair?.id ?? null,
            author_id: caller.id,
            request_id: crypto.randomUUID(),
            // A later change leaves these as they were.
            auto: body.auto ? 1 : 0,
            lat: body.lat ?? null,
            lng: body.lng ?? null,
          })
      if (!made && !body.auto) await countEnteredBill(change, tell, book, settingsFile.read().butler)
      if (book.partner) {
        await tell(book.partner.id, made ? billChanged(bill.id) : billBooked(bill.id))
        if (!made) {
          const content = pushedBill(caller, book, bill)
          await push(change, book.partner.id, 'every_time', content, { bill_id: bill.id })
        }
      }
      return bill.id
    })
    const bill = await findBill(db, await bookOf(db, caller.id), id)
    if (!bill) throw billIsGone()
    return shownBill(db, bill, origin)
  })

  const look = z.object({ glance: z.string().optional() })
  api.on('GET', '/api/flows/:id{[0-9]+}', { query: look }, async ({ caller, param, query, origin }) => {
    const id = Number(param('id'))
    const bill = await findBill(db, await bookOf(db, caller.id), id)
    // Without words: a page that is still open stays quiet, others have their own.
    if (!bill)
      throw new Refusal((await isInEarlierBook(db, caller.id, id)) ? '这笔账单在已经结束的账本里' : '', 404)
    if (!query.glance) await readNoticesOfBill(db, caller.id, bill.id)
    return shownBill(db, bill, origin)
  })

  api.on('PUT', '/api/flows/:id{[0-9]+}', { body: changedBill }, async (call) => {
    const { caller, body, origin, stored } = call
    const id = Number(call.param('id'))
    await api.once(call, async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const old = await requireEntered(change, book, id)
      // Whoever brings this match home would have what somebody else has made of the own words.
      if (old.copy_of !== null && old.entered_by === null) requireNotOthers(book, old.author_id)
      const values = {
        ...onlyChanged(columnsOf(body, book, stored, JSON.parse(old.images)), body.changed),
        ...(await categoryOfBill(change, book, body)),
        ...(await assetOfBill(change, book, body, old)),
      }
      if (!hasChange(old, values)) return
      await updateBill(change, book, old, values)
      if (values.asset_id) await releaseFromCopies(change, caller.id, old)
      if (book.partner) await tell(book.partner.id, billChanged(id))
    })
    return shownBill(db, await requireBill(db, await bookOf(db, caller.id), id), origin)
  })

  api.on('DELETE', '/api/flows/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const id = Number(call.param('id'))
      if (await takeOffAccount(change, call.caller.id, id)) return
      if (await deleteAdjustment(change, call.caller.id, id)) return
      await requireEntered(change, book, id)
      await deleteBill(change, tell, book, id)
      if (book.partner) await tell(book.partner.id, billChanged(id))
    }),
  )
}
