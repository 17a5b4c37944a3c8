import { addDays, parseLocalDateTime } from '../../../shared/dates'
import { bookMonthOfDay } from '../../../shared/months'
import { mondayOf } from '../../../shared/periods'
import { planPeriodOn } from '../../../shared/planPeriods'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Tell } from '../../core/Api'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, bookOf, daysOfMonth, isWithin, startDayOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { Refusal } from '../../core/Refusal'
import { tellPair } from '../butler/store'
import { termsOf } from '../plan/rules'
import { plansOf } from '../plan/store'
import { hatchedButlers } from './butlerNews'
import { cardParams, type Subject, shownSubjects } from './cards'
import { isFirst } from './occasions'
import type { SaidCard } from './say'
import { writeMessage } from './store'
import { periodOfSummary, summaryOf } from './summary'

/** The butler sleeps until then. */
const wakesAt = '09:00'
/** ms after which a message that no app has posted is offered again */
const patience = 60_000
/** The same to the person who has it and doesn't post it: until then the other one may. */
const patienceWithSame = 5 * patience
/** Scheduled bills of a day, plans on a reminder, and messages that an app fetches in one go: it asks again for the rest. */
const mostAtOnce = 100

/** Everything that is due by a minute such as "2027-01-04 09:00". The pair's apps fetch it and post it. */
export async function scheduleMessages({ db, now, one }: Due): Promise<void> {
  const [day = '', time = wakesAt] = now.split(' ')
  if (time < wakesAt) return
  for (const { butler, userId } of await hatchedButlers(db))
    await one(`pair ${butler.pair_id}`, async (change, tell) => {
      const book = await bookOf(change, userId)
      if (book.pair?.id !== butler.pair_id) return
      let isAnyNew = false
      for (const { occasion, until, card } of await occasionsOf(change, book, day)) {
        const said = (await isFirst(change, butler.pair_id, occasion)) && (await card())
        if (!said) continue
        isAnyNew = true
        await addScheduled(change, butler.pair_id, said, until)
      }
      if (!isAnyNew) return
      await forgetExpired(change, book)
      await tellPair(change, tell, butler.pair_id, { type: TMMessageBodyType.sendIMCustomMessage })
    })
}

interface Occasion {
  occasion: string
  /** The first day on which it says nothing true any more. */
  until: string
  /** None where there is nothing to say. */
  card(): Promise<SaidCard | null>
}

/** Days after its end for which the summary of a month is news. */
const monthIsNews = 28

async function occasionsOf(change: Change, book: Book, day: string): Promise<Occasion[]> {
  /** Of the time that ended with that day; no server may have run then. */
  const summary = (kind: 'week' | 'month', ended: string, until: string): Occasion => ({
    occasion: `summary ${kind} ${ended}`,
    until,
    async card() {
      const last = { kind, isLast: true }
      const bills = billsOf(change, book).where(isWithin(periodOfSummary(book, last, day)))
      if (!(await bills.select('id').limit(1).executeTakeFirst())) return null
      return { kind: 'summary', data: { summary: await summaryOf(change, book, last, day) } }
    },
  })
  const monday = mondayOf(day)
  const month = daysOfMonth(book, bookMonthOfDay(day, startDayOf(book))).from
  const tomorrow = addDays(day, 1)
  const booked = await billsOf(change, book)
    .select('id')
    .where('regular', '=', 1)
    .where('day', '=', day)
    .orderBy('id')
    .limit(mostAtOnce)
    .execute()
  const plans = await depositDayOf(change, book, day)
  return [
    summary('week', monday, addDays(monday, 7)),
    ...(day < addDays(month, monthIsNews) ? [summary('month', month, addDays(month, monthIsNews))] : []),
    ...(plans.length > 0
      ? [{ occasion: `save ${day}`, until: tomorrow, card: async () => saveCard(plans, day) }]
      : []),
    ...booked.map(({ id }) => ({
      occasion: `regular ${id}`,
      until: tomorrow,
      card: async (): Promise<SaidCard> => ({ kind: 'flow', bills: [id] }),
    })),
  ]
}

