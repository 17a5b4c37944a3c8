import { addDays, formatDate } from '../../../shared/dates'
import { bookMonthOfDay } from '../../../shared/months'
import type { Period } from '../../../shared/periods'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api, Tell } from '../../core/Api'
import { type Book, billsOf, bookOf, daysOfMonth, isWithin, startDayOf } from '../../core/book'
import type { Change } from '../../core/database'
import type { LiveMessage } from '../../core/LiveMessages'
import type { Butler, ChatMessage } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { budgetTotals } from '../budget/targets'
import { dotsOf } from '../butler/rules'
import { butlerOf, tellPair } from '../butler/store'
import { currencyOf } from '../match/currencies'
import { plansOf } from '../plan/store'
import { isFirst, silence } from './occasions'
import { hintAt, sayCard, sayText } from './say'
import { spentIn } from './spentIn'
import { isRecalled, spokenWordsOf, textOf } from './store'
import { type AskedPeriod, summaryOf } from './summary'
import { voiceOf } from './voices'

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
): Promise<void> {
  const answer = { message_id, bills: JSON.stringify(bills), due_at: Date.now() + thinkingTime }
  await change.insertInto('chat_answer').values(answer).execute()
  await tellPair(change, tell, pairId, busy)
}

/** Gives the answers that are due. One that fails is tried again, and in the end left out. */
export async function answerWaiting(api: Api): Promise<void> {
  const { db, log, settingsFile } = api.services
  const due = await db
    .selectFrom('chat_answer')
    .innerJoin('chat_message', 'id', 'message_id')
    .selectAll('chat_message')
    .select(['bills', 'tries'])
    .where('due_at', '<=', Date.now())
    .orderBy('id')
    .execute()
  for (const { bills, tries, ...message } of due) {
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
          await answer(change, tell, message, JSON.parse(bills), settingsFile.read().butler)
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
}

async function isAsked(change: Change, pairId: number): Promise<boolean> {
  const other = await change
    .selectFrom('chat_answer')
    .innerJoin('chat_message', 'id', 'message_id')
    .select('id')
    .where('pair_id', '=', pairId)
    .executeTakeFirst()
  return other !== undefined
}

async function answer(
  change: Change,
  tell: Tell,
  message: ChatMessage,
  bills: number[],
  settings: ButlerSettings,
): Promise<void> {
  const book = await bookOf(change, message.sender_id ?? 0)
  const butler = await butlerOf(change, book)
  // The pairing may have ended meanwhile.
  if (butler?.pair_id !== message.pair_id) return
  if (bills.length === 0 && isRecalled(message)) return
  const say = speakerOf(change, tell, butler)
  if (!butler.is_answering) await hintAtSilence(change, tell, message)
  if (bills.length > 0) {
    await say.text(voiceOf(butler).booked)
    for (const id of bills) await say.card({ kind: 'flow', bills: [id] })
    return
  }
  const words = spokenWordsOf(message)
  if (words === '') return say.text(voiceOf(butler).deaf)
  const text = words ?? textOf(message)
  const rule = rules.find(({ asks }) => asks.test(text))
  if (rule) return rule.reply({ change, book, butler, settings, say, text })
  const { listening, more } = voiceOf(butler)
  await say.text(butler.is_chatty ? `${listening}${more}` : listening)
}

/** A butler that doesn't answer says no word, and still shows its cards. */
function speakerOf(change: Change, tell: Tell, { pair_id, is_answering }: Butler) {
  return {
    text: async (text: string) => {
      if (is_answering) await sayText(change, tell, pair_id, text)
    },
    /** The text before it tells phones the same. */
    card: async ({ content, ...card }: Parameters<typeof sayCard>[3]) => {
      const isQuiet = is_answering === 1 && !content
      await sayCard(change, tell, pair_id, { ...card, isQuiet, ...(is_answering && content && { content }) })
    },
  }
}

/** Once, to whoever writes to a butler that was told not to answer. Only that person sees it. */
async function hintAtSilence(change: Change, tell: Tell, { pair_id, sender_id }: ChatMessage): Promise<void> {
  if (sender_id !== null && (await isFirst(change, pair_id, `${silence}${sender_id}`)))
    await hintAt(change, tell, pair_id, sender_id, '小管家现在不会回复消息，账单照样记～')
}

interface Question {
  change: Change
  book: Book
  butler: Butler
  settings: ButlerSettings
  say: ReturnType<typeof speakerOf>
  text: string
}

const yuan = ({ pair }: Book, cents: number) =>
  `${currencyOf(pair?.currency_code).symbol}${(cents / 100).toFixed(2)}`

const thisMonth = (book: Book) => bookMonthOfDay(formatDate(new Date()), startDayOf(book))

/** What the butler can answer. The first rule that fits counts. */
const rules: { asks: RegExp; reply(question: Question): Promise<void> }[] = [
  { asks: /你.{0,4}(好吗|好不好|怎么样|开心|饿|心情|累)/, reply: tellHowItIs },
  { asks: /预算/, reply: tellBudget },
  { asks: /(存|攒)钱|计划/, reply: showPlans },
  { asks: /花在哪|花到哪|哪里花|什么花|花得最多|花的最多/, reply: tellTopCategories },
  { asks: /([今昨前]天|[今去]年).*(花|支出|消费|开销|用).*(多少|几)/, reply: tellSpent },
  {
    asks: /(花|支出|消费|开销|收入|赚|结余|剩).*(多少|几|怎么样)|多少钱|总结|小结|账单情况/,
    reply: showSummary,
  },
  { asks: /怎么(跟你)?(记|用)|帮助|你会|能做什么/, reply: explain },
]

/** Questions that the rules above answer. */
export const bubbles = [
  ['本月花费', '这个月花了多少？'],
  ['本周花费', '这周花了多少？'],
  ['钱花哪了', '钱都花在哪了？'],
  ['预算还剩', '预算还剩多少？'],
  ['存钱进度', '存钱计划怎么样了？'],
  ['你还好吗', '你今天怎么样？'],
  ['怎么记账', '怎么跟你记账？'],
].map(([content, chat_text]) => ({ content, chat_text }))

async function tellHowItIs({ butler, settings, say }: Question): Promise<void> {
  const { mood, satiety } = dotsOf(butler, settings)
  const { well, hungry, sad } = voiceOf(butler)
  const chip = { route: '/butler/butler_detail_page', color: '#FDF2C7' }
  const notices = [
    { ...chip, content: '去喂食', route_extra: { openSatietyTask: true } },
    { ...chip, content: '哄开心', route_extra: { openMoodTask: true } },
  ]
  await say.card({ kind: 'notice', content: satiety ? hungry : mood ? sad : well, data: { notices } })
}

async function tellBudget({ change, book, say }: Question): Promise<void> {
  const month = thisMonth(book)
  const { self, ta, both } = await budgetTotals(change, book, month)
  const total = self + ta + both
  const spent = await spentIn(change, book, daysOfMonth(book, month))
  const left = total - spent
  const content = !total
    ? '你们还没有设置本月预算哦～'
    : left < 0
      ? `本月已经超出预算${yuan(book, -left)}啦`
      : `本月预算还剩${yuan(book, left)}`
  await say.card({
    kind: 'link',
    data: { link: { content, tip: '查看预算 >', route: '/bill/month_budget' } },
  })
}

const mostPlans = 3

async function showPlans({ change, book, say }: Question): Promise<void> {
  const running = plansOf(change, book).select('id').where('completed_at', 'is', null)
  const plans = await running.orderBy('id', 'desc').limit(mostPlans).execute()
  await say.text(plans.length > 0 ? '你们正在一起攒钱，加油～' : '你们还没有存钱计划，去「攒钱」定一个吧～')
  for (const { id } of plans) await say.card({ kind: 'plan', plans: [id] })
}

async function tellTopCategories({ change, book, say }: Question): Promise<void> {
  const top = await billsOf(change, book)
    .where(isWithin(daysOfMonth(book, thisMonth(book))))
    .where('flow_type', '=', 'expense')
    .select('category_name')
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy('category_name')
    .orderBy('amount', 'desc')
    .limit(3)
    .execute()
  const list = top.map(({ category_name, amount }) => `${category_name}${yuan(book, amount)}`).join('，')
  await say.text(list ? `这个月花得最多的是：${list}` : '这个月还没有支出哦～')
}

const dayOf = (today: string, ago = 0): Period => ({
  from: addDays(today, -ago),
  until: addDays(today, 1 - ago),
})
const yearOf = (today: string, ago = 0): Period => {
  const year = Number(today.slice(0, 4)) - ago
  return { from: `${year}-01-01`, until: `${year + 1}-01-01` }
}
const spans: Record<string, (today: string) => Period> = {
  今天: dayOf,
  昨天: (today) => dayOf(today, 1),
  前天: (today) => dayOf(today, 2),
  今年: yearOf,
  去年: (today) => yearOf(today, 1),
}

/** A summary is one of a week or a month: what other times have cost is said in words. */
async function tellSpent({ change, book, say, text }: Question): Promise<void> {
  const [name, daysOf] = Object.entries(spans).find(([name]) => text.includes(name)) ?? ['今天', dayOf]
  const spent = await spentIn(change, book, daysOf(formatDate(new Date())))
  await say.text(spent > 0 ? `${name}一共花了${yuan(book, spent)}` : `${name}没有支出哦～`)
}

async function showSummary({ change, book, say, text }: Question): Promise<void> {
  const asked: AskedPeriod = { kind: /周|星期|礼拜/.test(text) ? 'week' : 'month', isLast: /上/.test(text) }
  await say.card({ kind: 'summary', data: { summary: await summaryOf(change, book, asked) } })
}

async function explain({ say }: Question): Promise<void> {
  await say.text(
    '直接告诉我花了什么、花了多少就行，比如"午饭25，打车18"。说"我们"就是共同账单，说"昨天"就记到昨天～',
  )
}
