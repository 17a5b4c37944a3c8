import type { JsonObject } from '../../../shared/json'
import { latestPlanPeriod } from '../../../shared/planPeriods'
import { CustomMessageType } from '../../../shared/records/chat'
import { anyOf } from '../../core/anyOf'
import { bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import { today } from '../../core/moments'
import type { ChatCard, Plan } from '../../core/schema'
import { shownBills } from '../bill/shownBill'
import { termsOf } from '../plan/rules'
import { shownPlans } from '../plan/shownPlan'
import { savings } from '../plan/store'

/** A message of one of the app's own kinds, as it is kept. */
export interface StoredCard {
  kind: CustomMessageType['value']
  /** Stands above the card. */
  content?: string
  /** But for the bills and plans, which are looked up each time. */
  data?: JsonObject
  /** An app may have sent it in the name of the butler. */
  isKeeper: boolean
  /** Whoever has asked for it; both see it where nobody is named. */
  onlyFor?: number
  /** What was said in a recording, as far as it is known: the butler answers that. */
  words?: string
  /** No phone can read what it holds: for tests. */
  isDamaged?: boolean
}

/** A bill or a plan on a card. */
export type Subject = Pick<ChatCard, 'message_id' | 'kind' | 'subject_id' | 'last_seen'> & {
  card: StoredCard
}

/** What these cards show now, by their messages: a card follows its bills and plans wherever they change. */
export async function subjectsOf(
  db: Database,
  userId: number,
  cards: Map<number, StoredCard>,
  origin: string,
): Promise<Map<number, JsonObject>> {
  const rows = await db
    .selectFrom('chat_card')
    .selectAll()
    .where('message_id', 'in', anyOf(cards.keys()))
    .orderBy('position')
    .execute()
  const subjects = rows.flatMap((row): Subject[] => {
    const card = cards.get(row.message_id)
    return card ? [{ ...row, card }] : []
  })
  return shownSubjects(db, userId, subjects, origin)
}

export async function shownSubjects(
  db: Database,
  userId: number,
  subjects: Subject[],
  origin: string,
): Promise<Map<number, JsonObject>> {
  const show = {
    bill: await billsOnCards(db, subjects, origin),
    plan: await plansOnCards(db, userId, subjects, origin),
  }
  const shown = new Map<number, JsonObject>()
  for (const subject of subjects) {
    const { message_id, card, kind } = subject
    const data = shown.get(message_id) ?? {}
    shown.set(message_id, data)
    const value = show[kind](subject)
    if (card.kind === CustomMessageType.savePlan.value) data.plan = value
    else if (value) {
      const key = isReminder(card) ? 'saves' : 'flows'
      data[key] = [...((data[key] as unknown[] | undefined) ?? []), value]
    }
  }
  return shown
}

/** What a plan asks for on a day; nothing once the plan is gone. */
const isReminder = ({ kind }: StoredCard) => kind === CustomMessageType.save.value

const idsOf = (subjects: Subject[], kind: ChatCard['kind']) =>
  anyOf(subjects.filter((subject) => subject.kind === kind).map(({ subject_id }) => subject_id))

const lastSeen = ({ last_seen }: Pick<Subject, 'last_seen'>): JsonObject => JSON.parse(last_seen ?? '{}')

async function billsOnCards(db: Database, subjects: Subject[], origin: string) {
  const ids = idsOf(subjects, 'bill')
  const bills = await db.selectFrom('bill').selectAll().where('id', 'in', ids).execute()
  const deposits = await db
    .selectFrom('deposit')
    .select(['bill_id', 'plan_id'])
    .where('bill_id', 'in', ids)
    .execute()
  const planOf = new Map(deposits.map(({ bill_id, plan_id }) => [bill_id, plan_id]))
  const shown = new Map((await shownBills(db, bills, origin)).map((bill) => [bill.id, bill]))
  return ({ subject_id, ...subject }: Subject) => {
    const bill = shown.get(subject_id)
    if (!bill) return { ...lastSeen(subject), msg_status: 1 }
    return { ...bill, plan_id: planOf.get(subject_id) }
  }
}

async function plansOnCards(db: Database, userId: number, subjects: Subject[], origin: string) {
  const plans = await db.selectFrom('plan').selectAll().where('id', 'in', idsOf(subjects, 'plan')).execute()
  const planOf = new Map(plans.map((plan) => [plan.id, plan]))
  const book = await bookOf(db, userId)
  const reader = { origin, today: today() }
  const onPlanCards = new Set(
    subjects.flatMap(({ card, subject_id }) => (isReminder(card) ? [] : subject_id)),
  )
  const shownFully = plans.filter(({ id }) => onPlanCards.has(id))
  const shown = new Map((await shownPlans(db, book, shownFully, reader)).map((plan) => [plan.id, plan]))
  const reminderOf = await saveReminders(db, subjects, planOf, [book.userId, book.partner?.id ?? 0])
  return (subject: Subject) => {
    const plan = planOf.get(subject.subject_id)
    if (isReminder(subject.card)) return plan && reminderOf(plan, dateOf(subject))
    // Both get the same words for its button.
    if (plan) return { ...shown.get(plan.id), confirm_status_content: '查看计划' }
    return { ...lastSeen(subject), confirm_status: -1, confirm_status_content: '已取消' }
  }
}

/** Of a reminder. */
const dateOf = ({ card }: Subject) => String(card.data?.date)

/** Who has put aside what the plans ask for on the days of their reminders. */
async function saveReminders(db: Database, subjects: Subject[], planOf: Map<number, Plan>, people: number[]) {
  const periodOf = (plan: Plan, date: string) => latestPlanPeriod(termsOf(plan), date)
  const asked = subjects.flatMap((subject) => {
    const plan = isReminder(subject.card) && planOf.get(subject.subject_id)
    return plan ? [{ plan, day: periodOf(plan, dateOf(subject))?.day ?? '' }] : []
  })
  const deposits = await db
    .selectFrom(savings.as('deposit'))
    .select(['plan_id', 'owner_id', 'day', 'amount'])
    .where('plan_id', 'in', anyOf(asked.map(({ plan }) => plan.id)))
    .where('owner_id', 'in', people)
    .where('day', 'in', anyOf(new Set(asked.map(({ day }) => day))))
    .execute()
  const saved = new Map(deposits.map((one) => [`${one.plan_id} ${one.owner_id} ${one.day}`, one.amount]))
  return (plan: Plan, date: string) => {
    const period = periodOf(plan, date)
    return {
      plan_id: plan.id,
      plan_name: plan.name,
      method: plan.method,
      date,
      record: people.map((user_id) => {
        const amount = saved.get(`${plan.id} ${user_id} ${period?.day}`)
        return { user_id, saved: amount !== undefined, unit: amount ?? period?.amount ?? 0 }
      }),
    }
  }
}

/** The parameters of the message that phones get. */
export function cardParams(
  { kind, content = '', data = {}, isKeeper, isDamaged = false }: StoredCard,
  subject: JsonObject = {},
) {
  return {
    msg_type: kind,
    isKeeper: String(isKeeper),
    ...(content && { content }),
    data: isDamaged ? '{' : JSON.stringify({ ...data, ...subject }),
  }
}
