import { setTimeout as sleep } from 'node:timers/promises'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api, Tell } from '../../core/Api'
import { bookOf, hasRealPartner } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { LiveMessage } from '../../core/LiveMessages'
import type { Bill, ChatMessage } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { Turns } from '../../core/Turns'
import { doubtWords } from '../../core/words'
import { butlerOf, tellPair } from '../butler/store'
import { currencyOf } from '../match/currencies'
import { billMeantBy, correctedBill } from './billMeantBy'
import { bookedByRule } from './bookedByRule'
import { namesOfPartner } from './namesOfPartner'
import { isFirst, silence } from './occasions'
import { answerQuestion } from './questions'
import { readText } from './readSentence'
import { hintAt } from './say'
import { type Speaker, speakerOf } from './speaker'
import { isRecalled, spokenWordsOf, textOf } from './store'
import { nextAnswer, talkAnswer } from './talk'
import { type Tone, toneOf } from './tones'

/** ms that the butler thinks, and that it waits after a failure */
const thinkingTime = 1000
const pauseAfterFailure = 5000
const mostTries = 5

/** Both see whether the butler is about to answer. */
const busy: LiveMessage = { type: TMMessageBodyType.aiState, data: { status: 0 } }
const idle: LiveMessage = { type: TMMessageBodyType.aiState, data: { status: 1 } }

/** The answer comes by itself, also after a restart of the server. */
export async function askButler(
  change: Change,
  tell: Tell,
  pairId: number,
  message_id: number,
  bills: number[],
  today: string,
): Promise<void> {
  const answer = { message_id, bills: JSON.stringify(bills), today, due_at: Date.now() + thinkingTime }
  await change.insertInto('chat_answer').values(answer).execute()
  await tellPair(change, tell, pairId, busy)
}

/** A cross join keeps SQLite from going through all messages there are, to look for the few that wait. */
const unanswered = (db: Database) =>
  db.selectFrom('chat_answer').crossJoin('chat_message').whereRef('id', '=', 'message_id')

/** How many of somebody's messages have no answer yet. */
export async function countUnanswered(db: Database, userId: number): Promise<number> {
  const { count } = await unanswered(db)
    .where('sender_id', '=', userId)
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow()
  return count
}

/** The first of each person: whoever writes without a pause keeps no others waiting. */
function firstDue(db: Database) {
  const due = unanswered(db).where('due_at', '<=', Date.now())
  const first = due.select(({ fn }) => fn.min('message_id').as('id')).groupBy('sender_id')
  return (
    due
      .where('message_id', 'in', first)
      .selectAll('chat_message')
      .select(['bills', 'today', 'tries'])
      // Not by "id": that would go through all messages, too.
      .orderBy('message_id')
      .execute()
  )
}

/** Each answer has a turn as if its person had called: some sum up years. */
const turns = new Turns({ waiting: 1 })
/** ms */
const betweenLooks = 100

/** Gives the answers that are due. One that fails is tried again, and in the end left out. */
export async function answerWaiting(api: Api): Promise<void> {
  const { db } = api.services
  /** By the people who wait for them. */
  const going = new Map<number, Promise<void>>()
  for (let due = await firstDue(db); due.length > 0; due = await firstDue(db)) {
    for (const { sender_id, ...one } of due) {
      const person = sender_id ?? 0
      if (going.has(person)) continue
      const given = turns.take(person, () => giveAnswer(api, { ...one, sender_id }), { kind: 'answer' })
      going.set(
        person,
        given.finally(() => going.delete(person)),
      )
    }
    await Promise.race([Promise.all(going.values()), sleep(betweenLooks)])
  }
}

async function giveAnswer(
  api: Api,
  { bills, today, tries, ...message }: Awaited<ReturnType<typeof firstDue>>[number],
): Promise<void> {
  const { db, log, settingsFile } = api.services
  /** False when another round has answered meanwhile. */
  const end = async (change: Change, tell: Tell) => {
    const waiting = change.deleteFrom('chat_answer').where('message_id', '=', message.id)
    if ((await waiting.executeTakeFirst()).numDeletedRows === 0n) return false
    if (!(await isAsked(change, message.pair_id))) await tellPair(change, tell, message.pair_id, idle)
    return true
  }
  try {
    await api.change(async (change, tell) => {
      if (await end(change, tell))
        await answer(change, tell, message, JSON.parse(bills), today, settingsFile.read().butler)
    })
  } catch (error) {
    log(`the butler can't answer: ${error instanceof Error ? error.stack : error}`)
    if (tries + 1 >= mostTries) await api.change(end)
    else
      await db
        .updateTable('chat_answer')
        .set({ tries: tries + 1, due_at: Date.now() + pauseAfterFailure })
        .where('message_id', '=', message.id)
        .execute()
  }
}

