import { type Insertable, sql } from 'kysely'
import { addDays, addMonths, formatDate } from '../../shared/dates'
import type { Period } from '../../shared/periods'
import { lastPlanDay, planPeriods } from '../../shared/planPeriods'
import { increasingSaveTypes, SaveType } from '../../shared/records/plan'
import { bookOf } from '../core/book'
import type { Change } from '../core/database'
import { now } from '../core/moments'
import type { User, WishTable } from '../core/schema'
import { covers } from '../features/plan/covers'
import { termsOf } from '../features/plan/rules'
import { addPlan, requirePlan, saveDeposit } from '../features/plan/store'

interface SamplePlan {
  name: string
  /** Among the covers. */
  cover: number
  method: SaveType
  periods: number
  /** Of both together; the first amount where the amounts increase. */
  yuan: number
  /** How many periods ago it began. */
  ago: number
  /** How many of the newest periods each of the two hasn't saved yet. */
  open: { anna: number; ben: number }
}

const { daily, weekly, monthly, daily_free, increment_daily, increment_weekly, increment_monthly } = SaveType

const running: SamplePlan[] = [
  { ...plan('海边旅行', 1, weekly, 52, 10_400), ago: 30, open: { anna: 1, ben: 0 } },
  // Anna has saved nine periods: with the tenth her coins become a bigger one.
  { ...plan('新相机', 1, monthly, 12, 7200), ago: 9, open: { anna: 0, ben: 1 } },
  // One deposit short of its end.
  { ...plan('宠物基金', 6, daily, 10, 600), ago: 9, open: { anna: 1, ben: 0 } },
  { ...plan('结婚纪念日', 7, increment_weekly, 52, 5), ago: 11, open: { anna: 2, ben: 1 } },
  { ...plan('零钱挑战', 8, increment_daily, 365, 0.1), ago: 6, open: { anna: 1, ben: 2 } },
  { ...plan('搬家', 2, increment_monthly, 12, 50), ago: 3, open: { anna: 0, ben: 0 } },
  { ...plan('第一次露营', 5, weekly, 4, 800), ago: 32, open: { anna: 0, ben: 0 } },
]

const free = { ...plan('应急金', 8, daily_free, 365, 4010), ago: 114 }
/** Ten times each, so that ten yuan are missing. */
const freeYuan = 200
const freeEvery = 12

const waiting = {
  anna: [
    plan('一起看演出', 4, daily, 30, 900),
    plan('换新车', 3, monthly, 24, 48_000),
    plan('去滑雪', 3, weekly, 12, 3600),
  ],
  ben: [
    plan('年夜饭', 7, weekly, 8, 1600),
    plan('新沙发', 2, daily_free, 90, 2500),
    plan('学吉他', 4, increment_weekly, 52, 2),
  ],
}

function plan(name: string, cover: number, method: SaveType, periods: number, yuan: number) {
  return { name, cover, method, periods, yuan, ago: 0, open: { anna: 0, ben: 0 } }
}

const cents = (yuan: number) => Math.round(yuan * 100)

/** One plan of each way and a finished one, with what was saved except in the quiet month, and some that wait. */
export async function addSamplePlans(
  change: Change,
  people: { anna: User; ben: User },
  quiet: Period,
): Promise<number> {
  const names = ['anna', 'ben'] as const
  let deposits = 0
  for (const sample of [...running, free]) {
    const id = await addSamplePlan(change, people.anna, sample, true)
    const plan = await requirePlan(change, await bookOf(change, people.anna.id), id)
    const begun = planPeriods(termsOf(plan)).slice(0, sample.ago + 1)
    for (const name of names) {
      const book = await bookOf(change, people[name].id)
      const saved = begun
        .slice(0, begun.length - sample.open[name])
        .filter((_, index) => sample !== free || index % freeEvery === 0)
        .filter(({ day }) => day < quiet.from || day >= quiet.until)
      for (const { day } of saved) {
        await saveDeposit(change, book, plan, { owner_id: book.userId, day, amount: cents(freeYuan) })
        deposits += 1
      }
    }
  }
  await sql`update deposit set at = day || ' 07:30:00'`.execute(change)
  await sql`update plan set completed_at = end_day || ' 20:00:00' where completed_at is not null`.execute(
    change,
  )
  for (const name of names) {
    const initiator = people[name === 'anna' ? 'ben' : 'anna']
    for (const sample of waiting[name]) await addSamplePlan(change, initiator, sample, false)
  }
  await addSampleWishes(change, people.anna)
  return deposits
}

/** Of each kind: waiting for each of the two, being saved for, and come true with a plan. */
const wishesWithPlan = ['一起看演出', '新沙发', '宠物基金', '第一次露营']

async function addSampleWishes(change: Change, person: User): Promise<void> {
  const { pair } = await bookOf(change, person.id)
  const pair_id = pair?.id ?? 0
  const add = (wish: Omit<Insertable<WishTable>, 'pair_id'>) =>
    change
      .insertInto('wish')
      .values({ ...wish, pair_id })
      .returning('id')
      .executeTakeFirstOrThrow()
  for (const title of wishesWithPlan) {
    const plan = change
      .selectFrom('plan')
      .selectAll()
      .where('pair_id', '=', pair_id)
      .where('name', '=', title)
    const { id, cover, target, end_day } = await plan.executeTakeFirstOrThrow()
    const wish = await add({ title, remark: null, cover, target, end_day })
    await change.updateTable('plan').set({ wish_id: wish.id }).where('id', '=', id).execute()
  }
  await add({
    ...{ title: '看日出', cover: covers[4]?.path ?? '', target: cents(368.5), completed_at: now() },
    remark: '凌晨四点的闹钟，两杯热咖啡，太阳出来的时候谁都没有说话。',
  })
  await add({
    ...{ title: '学潜水', cover: covers[0]?.path ?? '', target: cents(6800) },
    ...{ remark: '先学会在泳池里吐泡泡', end_day: addMonths(formatDate(new Date()), 8) },
  })
}

async function addSamplePlan(
  change: Change,
  initiator: User,
  { name, cover, method, periods, yuan, ago }: SamplePlan,
  isConfirmed: boolean,
): Promise<number> {
  const { pair } = await bookOf(change, initiator.id)
  const start_day = dayBefore(method, ago)
  const increases = increasingSaveTypes.includes(method)
  return addPlan(change, {
    pair_id: pair?.id ?? 0,
    initiator_id: initiator.id,
    name,
    cover: covers[cover - 1]?.path ?? '',
    method: method.name,
    target: cents(yuan) * (increases ? periods * (periods + 1) : 1),
    unit: increases ? cents(yuan) : Math.floor(cents(yuan) / periods),
    start_day,
    end_day: lastPlanDay(method, start_day, periods) ?? start_day,
    is_confirmed: isConfirmed ? 1 : 0,
  })
}

/** So many periods ago. */
function dayBefore({ unitLabel }: SaveType, ago: number): string {
  const today = formatDate(new Date())
  if (unitLabel === '月') return addMonths(`${today.slice(0, 8)}01`, -ago)
  return addDays(today, unitLabel === '周' ? -7 * ago : -ago)
}
