import { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import { planConfirmStatus, SavePlanConfirmStatus } from '../../../shared/records/plan'
import type { Api, Tell } from '../../core/Api'
import { type Stored, shownAddress } from '../../core/addresses'
import { countAttempt } from '../../core/attempts'
import {
  type Book,
  billsOf,
  bookOf,
  daysOfMonth,
  hasRealPartner,
  isWithin,
  requireNotOthers,
  requirePair,
} from '../../core/book'
import type { Change } from '../../core/database'
import { dayQuery, monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import type { Plan } from '../../core/schema'
import { billBooked, billChanged } from '../bill/messages'
import { deleteBill, findBill } from '../bill/store'
import { showNewPlan } from '../chat/butlerNews'
import { lightPictures } from '../file/lightPictures'
import { push } from '../notice/push'
import { notify } from '../notice/store'
import { requireOpenWish } from '../wish/store'
import { covers, storedCover } from './covers'
import { plansOfMonth } from './plansOfMonth'
import { amountSaved, planBody } from './rules'
import { shownPlanDetail, shownPlans } from './shownPlan'
import {
  addPlan,
  changePlan,
  completePlan,
  deletePlan,
  findPlan,
  isFree,
  plansOf,
  reopenPlanOf,
  requirePlan,
  requireSeen,
  requireWaiting,
  saveDeposit,
  savedIn,
} from './store'

const confirmBody = z.object({ revision: z.int().nullish() }).nullish()
/** As the caller has seen the plan. */
const seenQuery = z.object({ waiting: z.literal('true').optional() })

const pushBody = z.object({ plan_id: z.int().nullish() })

const depositBody = z.object({
  plan_id: z.int(),
  amount: amountSaved,
  /** False for the partner's side. */
  self: z.boolean(),
  date: dayQuery,
})

export function planRoutes(api: Api): void {
  const { db } = api.services
  const light = lightPictures(api.services)

  api.on('GET', '/api/plans', {}, async (call) => {
    const book = await bookOf(db, call.caller.id)
    const plans = await plansOf(db, book).selectAll().orderBy('id', 'desc').execute()
    const shown = await shownPlans(db, book, plans, call)
    const isWaiting = (plan: (typeof shown)[number]) =>
      planConfirmStatus(plan) === SavePlanConfirmStatus.unConfirmed
    return {
      in_confirm: shown.filter(isWaiting),
      in_progress: shown.filter((plan) => !isWaiting(plan) && !plan.completed),
      finished: shown.filter(({ completed }) => completed),
    }
  })

  api.on('GET', '/api/plan/covers', {}, async ({ origin }) =>
    covers.map(({ name, path }) => ({ name, url: shownAddress(path, origin) })),
  )

  /** What a month asks for, and what was saved in it. */
  api.on('GET', '/api/plan/profile', { query: monthQuery }, async (call) => {
    const { caller, query } = call
    const book = await bookOf(db, caller.id)
    const asked = await plansOfMonth(db, book, query)
    const saved = await billsOf(db, book)
      .where(isWithin(daysOfMonth(book, query)))
      .where('flow_type', '=', 'store')
      .select(({ fn }) => fn.sum<number | null>('amount').as('amount'))
      .executeTakeFirst()
    return {
      store_target: asked.reduce((sum, { target }) => sum + target, 0),
      total_store: saved?.amount ?? 0,
      plans: await shownPlans(
        db,
        book,
        asked.map(({ plan }) => plan),
        call,
      ),
    }
  })

  api.on('GET', '/api/plan/:id{[0-9]+}', {}, async (call) => {
    const book = await bookOf(db, call.caller.id)
    return shownPlanDetail(db, book, await requirePlan(db, book, Number(call.param('id'))), call)
  })

  api.on('POST', '/api/plan', { body: planBody }, (call) =>
    api.once<{ id: number; tips: string }>(call, async (change, tell, made) => {
      const book = await bookOf(change, call.caller.id)
      const old = made && (await findPlan(change, book, made.id))
      const values = await columnsOf(change, call.body, book, light(call), old)
      if (old && hasRealPartner(book)) requireWaiting(old)
      // Whoever changes a plan asks the other one.
      if (old && old.initiator_id !== book.userId) throw new Refusal('对方刚刚修改了这个计划，请到计划里查看')
      if (old) await changePlan(change, old, values)
      const id = old ? old.id : await addPlan(change, values)
      await tellPlan(tell, book, id)
      if (!old) await showNewPlan(change, tell, book, id)
      return { id, tips: hasRealPartner(book) ? '对方确认后就可以一起存钱啦~' : '' }
    }),
  )

  /** The other one has to confirm what it has become. */
  api.on('PUT', '/api/plan/:id{[0-9]+}', { body: planBody }, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const plan = await requirePlan(change, book, Number(call.param('id')))
      requireWaiting(plan)
      await changePlan(change, plan, await columnsOf(change, call.body, book, light(call), plan))
      await tellPlan(tell, book, plan.id)
      return { id: plan.id }
    }),
  )

  api.on('PUT', '/api/plan/confirm/:id{[0-9]+}', { body: confirmBody }, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const plan = await requirePlan(change, book, Number(call.param('id')))
      if (plan.initiator_id === book.userId) throw new Refusal('要等对方确认哦~')
      if (!plan.is_confirmed) {
        requireSeen(plan, call.body?.revision)
        await change.updateTable('plan').set({ is_confirmed: 1 }).where('id', '=', plan.id).execute()
        await tellPlan(tell, book, plan.id)
        const title = `${call.caller.nickname}确认了「${plan.name}」`
        const content = { title, text: '一起开始存钱吧~', route: placeOf(plan) }
        await push(change, plan.initiator_id, 'plan', content)
      }
      return {}
    }),
  )

  /** Ends a free plan that has reached its target. */
  api.on('PUT', '/api/plan/free/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const plan = await requirePlan(change, book, Number(call.param('id')))
      requireNotOthers(book, plan.brought_by)
      const saved = (await savedIn(change, [plan.id])).reduce((sum, { amount }) => sum + amount, 0)
      if (!isFree(plan) || saved < plan.target) throw new Refusal('还没有达到存钱目标哦~')
      if (!plan.completed_at) {
        await completePlan(change, plan)
        await tellPlan(tell, book, plan.id)
      }
      return {}
    }),
  )

  api.on('DELETE', '/api/plan/:id{[0-9]+}', { query: seenQuery }, async (call) => {
    await api.onceInSteps<{ hadDeposits: boolean; rest: boolean }>(call, async (change, tell, last) => {
      const book = await bookOf(change, call.caller.id)
      const plan = await requirePlan(change, book, Number(call.param('id')))
      requireNotOthers(book, plan.brought_by)
      // Whoever takes one back, or refuses it, deletes no savings.
      if (call.query.waiting && plan.is_confirmed) throw new Refusal('这个计划已经确认，开始存钱啦~')
      const { hasMore, ...deleted } = await deletePlan(change, tell, book, plan)
      const hadDeposits = deleted.hadDeposits || last?.hadDeposits === true
      if (!hasMore) {
        await tellPlan(tell, book, plan.id, planState.gone)
        if (hadDeposits && book.partner) await tell(book.partner.id, billChanged(0))
      }
      return { hadDeposits, rest: hasMore }
    })
    return {}
  })

  api.on('POST', '/api/plan/record', { body: depositBody }, (call) =>
    api.once<{ completed: boolean; record_id: number }>(call, async (change, tell) => {
      const { plan_id, amount, self, date } = call.body
      const book = await bookOf(change, call.caller.id)
      const plan = await requirePlan(change, book, plan_id)
      const owner_id = self ? book.userId : (book.partner?.id ?? 0)
      const saved = await saveDeposit(change, book, plan, {
        ...{ owner_id, amount, day: date },
        savedAt: call.phoneTime,
      })
      await tellPlan(tell, book, plan.id)
      if (book.partner) await tell(book.partner.id, billBooked(saved.record_id))
      return saved
    }),
  )

  api.on('DELETE', '/api/plan/record/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const id = Number(call.param('id'))
      const record = await findBill(change, book, id)
      if (record?.flow_type !== 'store') throw new Refusal('存入记录不存在!', 404)
      const plan = await reopenPlanOf(change, id)
      if (plan && record.author_id !== book.userId) requireNotOthers(book, plan.brought_by)
      await deleteBill(change, tell, book, id)
      await tellPlan(tell, book, plan?.id ?? 0)
      if (book.partner) await tell(book.partner.id, billChanged(id))
      return {}
    }),
  )

  const calledOften = new Refusal('已经给对方发送推送提醒啦，等会再来吧')
  const words = {
    push: ['喊你来存钱啦', '我们的存钱计划还等着你存入呢~'],
    'push/invite': ['邀请你一起存钱', '快来看看我们的存钱计划吧~'],
  }
  for (const [path, [title, text = '']] of Object.entries(words)) {
    api.on('POST', `/api/plan/${path}`, { body: pushBody }, (call) =>
      api.once(call, async (change, tell) => {
        const book = await bookOf(change, call.caller.id)
        const { partner } = book
        if (!partner) throw new Refusal('你还没有搭子哦~')
        await countAttempt(change, 'call-to-save', String(book.userId), calledOften)
        const { plan_id } = call.body
        const plan = await findPlan(change, book, plan_id ?? 0)
        // The partner may have answered while the invitation was being written.
        const isAnswered = !plan || plan.is_confirmed || plan.initiator_id !== book.userId
        if (path === 'push/invite' && plan_id && isAnswered) throw new Refusal('这个计划不用等对方确认啦~')
        const message = { title: `${call.caller.nickname}${title}`, text, route: placeOf(plan) }
        await push(change, partner.id, 'plan', message)
        // A phone whose app is open shows no push.
        const content = `${message.title}：${plan ? `「${plan.name}」` : text}`
        await notify(change, tell, { user_id: partner.id, content, route: message.route })
        return {}
      }),
    )
  }
}

