import { sql } from 'kysely'
import { z } from 'zod'
import { groupBy } from '../../../shared/groupBy'
import type { Api } from '../../core/Api'
import { longestAddress, shownAddress } from '../../core/addresses'
import { bookOf, daysOfMonth, enteredKinds } from '../../core/book'
import { dayQuery, isMoment, monthQuery } from '../../core/dateQueries'
import { largestAmount } from '../../core/largestAmount'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { Asset, User } from '../../core/schema'
import { showInBills } from '../bill/showInBills'
import { figuresOf, shownBills } from '../bill/shownBill'
import { listed } from '../bill/stretches'
import { lightPictures } from '../file/lightPictures'
import { assetTypes } from './assetTypes'
import {
  addEntries,
  assetsOf,
  bookTransfer,
  deleteAsset,
  deleteTransfer,
  entryOf,
  requireAsset,
  takeBillsOff,
} from './store'

const longestName = 24
const mostAssets = 200

const incomplete = '请完善账户信息'
const wrongAmount = '金额不正确'
const cents = z
  .number(wrongAmount)
  .int(wrongAmount)
  .min(-largestAmount, '金额过大')
  .max(largestAmount, '金额过大')
const assetId = z.number('资产账户不存在!').int('资产账户不存在!')

const assetBody = z.object({
  name: z
    .string(incomplete)
    .trim()
    .min(1, incomplete)
    .refine((name) => [...name].length <= longestName, `账户名称最多${longestName}个字哦~`),
  type_name: z.string(incomplete).trim().min(1, incomplete).max(50, '文字过长'),
  icon: z.string().max(longestAddress, '文字过长').nullish(),
  balance: cents,
})

const transferBody = z
  .object({
    from_id: assetId,
    to_id: assetId,
    /** Below zero the money goes the other way. */
    amount: cents.refine((amount) => amount !== 0, '转账金额不能为0'),
    transfer_fee: cents.min(0, '手续费不能小于0').nullish(),
    date: dayQuery.refine(isMoment, '日期不正确'),
    remark: z.string().trim().max(200, '文字过长').nullish(),
  })
  .refine(({ from_id, to_id }) => from_id !== to_id, '转入账户不能与转出账户相同')

const monthOfAsset = monthQuery.extend({ id: z.coerce.number('资产账户不存在!').int('资产账户不存在!') })
const order = z.object({ ids: z.array(assetId.nullable(), '请求内容不正确').max(1000, '请求内容不正确') })

