import { type ExpressionBuilder, sql } from 'kysely'
import { z } from 'zod'
import { addDays } from '../../../../shared/dates'
import { BillTimerMethodType, type ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import type { Api, Tell } from '../../../core/Api'
import { shownAddress } from '../../../core/addresses'
import { type Book, bookOf } from '../../../core/book'
import type { Change, Database } from '../../../core/database'
import { dayQuery } from '../../../core/dateQueries'
import { today } from '../../../core/moments'
import { Refusal } from '../../../core/Refusal'
import { requireRoom } from '../../../core/requireRoom'
import type { RegularRule, Schema } from '../../../core/schema'
import { namedAsset } from '../../asset/store'
import { categoryColumns } from '../../category/store'
import { tellNoticesGo } from '../../notice/store'
import { billValues, columnsOfValues } from '../billValues'
import { billChanged } from '../messages'
import { bookedBy, bookRule } from './booking'
import { isPeriodOf } from './rules'

const wrongPage = '页码不正确'
const pageNumber = (most: number) =>
  z.coerce.number(wrongPage).int(wrongPage).min(1, wrongPage).max(most, wrongPage)
const pageQuery = z.object({ page: pageNumber(1e6), page_size: pageNumber(100).default(30) })

const ruleBody = billValues
  .extend({
    method: z.enum(
      BillTimerMethodType.members.map(({ value }) => value),
      '重复方式不正确',
    ),
    period: z.string('重复周期不正确'),
    start_time: dayQuery,
    end_time: z.union([z.literal(''), dayQuery], '日期不正确').nullish(),
    forever: z.boolean().nullish(),
  })
  .refine(({ method, period }) => isPeriodOf(method, period), '重复周期不正确')
  .refine(({ forever, end_time }) => forever || end_time, '定期结束需要选择结束时间哦～')

/** Of one person, with those that have ended. */
const mostRules = 200

/** A rule may begin in the past, and books what it missed; a book full of such bills helps nobody. */
const longestCatchUp = 366

export function scheduledBillRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/regulars', { query: pageQuery }, async ({ caller, query, origin }) => {
    const { page, page_size } = query
    const hasEnded = sql<boolean>`coalesce(end_day < ${today()}, 0)`
    const rules = await db
      .selectFrom('regular_rule')
      .where(isOwnRule(await bookOf(db, caller.id)))
      .selectAll()
      .select(hasEnded.as('has_ended'))
      .orderBy('has_ended')
      .orderBy('id', 'desc')
      .limit(page_size + 1)
      .offset((page - 1) * page_size)
      .execute()
    const shown = rules.slice(0, page_size)
    const list = (ended: boolean) =>
      shown.filter((rule) => Boolean(rule.has_ended) === ended).map((rule) => shownRule(rule, origin))
    return { in_progress: list(false), finished: list(true), has_next: rules.length > page_size }
  })

  api.on('POST', '/api/regular', { body: ruleBody }, async (call) => {
    const { caller, body, origin, today } = call
    const id = await api.once<number>(call, async (change, tell, made) => {
      if (body.start_time < addDays(today, -longestCatchUp)) throw new Refusal('开始日期不正确')
      const book = await bookOf(change, caller.id)
      if (made) await takeBack(change, tell, book, made)
      await requireRoom(change.selectFrom('regular_rule').where(isOwnRule(book)), mostRules, '个定时记账')
      const rule = await change
        .insertInto('regular_rule')
        .values({
          ...(await columnsOf(change, body, book)),
          pair_id: book.pair?.id ?? null,
          author_id: caller.id,
          next_day: body.start_time,
        })
        .returningAll()
        .executeTakeFirstOrThrow()
      await bookRule(change, tell, rule, today)
      return rule.id
    })
    return shownRule(await requireRule(db, await bookOf(db, caller.id), id), origin)
  })

  const oneRule = '/api/regular/:id{[0-9]+}'
  api.on('GET', oneRule, {}, async ({ caller, param, origin }) =>
    shownRule(await requireRule(db, await bookOf(db, caller.id), Number(param('id'))), origin),
  )

  /** What was booked, or should be by now, is as the rule was; the change counts from tomorrow. */
  api.on('PUT', oneRule, { body: ruleBody }, async (call) => {
    const { caller, body, origin } = call
    const id = Number(call.param('id'))
    await api.once(call, async (change, tell) => {
      const book = await bookOf(change, caller.id)
      const before = await requireRule(change, book, id)
      await bookRule(change, tell, before, call.today)
      const columns = await columnsOf(change, body, book)
      await change.updateTable('regular_rule').set(columns).where('id', '=', id).execute()
      if (columns.method !== before.method) {
        const next_day = addDays(call.today, 1)
        await change.updateTable('regular_rule').set({ next_day }).where('id', '=', id).execute()
      } else if (columns.period !== before.period) await leaveOutPaid(change, book, before)
    })
    return shownRule(await requireRule(db, await bookOf(db, caller.id), id), origin)
  })

  api.on('DELETE', oneRule, {}, (call) =>
    api.once(call, async (change, tell) => {
      const rule = await requireRule(change, await bookOf(change, call.caller.id), Number(call.param('id')))
      await bookRule(change, tell, rule, call.today)
      await change.deleteFrom('regular_rule').where('id', '=', rule.id).execute()
    }),
  )
}