/** Without one the tab of all. */
const placeOf = (plan?: Plan) => (plan ? `/home/save_detail?planId=${plan.id}` : '/home?tab=1')

const planState = { changed: 2, gone: 3 }

/** Both of them: the phone that acts also follows only this. */
async function tellPlan(
  tell: Tell,
  { userId, partner }: Book,
  planId: number,
  state = planState.changed,
): Promise<void> {
  const message = { type: TMMessageBodyType.saveChange, more: { planId, userId, state } }
  for (const reader of [userId, partner?.id]) if (reader) await tell(reader, message)
}

/** A plan as the caller wants it. The mascot agrees to everything. */
async function columnsOf(
  change: Change,
  body: z.infer<typeof planBody>,
  book: Book,
  stored: Stored,
  old?: Plan,
) {
  const pair_id = requirePair(book, '一起存钱').id
  const wish =
    body.wish_id && body.wish_id !== old?.wish_id ? await requireOpenWish(change, book, body.wish_id) : null
  return {
    pair_id,
    initiator_id: book.userId,
    name: body.name,
    cover: storedCover(body.cover, stored, old?.cover, wish?.cover),
    method: body.method,
    target: body.target,
    unit: body.unit,
    start_day: body.start_time,
    end_day: body.end_time,
    is_confirmed: hasRealPartner(book) ? 0 : 1,
    item: body.item ?? old?.item,
    wish_id: body.wish_id || old?.wish_id,
  }
}
