import { daysBetween } from '../../../shared/dates'
import { groupBy } from '../../../shared/groupBy'
import { latestPlanPeriod } from '../../../shared/planPeriods'
import { SavePlanConfirmStatus } from '../../../shared/records/plan'
import type { Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import type { Book } from '../../core/book'
import type { Database } from '../../core/database'
import { shownMoment } from '../../core/moments'
import type { Plan } from '../../core/schema'
import { shownThing } from '../wish/things'
import { termsOf } from './rules'
import { listedDeposits, type Saved, savedIn } from './store'

type Reader = Pick<Call<unknown, unknown>, 'origin' | 'today'>

/** As the app reads them, from the caller's side. */
export async function shownPlans(db: Database, book: Book, plans: Plan[], reader: Reader) {
  const saved = await savedIn(
    db,
    plans.map(({ id }) => id),
    reader.today,
  )
  const savedInEach = groupBy(saved, ({ plan_id }) => plan_id)
  return plans.map((plan) => shownPlan(plan, book, savedInEach.get(plan.id) ?? [], reader))
}

function shownPlan(plan: Plan, { userId }: Book, saved: Saved[], { origin, today }: Reader) {
  const own = saved.find(({ owner_id }) => owner_id === userId)
  const current = saved.reduce((sum, { amount }) => sum + amount, 0)
  const period = today <= plan.end_day && latestPlanPeriod(termsOf(plan), today)
  const waitsForCaller = !plan.is_confirmed && plan.initiator_id !== userId
  const { unConfirmed, confirmed } = SavePlanConfirmStatus
  return {
    id: plan.id,
    name: plan.name,
    cover: shownAddress(plan.cover, origin),
    current,
    self_current: own?.amount ?? 0,
    other_current: current - (own?.amount ?? 0),
    target: plan.target,
    unit: plan.unit,
    method: plan.method,
    start_time: plan.start_day,
    end_time: plan.end_day,
    left_days: daysBetween(today, plan.end_day),
    terms: own?.periods ?? 0,
    stored: period ? own?.latest === period.day : false,
    completed: plan.completed_at !== null,
    complete_time: plan.completed_at ?? '',
    user_id: plan.initiator_id,
    dot: waitsForCaller,
    confirm_status: (plan.is_confirmed ? confirmed : unConfirmed).number,
    revision: plan.revision,
    confirm_status_content: plan.is_confirmed ? '去存钱' : waitsForCaller ? '去确认' : '等待确认',
    wish_id: plan.wish_id ?? 0,
    wish_item: shownThing(plan.item, origin),
  }
}

/** One plan with what each of the two has put aside. */
export async function shownPlanDetail(db: Database, book: Book, plan: Plan, reader: Reader) {
  const [shown] = await shownPlans(db, book, [plan], reader)
  const own = []
  const others = []
  for await (const some of listedDeposits(db, plan.id))
    for (const { id, amount, owner_id, day, author_id, at } of some) {
      const deposit = { id, amount, date: day, from: author_id, created_at: shownMoment(at) }
      if (owner_id === book.userId) own.push(deposit)
      else others.push(deposit)
    }
  return { plan: shown, self: own, other: others }
}