async function isAsked(change: Change, pairId: number): Promise<boolean> {
  const other = await change
    .selectFrom('chat_answer')
    .innerJoin('chat_message', 'id', 'message_id')
    .select('id')
    .where('pair_id', '=', pairId)
    .limit(1)
    .executeTakeFirst()
  return other !== undefined
}

async function answer(
  change: Change,
  tell: Tell,
  message: ChatMessage,
  bills: number[],
  today: string,
  settings: ButlerSettings,
): Promise<void> {
  const book = await bookOf(change, message.sender_id ?? 0)
  const butler = await butlerOf(change, book)
  // The pairing may have ended meanwhile.
  if (butler?.pair_id !== message.pair_id) return
  if (bills.length === 0 && isRecalled(message)) return
  const say = speakerOf(change, tell, butler, message)
  if (!butler.is_answering) await hintAtSilence(change, tell, message)
  const tone = toneOf(butler)
  const words = spokenWordsOf(message)
  if (words === '') return say.text(tone.deaf)
  const text = words ?? textOf(message)
  const { symbol } = currencyOf(book.pair?.currency_code)
  const names = await namesOfPartner(change, book, butler)
  const { isCorrection, unread } = readText(text, today, names, hasRealPartner(book))
  if (bills.length > 0) {
    await say.text(await nextAnswer(change, butler.pair_id, tone[await kindOf(change, bills)]))
    for (const id of bills) await say.card({ kind: 'flow', bills: [id] })
    for (const id of bills) {
      const scheduled = await bookedByRule(change, book, id)
      if (scheduled) await say.needed(toldOfScheduled(scheduled, symbol))
    }
  } else {
    const findBill = (options?: { mustBeNamed: boolean }) => billMeantBy(change, book, text, today, options)
    const corrected = await correctedBill(change, book, text, today)
    if (corrected || isCorrection) return showMeantBill(tone, say, corrected ?? (await findBill()))
    if (await answerQuestion({ change, book, butler, settings, say, text, today })) return
    if (unread.length === 0) {
      const doubted = doubtWords.test(text) && (await findBill({ mustBeNamed: true }))
      if (doubted) return showMeantBill(tone, say, doubted)
      return say.text(await talkAnswer(change, butler, message, text))
    }
  }
  const unclear = unread.filter(({ isUnclear }) => isUnclear)
  const told = unclear.length > 0 ? unclear : bills.length > 0 ? [] : unread
  const amounts = told.map(({ cents }) => `${symbol}${(cents / 100).toFixed(2)}`).join('、')
  if (unclear.length > 0) await say.needed(tone.unread.replace('¤', amounts))
  else if (amounts) await say.text(tone.unspent.replace('¤', amounts))
}

const toldOfScheduled = ({ category_name, amount }: Bill, symbol: string) =>
  `定时记账已经记过一笔${category_name}${symbol}${(amount / 100).toFixed(2)}，如果是同一笔，点卡片下面的垃圾桶删掉就好～`

/** Whoever has only got money hears no word about spending. */
async function kindOf(change: Change, bills: number[]): Promise<'earned' | 'booked'> {
  const spent = await change
    .selectFrom('bill')
    .select('id')
    .where('id', 'in', bills)
    .where('flow_type', '!=', 'income')
    .executeTakeFirst()
  return spent ? 'booked' : 'earned'
}

/** People change and delete a bill by its card. */
async function showMeantBill(tone: Tone, say: Speaker, bill: Bill | undefined): Promise<void> {
  if (!bill) return say.needed(tone.notMeant)
  await say.needed(tone.meant)
  await say.foundBill(bill.id)
}

/** Once, to whoever writes to a butler that was told not to answer. Only that person sees it. */
async function hintAtSilence(change: Change, tell: Tell, { pair_id, sender_id }: ChatMessage): Promise<void> {
  if (sender_id !== null && (await isFirst(change, pair_id, `${silence}${sender_id}`)))
    await hintAt(change, tell, pair_id, sender_id, '小管家现在不会回复消息，账单照样记～')
}
