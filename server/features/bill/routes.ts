import { z } from 'zod'
import { formatDate } from '../../../shared/dates'
import { bookMonthOfDay } from '../../../shared/months'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { type Book, bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import type { Bill } from '../../core/schema'
import { isHttpAddress, isMoment, ownerOf, shownAddress, storedAddress } from './rules'
import { deleteBill, insertBill, latestMonth, monthOf, updateBill } from './store'

const wrongTime = '账单日期不正确'
const moment = z.string(wrongTime).refine(isMoment, wrongTime)
const text = (longest: number) => z.string().max(longest, '文字过长').nullish()

/** Comments and reactions that come along are a stale copy and aren't looked at. */
const billBody = z.object({
  date: moment,
  flow_time: moment,
  amount: z.number('金额不正确').int('金额不正确').min(0, '金额必须大于等于 0 哦~').max(1e13, '金额过大'),
  amount_user: z.number('账单归属不正确').int('账单归属不正确').nullish(),
  amount_type: z.string('请选择类别').min(1, '请选择类别').max(50, '文字过长'),
  amount_type_id: z.number().int().nullish(),
  amount_type_icon: text(1000),
  remark: text(200),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确'),
  auto: z.boolean().nullish(),
  asset_name: text(50),
  asset_id: z.number().int().nullish(),
  asset_icon: text(1000),
  images: z.array(z.unknown()).nullish(),
})
type BillBody = z.infer<typeof billBody>

const month = z.object({
  year: z.coerce.number('月份不正确').int('月份不正确').min(2000, '月份不正确').max(2100, '月份不正确'),
  month: z.coerce.number('月份不正确').int('月份不正确').min(1, '月份不正确').max(12, '月份不正确'),
})

const gone = () => new Refusal('账单不存在!', 404)

function columnsOf(body: BillBody, { userId, partner }: Book, origin: string) {
  const owner_id = ownerOf(body.amount_user)
  if (owner_id !== null && owner_id !== userId && owner_id !== partner?.id)
    throw new Refusal('账单归属不正确')
  return {
    owner_id,
    acted_by: userId,
    flow_type: body.flow_type,
    amount: body.amount,
    category_id: body.amount_type_id ?? 0,
    category_name: body.amount_type,
    category_icon: storedAddress(body.amount_type_icon ?? '', origin),
    remark: body.remark ?? '',
    day: body.date.slice(0, 10),
    flow_time: body.flow_time,
    auto: body.auto ? 1 : 0,
    asset_id: body.asset_id ?? null,
    asset_name: body.asset_name ?? '',
    asset_icon: body.asset_icon ?? '',
    images: JSON.stringify((body.images ?? []).filter(isHttpAddress)),
  }
}

function shown(bill: Bill, origin: string) {
  return {
    id: bill.id,
    amount: bill.amount,
    amount_type_id: bill.category_id,
    amount_type: bill.category_name,
    amount_type_icon: shownAddress(bill.category_icon, origin),
    amount_user: bill.owner_id,
    flow_type: bill.flow_type,
    remark: bill.remark,
    datetime: bill.day,
    flow_time: bill.flow_time,
    status: '',
    action_uid: bill.acted_by,
    plan_name: '',
    auto: bill.auto === 1,
    regular: false,
    asset_name: bill.asset_name,
    asset_id: bill.asset_id,
    asset_icon: bill.asset_icon,
    images: JSON.parse(bill.images),
    comments: [],
    reactions: [],
  }
}

export function billRoutes(api: Api): void {
  const { db } = api.services
  const changed = (flow_id: number) => ({ type: TMMessageBodyType.billState, data: { flow_id } })

  api.on('POST', '/api/flows', { body: billBody }, async ({ caller, body, origin, requestId }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const { bill, isNew } = await insertBill(change, {
        ...columnsOf(body, book, origin),
        pair_id: book.pair?.id ?? null,
        author_id: caller.id,
        request_id: requestId || crypto.randomUUID(),
      })
      if (isNew && book.partner) await tell(book.partner.id, changed(bill.id))
      return shown(bill, origin)
    }),
  )

  api.on('PUT', '/api/flows/:id{[0-9]+}', { body: billBody }, async ({ caller, body, param, origin }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const bill = await updateBill(change, book, Number(param('id')), columnsOf(body, book, origin))
      if (!bill) throw gone()
      if (book.partner) await tell(book.partner.id, changed(bill.id))
      return shown(bill, origin)
    }),
  )

  api.on('DELETE', '/api/flows/:id{[0-9]+}', {}, async ({ caller, param }) =>
    api.change(async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const id = Number(param('id'))
      if (!(await deleteBill(change, book, id))) throw gone()
      if (book.partner) await tell(book.partner.id, changed(id))
      return null
    }),
  )

  api.on('GET', '/api/flows/latest', {}, async ({ caller }) => {
    const book = await bookOf(db, caller.id)
    return (await latestMonth(db, book)) ?? bookMonthOfDay(formatDate(new Date()), book.pair?.start_day ?? 1)
  })

  api.on('GET', '/api/flows', { query: month }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const { bills, sums } = await monthOf(db, book, query)
    const sum = (flowType: string, of: Partial<(typeof sums)[number]> = {}) =>
      sums
        .filter((row) => row.flow_type === flowType)
        .filter((row) => (of.day ?? row.day) === row.day && (of.owner_id ?? row.owner_id) === row.owner_id)
        .reduce((total, row) => total + row.amount, 0)
    const figures = (of: Partial<(typeof sums)[number]>) => {
      const income = sum('income', of)
      const expense = sum('expense', of)
      return { income, expense, remain: income - expense }
    }
    const all = figures({})
    const self = figures({ owner_id: caller.id })
    // Nobody has the id 0: without a partner these figures are 0.
    const ta = figures({ owner_id: book.partner?.id ?? 0 })
    const days = [...new Set(bills.map((bill) => bill.day))]
    return {
      income_target: 0,
      expense_target: 0,
      store_target: 0,
      total_income: all.income,
      total_expense: all.expense,
      total_store: 0,
      remain: all.remain,
      self_income: self.income,
      self_expense: self.expense,
      self_remain: self.remain,
      self_target: 0,
      ta_income: ta.income,
      ta_expense: ta.expense,
      ta_remain: ta.remain,
      ta_target: 0,
      list: days.map((day) => ({
        date: day,
        income: sum('income', { day }),
        expense: sum('expense', { day }),
        store: 0,
        list: bills.filter((bill) => bill.day === day).map((bill) => shown(bill, origin)),
      })),
    }
  })
}