/** What a rule has booked. Bills in a book that has ended stay as they are. */
const billsOfRule = (change: Change, { userId, pair }: Book, id: number) =>
  change
    .selectFrom('bill')
    .where('author_id', '=', userId)
    .where('pair_id', 'is', pair?.id ?? null)
    .where('request_id', '>=', bookedBy(id))
    .where('request_id', '<', `${bookedBy(id)}~`)

/** About half of the time between two payments. */
const daysOfSamePayment: Record<string, number> = { weekly: 4, monthly: 15 }

/** Whoever moves a payment from the 5th to the 6th right after it was booked has paid for this month. */
async function leaveOutPaid(change: Change, book: Book, { id, method }: RegularRule): Promise<void> {
  const booked = billsOfRule(change, book, id).select('day').orderBy('day', 'desc').limit(1)
  const last = await booked.executeTakeFirst()
  const next_day = last && addDays(last.day, daysOfSamePayment[method] ?? 0)
  const rule = change.updateTable('regular_rule').where('id', '=', id)
  if (next_day) await rule.set({ next_day }).where('next_day', '<', next_day).execute()
}

/** A rule that is being corrected goes, and so do the bills that it booked at once, unless somebody has changed one. */
async function takeBack(change: Change, tell: Tell, book: Book, id: number): Promise<void> {
  await requireRule(change, book, id)
  await change.deleteFrom('regular_rule').where('id', '=', id).execute()
  const booked = billsOfRule(change, book, id).where('acted_by', '=', book.userId)
  await tellNoticesGo(change, tell, booked)
  const { numDeletedRows } = await change
    .deleteFrom('bill')
    .where('id', 'in', booked.select('id'))
    .executeTakeFirst()
  // 0 stands for several.
  if (numDeletedRows > 0 && book.partner) await tell(book.partner.id, billChanged(0))
}

/** A rule belongs to whoever made it, and only as long as the pairing lasts. */
function isOwnRule({ userId, pair }: Book) {
  return ({ and, eb }: ExpressionBuilder<Schema, 'regular_rule'>) =>
    and([eb('author_id', '=', userId), eb('pair_id', 'is', pair?.id ?? null)])
}

async function requireRule(db: Database, book: Book, id: number): Promise<RegularRule> {
  const rule = await db
    .selectFrom('regular_rule')
    .selectAll()
    .where('id', '=', id)
    .where(isOwnRule(book))
    .executeTakeFirst()
  if (!rule) throw new Refusal('定时记账不存在!', 404)
  return rule
}

async function columnsOf(change: Change, body: z.infer<typeof ruleBody>, book: Book) {
  const { asset_id, asset_name } = await namedAsset(change, book.userId, body.asset_id)
  return {
    ...columnsOfValues(body, book),
    ...(await categoryColumns(change, book, body)),
    asset_id,
    asset_name,
    method: body.method,
    period: body.period,
    start_day: body.start_time,
    end_day: (!body.forever && body.end_time) || null,
  }
}

function shownRule(rule: RegularRule, origin: string): ScheduledBillModel {
  return {
    id: rule.id,
    amount_user: rule.owner_id,
    amount: rule.amount,
    amount_type: rule.category_name,
    amount_type_id: rule.category_id,
    amount_type_icon: shownAddress(rule.category_icon, origin),
    end_time: rule.end_day ?? '',
    flow_type: rule.flow_type,
    forever: rule.end_day === null,
    method: rule.method,
    period: rule.period,
    remark: rule.remark,
    start_time: rule.start_day,
    asset_name: rule.asset_name,
    asset_id: rule.asset_id ?? 0,
  }
}