/** The accounts in which people keep their money: bills, adjustments and transfers move them. */
export function assetRoutes(api: Api): void {
  const { db } = api.services
  const light = lightPictures(api.services)

  api.on('GET', '/api/assets', {}, async ({ caller, origin, today }) => {
    const assets = await assetsOf(db, caller.id, today).orderBy('sort').orderBy('id').execute()
    return {
      net_assets: assets.reduce((sum, { balance }) => sum + balance, 0),
      list: assets.map((asset) => shownAsset(asset, origin)),
    }
  })

  api.on('GET', '/api/asset/type', {}, async ({ origin }) => ({ type_list: assetTypes(origin) }))

  /** The account that the last entered bill was booked on, for the next one. */
  api.on('GET', '/api/asset/latest', {}, async ({ caller, origin, today }) => {
    const last = await db
      .selectFrom('bill')
      .select('asset_id')
      .where('author_id', '=', caller.id)
      .where('flow_type', 'in', enteredKinds)
      // The butler asks for no account. All this stands here as in the index, which knows no values that are given later.
      .where(sql<boolean>`auto = 0 and regular = 0 and in_bulk = 0 and request_id not like 'chat %'`)
      .orderBy('id', 'desc')
      .limit(1)
      .executeTakeFirst()
    const asset = await assetsOf(db, caller.id, today)
      .where('id', '=', last?.asset_id ?? 0)
      .executeTakeFirst()
    return { asset: asset ? shownAsset(asset, origin) : null }
  })

  api.on('GET', '/api/asset', { query: monthOfAsset }, async ({ caller, query, origin, today }) => {
    const asset = await requireAsset(db, caller.id, query.id, today)
    const book = await bookOf(db, caller.id)
    const ofAsset = db.selectFrom('bill').where('asset_id', '=', asset.id)
    const entries = []
    for await (const bills of listed(ofAsset, daysOfMonth(book, query)))
      entries.push(...(await shownBills(db, bills, origin)))
    const days = groupBy(entries, ({ datetime }) => datetime)
    return {
      asset: shownAsset(asset, origin),
      list: [...days].map(([date, bills]) => {
        const { income, expense } = figuresOf(bills)
        return { date, income, expense, list: bills.map((bill) => shownEntry(bill, caller)) }
      }),
    }
  })

  api.on('POST', '/api/asset', { body: assetBody }, (call) =>
    api
      .once<number>(call, async (change, _tell, made) => {
        const { caller, body } = call
        const { balance: opening_balance, ...given } = body
        const values = { ...given, icon: light(call)(body.icon ?? ''), opening_balance }
        if (made) {
          await requireAsset(change, caller.id, made, call.today)
          await change.updateTable('asset').set(values).where('id', '=', made).execute()
          return made
        }
        const own = change.selectFrom('asset').where('user_id', '=', caller.id)
        await requireRoom(own, mostAssets, '个资产账户')
        const { last } = await own.select(({ fn }) => fn.max('sort').as('last')).executeTakeFirstOrThrow()
        const { id } = await change
          .insertInto('asset')
          .values({ ...values, user_id: caller.id, sort: (last ?? 0) + 1 })
          .returning('id')
          .executeTakeFirstOrThrow()
        return id
      })
      .then(() => null),
  )

  const oneAsset = '/api/asset/:id{[0-9]+}'
  /** A balance that is typed anew becomes an adjustment in the history. */
  api.on('PUT', oneAsset, { body: assetBody }, async (call) => {
    const { caller, body, param, today, phoneTime } = call
    const id = Number(param('id'))
    await api.once(call, async (change) => {
      const { balance, ...old } = await requireAsset(change, caller.id, id, today)
      const icon = light(call)(body.icon ?? '', old.icon)
      const asset = { ...old, name: body.name, type_name: body.type_name, icon }
      await change.updateTable('asset').set(asset).where('id', '=', asset.id).execute()
      if (body.balance !== balance) {
        const adjustment = {
          ...entryOf(asset, phoneTime),
          flow_type: 'record',
          amount: body.balance - balance,
          balance_before: balance,
          category_name: '余额调整',
          category_icon: icon,
        }
        await addEntries(change, caller.id, [adjustment])
      }
      const rules = change.updateTable('regular_rule').where('asset_id', '=', id)
      await rules.set({ asset_name: asset.name }).execute()
    })
    const { pair } = await bookOf(db, caller.id)
    await showInBills(
      api,
      caller.id,
      (db) =>
        db
          .selectFrom('bill')
          .where('asset_id', '=', id)
          // A former partner reads on in a book that has ended.
          .where(({ eb, or }) => or([eb('pair_id', 'is', null), eb('pair_id', '=', pair?.id ?? 0)])),
      async (change) => {
        const asset = await change.selectFrom('asset').selectAll().where('id', '=', id).executeTakeFirst()
        return asset && { asset_name: asset.name, asset_icon: asset.icon }
      },
    )
  })

  api.on('DELETE', oneAsset, {}, async (call) => {
    await api.onceInSteps(call, async (change) => {
      const { id } = await requireAsset(change, call.caller.id, Number(call.param('id')), call.today)
      const rest = await takeBillsOff(change, id)
      if (!rest) await deleteAsset(change, id)
      return { rest }
    })
  })

  api.on('PUT', '/api/asset/sort', { body: order }, (call) =>
    api.once(call, async (change) => {
      const ids = call.body.ids.filter((id) => id !== null)
      for (const [sort, id] of ids.entries()) {
        const { numUpdatedRows } = await change
          .updateTable('asset')
          .set({ sort })
          .where('id', '=', id)
          .where('user_id', '=', call.caller.id)
          .executeTakeFirst()
        if (!numUpdatedRows) throw new Refusal('资产账户不存在!', 404)
      }
    }),
  )

  api.on('POST', '/api/asset/transfer', { body: transferBody }, (call) =>
    api
      .once<number[]>(call, async (change, _tell, made = []) => {
        const { caller, body, phoneTime } = call
        const { amount, transfer_fee: fee, date } = body
        const from = await requireAsset(change, caller.id, body.from_id, date)
        const to = await requireAsset(change, caller.id, body.to_id, date)
        await change.deleteFrom('bill').where('id', 'in', made).execute()
        const move = (asset: Asset, amount: number, { icon }: Asset, remark = body.remark || '') => ({
          ...entryOf(asset, date + phoneTime.slice(date.length)),
          flow_type: 'transfer',
          amount,
          category_name: remark || '资产转账',
          category_icon: icon,
          remark,
        })
        const entries = [move(from, -amount, to), move(to, amount, from)]
        if (fee) entries.push(move(from, -fee, from, '手续费'))
        return bookTransfer(change, caller.id, entries)
      })
      .then(() => null),
  )

  api.on('DELETE', '/api/asset/transfer/:id{[0-9]+}', {}, (call) =>
    api.once(call, (change) => deleteTransfer(change, call.caller.id, Number(call.param('id')))),
  )
}

const shownAsset = ({ id, icon, name, type_name, balance }: Asset & { balance: number }, origin: string) => ({
  id,
  icon: shownAddress(icon, origin),
  name,
  balance,
  type_name,
})

type ShownBill = Awaited<ReturnType<typeof shownBills>>[number]

/** In the history of an account every entry says what it is. */
function shownEntry(bill: ShownBill, { id: user_id, nickname }: User) {
  const none = { flow: null, record: null, transfer: null }
  const { id, amount, amount_type_icon: icon, from, to } = bill
  const entry = { id, amount, match_id: null, user_id, nickname, icon }
  if (bill.flow_type === 'record') return { ...none, type: 'record', record: { ...entry, from, to } }
  if (bill.flow_type === 'transfer')
    return { ...none, type: 'transfer', transfer: { ...entry, remark: bill.remark || null } }
  return { ...none, type: 'flow', flow: bill }
}
