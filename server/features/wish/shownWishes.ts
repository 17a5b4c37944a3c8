import type { Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import type { Book } from '../../core/book'
import type { Database } from '../../core/database'
import type { Wish } from '../../core/schema'
import { shownPlans } from '../plan/shownPlan'
import { plansOf } from '../plan/store'
import { wishesOf } from './store'
import { shownThing } from './things'

/** White text can be read on each of them. */
const colors = ['2E79B3', 'BE4B66', '2C7A87', '8A63B8', 'B8457F', '5468C4', '2F7F5C', 'A357AB']

/** As the app reads them: what there is a plan for looks like its plan. */
export async function shownWishes(
  db: Database,
  book: Book,
  reader: Pick<Call<unknown, unknown>, 'origin' | 'today'>,
) {
  const wishes = await wishesOf(db, book)
    .selectAll()
    .orderBy('is_stock', 'desc')
    .orderBy('priority')
    .orderBy('id')
    .execute()
  const plans = await plansOf(db, book).selectAll().where('wish_id', 'is not', null).execute()
  const shown = new Map((await shownPlans(db, book, plans, reader)).map((plan) => [plan.wish_id, plan]))
  return wishes.map((wish) => {
    const plan = shown.get(wish.id)
    return { ...shownWish(wish, reader.origin), ...(plan && valuesOf(plan)) }
  })
}

const shownWish = (wish: Wish, origin: string) => ({
  id: wish.id,
  title: wish.title,
  remark: wish.remark,
  completed: wish.completed_at !== null,
  user_id: 0,
  priority: wish.priority,
  target: wish.target,
  cover: shownAddress(wish.cover, origin),
  system: wish.is_stock === 1,
  color: colors[wish.id % colors.length],
  method: wish.method,
  end_time: wish.end_day,
  unit: wish.unit,
  wish_item: shownThing(wish.item, origin),
})

const valuesOf = (plan: Awaited<ReturnType<typeof shownPlans>>[number]) => ({
  plan_id: plan.id,
  title: plan.name,
  completed: plan.completed,
  user_id: plan.user_id,
  target: plan.target,
  cover: plan.cover,
  method: plan.method,
  start_time: plan.start_time,
  end_time: plan.end_time,
  unit: plan.unit,
  wish_item: plan.wish_item,
  confirm_status: plan.confirm_status,
  revision: plan.revision,
})