const saveCard = (plans: number[], date: string): SaidCard => ({
  kind: 'save',
  content: '今天是存钱的日子，别忘了哦～',
  data: { date },
  plans,
})

/** The plans that ask for something on that day. */
async function depositDayOf(db: Database, book: Book, day: string): Promise<number[]> {
  const running = plansOf(db, book)
    .selectAll()
    .where('is_confirmed', '=', 1)
    .where('completed_at', 'is', null)
  const plans = await running.where('start_day', '<=', day).where('end_day', '>=', day).execute()
  const due = plans.filter((plan) => planPeriodOn(termsOf(plan), day)).map(({ id }) => id)
  return due.slice(0, mostAtOnce)
}

async function addScheduled(
  change: Change,
  pair_id: number,
  { bills = [], plans = [], isQuiet: _, ...card }: SaidCard,
  until: string,
): Promise<void> {
  const valid_until = parseLocalDateTime(`${until} 00:00:00`)?.getTime() ?? 0
  const subjects = { bills: JSON.stringify(bills), plans: JSON.stringify(plans) }
  await change
    .insertInto('scheduled_message')
    .values({ pair_id, ...subjects, card: JSON.stringify({ ...card, isKeeper: true }), valid_until })
    .execute()
}

/** What this person's app may post now. */
function openFor(db: Database, { pair, userId }: Book) {
  const before = (time: number) => Date.now() - time
  return db
    .selectFrom('scheduled_message')
    .selectAll()
    .where('pair_id', '=', pair?.id ?? 0)
    .where('valid_until', '>', Date.now())
    .where('offered_at', '<', before(patience))
    .where(({ eb, or }) =>
      or([eb('offered_to', 'is not', userId), eb('offered_at', '<', before(patienceWithSame))]),
    )
}

async function forgetExpired(change: Change, { pair }: Book): Promise<void> {
  await change
    .deleteFrom('scheduled_message')
    .where('pair_id', '=', pair?.id ?? 0)
    .where('valid_until', '<=', Date.now())
    .execute()
}

export async function hasScheduled(db: Database, book: Book): Promise<boolean> {
  return (await openFor(db, book).limit(1).executeTakeFirst()) !== undefined
}

/** Each goes to one app; the other one gets it only when it isn't in the group a minute later. */
export async function takeScheduled(change: Change, book: Book, origin: string) {
  const messages = await openFor(change, book).orderBy('id').limit(mostAtOnce).execute()
  const ids = messages.map(({ id }) => id)
  await change
    .updateTable('scheduled_message')
    .set({ offered_at: Date.now(), offered_to: book.userId })
    .where('id', 'in', anyOf(ids))
    .execute()
  const subjects = messages.flatMap(({ id, card, ...ids }) =>
    (['bill', 'plan'] as const).flatMap((kind) =>
      (JSON.parse(ids[`${kind}s`]) as number[]).map((subject_id): Subject => {
        return { message_id: id, kind, subject_id, last_seen: null, card: JSON.parse(card) }
      }),
    ),
  )
  const shown = await shownSubjects(change, book.userId, subjects, origin)
  return messages.map(({ id, card }) => {
    const { data, ...params } = cardParams(JSON.parse(card), shown.get(id))
    return { ...params, data: JSON.parse(data), id: String(id) }
  })
}

/** An app has posted one: it counts once, and as it was handed out. */
export async function postScheduled(
  change: Change,
  tell: Tell,
  { userId, pair }: Book,
  id: number,
  attributes: object,
): Promise<number> {
  const message = await change
    .deleteFrom('scheduled_message')
    .where('id', '=', id)
    .where('pair_id', '=', pair?.id ?? 0)
    .returningAll()
    .executeTakeFirst()
  if (!message) throw new Refusal('这条消息不能发送', 403)
  const { pair_id, card, bills, plans } = message
  const subjects = { bills: JSON.parse(bills), plans: JSON.parse(plans) }
  return writeMessage(change, tell, {
    pairId: pair_id,
    senderId: userId,
    body: JSON.parse(card),
    ...subjects,
    attributes,
  })
}
