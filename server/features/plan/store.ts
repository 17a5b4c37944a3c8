import { type Insertable, type Selectable, sql } from 'kysely'
import { countPlanPeriods, planPeriodOn } from '../../../shared/planPeriods'
import { SaveType } from '../../../shared/records/plan'
import type { Tell } from '../../core/Api'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, isNotOthers } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { now, today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { Bill, Plan, PlanTable, Schema } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { saveNewBill } from '../bill/store'
import { tellNoticesGo } from '../notice/store'
import { termsOf } from './rules'

/** The app asks whether to leave the page, with the message as its title. */
export const planIsGone = 1006

/** The plans of a book. Every reading and changing of plans starts here. */
export function plansOf(db: Database, { pair }: Book) {
  return db.selectFrom('plan').where('pair_id', '=', pair?.id ?? 0)
}

export function findPlan(db: Database, book: Book, id: number): Promise<Plan | undefined> {
  return plansOf(db, book).selectAll().where('id', '=', id).executeTakeFirst()
}

export async function requirePlan(db: Database, book: Book, id: number): Promise<Plan> {
  const plan = await findPlan(db, book, id)
  if (!plan) throw new Refusal('这个存钱计划不存在，或者已经取消了', planIsGone)
  return plan
}

/** Of one pair, with the finished ones: some for each week of many years. */
export const mostPlans = 500

export async function addPlan(change: Change, plan: Insertable<PlanTable>): Promise<number> {
  const plans = change
    .selectFrom('plan')
    .where('pair_id', '=', plan.pair_id)
    .where(isNotOthers({ userId: plan.initiator_id }))
  await requireRoom(plans, mostPlans, '个存钱计划')
  const { id } = await change.insertInto('plan').values(plan).returning('id').executeTakeFirstOrThrow()
  return id
}

/** Once both have agreed to it, a plan stays as it is. */
export function requireWaiting(plan: Plan): void {
  if (plan.is_confirmed) throw new Refusal('这个存钱计划已经开始，不能再修改了')
}

/** Nobody agrees to what they haven't read. A phone that names nothing may only confirm what was never changed. */
export function requireSeen(plan: Plan, revision: number | null | undefined): void {
  if (plan.revision === (revision ?? 0)) return
  throw new Refusal(
    typeof revision === 'number'
      ? '对方刚刚修改了这个计划，请看过再确认~'
      : '这个计划修改过，请重新打开啾朵口袋再确认~',
  )
}

export async function changePlan(change: Change, plan: Plan, values: Insertable<PlanTable>): Promise<void> {
  const revision = plan.revision + 1
  await change
    .updateTable('plan')
    .set({ ...values, revision })
    .where('id', '=', plan.id)
    .execute()
}

export interface Saved {
  plan_id: number
  owner_id: number
  amount: number
  periods: number
  /** The newest period among those that have begun. */
  latest: string | null
}

type Saving = Selectable<Schema['deposit']> & Pick<Bill, 'amount' | 'author_id'> & { booked_on: string }

/**
 * What was put into plans, with what an index has of its bills. Left to itself SQLite would read each bill, and on a slow disk
 * thousands take seconds.
 */
export const savings = sql<Saving>`(select deposit.*, amount, author_id, bill.day as booked_on
  from deposit join bill indexed by bill_of_saving on bill.id = bill_id and flow_type = 'store')`

/** What each of the two has put into these plans. */
export function savedIn(db: Database, planIds: number[], day = today()): Promise<Saved[]> {
  return db
    .selectFrom(savings.as('deposit'))
    .where('plan_id', 'in', anyOf(planIds))
    .select(['plan_id', 'owner_id'])
    .select(({ fn }) => [fn.sum<number>('amount').as('amount'), fn.countAll<number>().as('periods')])
    .select(sql<string | null>`max(deposit.day) filter (where deposit.day <= ${day})`.as('latest'))
    .groupBy(['plan_id', 'owner_id'])
    .execute()
}

export function depositsOf(db: Database, planId: number) {
  return db
    .selectFrom(savings.as('deposit'))
    .select(['bill_id as id', 'amount', 'owner_id', 'day', 'at', 'author_id'])
    .where('plan_id', '=', planId)
}

/** A plan may have tens of thousands: whoever looks at them or deletes them keeps others waiting for no more. */
const atOnce = 1000

/** Those of each owner by their days, some at a time. */
export async function* listedDeposits(db: Database, planId: number) {
  for (let [owner, day, isMore] = [0, '', true]; isMore; ) {
    const some = await depositsOf(db, planId)
      .where(sql<boolean>`(deposit.owner_id, deposit.day) > (${owner}, ${day})`)
      .orderBy('deposit.owner_id')
      .orderBy('deposit.day')
      .limit(atOnce)
      .execute()
    yield some
    isMore = some.length === atOnce
    if (isMore) await othersFirst()
    owner = some.at(-1)?.owner_id ?? 0
    day = some.at(-1)?.day ?? ''
  }
}

/** Of one book: four a day for twenty years. All of them are summed up for each look at the plans. */
export const mostSavings = 30_000

interface NewDeposit {
  owner_id: number
  /** The first day of its period. */
  day: string
  /** cents; counts only where the plan leaves the amount open */
  amount: number
  /** By the person's phone. */
  savedAt?: string
}

/** Puts a period's amount aside, with its record among the bills. Gives whether that completes the plan. */
export async function saveDeposit(
  change: Change,
  book: Book,
  plan: Plan,
  { owner_id, day, amount, savedAt = now() }: NewDeposit,
): Promise<{ completed: boolean; record_id: number }> {
  if (!plan.is_confirmed) throw new Refusal('对方确认后才能开始存钱哦~')
  if (plan.completed_at) throw new Refusal('这个存钱计划已经完成啦~')
  const terms = termsOf(plan)
  const period = planPeriodOn(terms, day)
  if (!period) throw new Refusal('这一天不在存钱计划里')
  const deposits = change.selectFrom('deposit').where('plan_id', '=', plan.id)
  const same = deposits.select('bill_id').where('owner_id', '=', owner_id).where('day', '=', day)
  if (await same.executeTakeFirst()) throw new Refusal('这一期已经存过啦~')

  const isOthers = plan.brought_by !== null && plan.brought_by !== book.userId
  const plans = plansOf(change, book).$if(!isOthers, (all) => all.where(isNotOthers(book)))
  const saved = change.selectFrom('deposit').where('plan_id', 'in', plans.select('id'))
  await requireRoom(saved, mostSavings, '笔存入记录')

  const savedOn = savedAt.slice(0, 10)
  // What is saved ahead is saved today.
  const billDay = day < savedOn ? day : savedOn
  const bill = await saveNewBill(change, {
    pair_id: plan.pair_id,
    author_id: book.userId,
    acted_by: book.userId,
    owner_id,
    flow_type: 'store',
    amount: period.amount || amount,
    category_id: 0,
    category_name: '攒钱',
    category_icon: '/icons/saving.svg',
    plan_name: plan.name,
    remark: '',
    day: billDay,
    flow_time: `${billDay} ${savedAt.slice(11, 16)}`,
    asset_id: null,
    asset_name: '',
    asset_icon: '',
    images: '[]',
    request_id: crypto.randomUUID(),
  })
  await change
    .insertInto('deposit')
    .values({ bill_id: bill.id, plan_id: plan.id, owner_id, day, at: now() })
    .execute()

  const { count } = await deposits
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow()
  const completed = !isFree(plan) && count === 2 * countPlanPeriods(terms)
  if (completed) await completePlan(change, plan)
  return { completed, record_id: bill.id }
}

export const isFree = ({ method }: Plan) => method === SaveType.daily_free.name

export async function completePlan(change: Change, { id }: Plan): Promise<void> {
  await change.updateTable('plan').set({ completed_at: now() }).where('id', '=', id).execute()
}

/** Before one of its saving records goes: a plan that was complete by its periods goes on. Gives the plan. */
export async function reopenPlanOf(change: Change, billId: number): Promise<Plan | undefined> {
  const plan = await change
    .selectFrom('plan')
    .innerJoin('deposit', 'plan_id', 'plan.id')
    .selectAll('plan')
    .where('bill_id', '=', billId)
    .executeTakeFirst()
  if (plan?.completed_at && !isFree(plan))
    await change.updateTable('plan').set({ completed_at: null }).where('id', '=', plan.id).execute()
  return plan
}

/** With each of them dozens of cards in the chat change, and each may have to come from a slow disk. */
const deletedAtOnce = 100

/** With its saving records, some at a time. Gives whether it had any, and whether it has more. */
export async function deletePlan(
  change: Change,
  tell: Tell,
  book: Book,
  { id }: Plan,
): Promise<{ hadDeposits: boolean; hasMore: boolean }> {
  const deposits = await change
    .selectFrom('deposit')
    .select('bill_id')
    .where('plan_id', '=', id)
    .limit(deletedAtOnce)
    .execute()
  const some = anyOf(deposits.map(({ bill_id }) => bill_id))
  await tellNoticesGo(change, tell, billsOf(change, book).where('id', 'in', some))
  await change.deleteFrom('bill').where('id', 'in', some).execute()
  const hasMore = deposits.length === deletedAtOnce
  if (!hasMore) await change.deleteFrom('plan').where('id', '=', id).execute()
  return { hadDeposits: deposits.length > 0, hasMore }
}
