import { addDays } from '../../../shared/dates'
import { type BookMonth, bookMonthBefore, bookMonthOfDay } from '../../../shared/months'
import { daysOfYear, mondayOf, type Period } from '../../../shared/periods'
import { type Book, billsOf, daysOfMonth, hasRealPartner, isWithin, startDayOf } from '../../core/book'
import type { Change } from '../../core/database'
import type { Butler, Category } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { budgetsOfCategory, budgetTotals } from '../budget/targets'
import { dotsOf } from '../butler/rules'
import { categoryByWords } from '../category/categoryByWords'
import { categoriesOf } from '../category/store'
import { currencyOf } from '../match/currencies'
import { plansOf, savedIn } from '../plan/store'
import { namesOfPartner } from './namesOfPartner'
import { cut } from './reading/cut'
import { numberOf } from './reading/figures'
import type { Speaker } from './speaker'
import { leftOfBudgets, ownerOfSide, type Side, sumIn } from './sumIn'
import { type AskedPeriod, summaryOf } from './summary'
import { toneOf } from './tones'

interface Question {
  change: Change
  book: Book
  butler: Butler
  settings: ButlerSettings
  say: Speaker
  text: string
  today: string
}

const yuan = ({ pair }: Book, cents: number) =>
  `${currencyOf(pair?.currency_code).symbol}${(cents / 100).toFixed(2)}`

const thisMonth = ({ book, today }: Pick<Question, 'book' | 'today'>) =>
  bookMonthOfDay(today, startDayOf(book))

/** What the butler can answer. The first rule that fits counts. */
const rules: { asks: RegExp; reply(question: Question): Promise<void> }[] = [
  { asks: /你.{0,4}(好吗|好不好|怎么样|开心|饿|心情|累)/, reply: tellHowItIs },
  { asks: /预算|还(能|可以)花/, reply: tellBudget },
  { asks: /(存|攒)(钱|了?多少)|计划/, reply: tellSavings },
  { asks: /花(在|到|去)?哪|哪里花|什么花|花得最多|花的最多/, reply: tellTopCategories },
  {
    asks: /(花|支出|消费|开销|收入|赚|挣|用|充|买|转|结余|剩|一共|总共).*(多少|几|怎么样)|多少钱|总结|小结|账单情况|[天周月年]的?(花费|支出|消费|开销|收入)[?？]?$/,
    reply: tellSums,
  },
  { asks: /怎么(跟你)?(记|用)|帮助|你会|能做什么/, reply: explain },
]

/** Questions that the rules above answer. Whoever doesn't answer in words shows a card to some of them. */
const bubbles = [
  ['本月花费', '这个月花了多少？', 'card'],
  ['本周花费', '这周花了多少？', 'card'],
  ['钱花哪了', '钱都花在哪了？', 'words'],
  ['预算还剩', '预算还剩多少？', 'card'],
  ['存钱进度', '存钱计划怎么样了？', 'card'],
  ['你还好吗', '你今天怎么样？', 'card'],
  ['怎么记账', '怎么跟你记账？', 'words'],
]

export const bubblesOf = (butler: Butler | undefined) =>
  bubbles
    .filter(([, , answer]) => butler?.is_answering !== 0 || answer === 'card')
    .map(([content, chat_text]) => ({ content, chat_text }))

/** False when it is none that the butler understands. */
export async function answerQuestion(question: Question): Promise<boolean> {
  const rule = rules.find(({ asks }) => asks.test(question.text))
  await rule?.reply(question)
  return rule !== undefined
}

async function tellHowItIs({ butler, settings, say }: Question): Promise<void> {
  const { mood, satiety } = dotsOf(butler, settings)
  const { well, hungry, sad } = toneOf(butler)
  const chip = { route: '/butler/butler_detail_page', color: '#FDF2C7' }
  const notices = [
    { ...chip, content: '去喂食', route_extra: { openSatietyTask: true } },
    { ...chip, content: '哄开心', route_extra: { openMoodTask: true } },
  ]
  await say.card({ kind: 'notice', content: satiety ? hungry : mood ? sad : well, data: { notices } })
}

const link = (content: string, tip: string, route: string) =>
  ({ kind: 'link', data: { link: { content, tip, route } } }) as const

async function tellBudget(question: Question): Promise<void> {
  const { change, book, say } = question
  const month = thisMonth(question)
  const { side, category } = await askedFor(question, 'expense')
  const name = category?.name ?? ''
  const budgets = category
    ? await budgetsOfCategory(change, book, month, category.id)
    : await budgetTotals(change, book, month)
  const asked = { category: category?.name, side }
  const left = await leftOfBudgets(change, book, daysOfMonth(book, month), budgets, asked)
  const who = side ? `${nameOf(book, side)}的` : ''
  const content = !(side ? budgets[side] : budgets.self + budgets.ta + budgets.both)
    ? `${side ? nameOf(book, side) : '你们'}还没有设置本月${name}预算`
    : left < 0
      ? `${who}本月${name}已经超出预算${yuan(book, -left)}`
      : `${who}本月${name}预算还剩${yuan(book, left)}`
  await say.card(link(content, '查看预算 >', '/bill/month_budget'))
}

/** Whose bills a question is about, and of which category; neither where it asks for all. */
async function askedFor(
  { change, book, butler, text, today }: Question,
  flowType: 'expense' | 'income',
): Promise<{ side?: Side; category?: Category }> {
  const tokens = cut(text, today, await namesOfPartner(change, book, butler))
  const isPartner = hasRealPartner(book) && tokens.some(({ kind }) => kind === 'partner')
  const side = /共同/.test(text) ? 'both' : isPartner ? 'ta' : /我(?!们|俩)/.test(text) ? 'self' : undefined
  const words = tokens.flatMap((token) => (token.kind === 'word' ? [token.text] : []))
  const category = categoryByWords(await categoriesOf(change, book), flowType, ['', words.join(' ')])
  return { side, category: category?.name === '其他' ? undefined : category }
}

const nameOf = (book: Book, side: Side) =>
  ({ self: '你', ta: book.partner?.nickname ?? '', both: '你们共同' })[side]

const mostPlans = 3

/** Of the plans that run those come first into which somebody has put money last. */
async function tellSavings({ change, book, say }: Question): Promise<void> {
  const plans = await plansOf(change, book)
    .selectAll()
    .where('completed_at', 'is', null)
    .where('is_confirmed', '=', 1)
    .orderBy('id', 'desc')
    .execute()
  const saved = await savedIn(
    change,
    plans.map(({ id }) => id),
  )
  const told = plans
    .map((plan) => {
      const own = saved.filter(({ plan_id }) => plan_id === plan.id)
      const latest =
        own
          .map(({ latest }) => latest ?? '')
          .sort()
          .at(-1) ?? ''
      return { plan, latest, sum: own.reduce((sum, { amount }) => sum + amount, 0) }
    })
    .sort((one, other) => other.latest.localeCompare(one.latest))
    .slice(0, mostPlans)
  const list = told.map(
    ({ plan, sum }) => `「${plan.name}」存了${yuan(book, sum)}，目标${yuan(book, plan.target)}`,
  )
  const content = list.join('；') || '你们还没有正在进行的存钱计划，可以去「攒钱」定一个'
  await say.card(link(content, '去攒钱 >', '/home?tab=1'))
}

async function tellTopCategories({ change, book, say, today }: Question): Promise<void> {
  const top = await billsOf(change, book)
    .where(isWithin(daysOfMonth(book, thisMonth({ book, today }))))
    .where('flow_type', '=', 'expense')
    .select('category_name')
    .select(({ fn }) => fn.sum<number>('amount').as('amount'))
    .groupBy('category_name')
    .orderBy('amount', 'desc')
    .limit(3)
    .execute()
  const list = top.map(({ category_name, amount }) => `${category_name}${yuan(book, amount)}`).join('，')
  await say.text(list ? `这个月花得最多的是：${list}` : '这个月还没有支出')
}

interface AskedTime {
  name: string
  period: Period
  /** Of these there are cards with the whole summary. */
  summary?: AskedPeriod
}

/** Whoever asks about these means all days off. */
const holidays = [
  { called: /^国庆节?$/, days: 7 },
  { called: /^(五一|劳动节)$/, days: 5 },
]

/** "上周", "去年" or "周六"; the month of today where no time is named. */
async function timeIn({ change, butler, book, text: asked, today }: Question): Promise<AskedTime> {
  const tokens = cut(asked, today, await namesOfPartner(change, book, butler))
  // "老周" names no week.
  const text = tokens.map((token) => (token.kind === 'partner' ? ' ' : token.text)).join('')
  const day = tokens.find((token) => token.kind === 'day')
  if (day) {
    const days = holidays.find(({ called }) => called.test(day.text))?.days ?? 1
    return { name: day.text, period: { from: day.day, until: addDays(day.day, days) } }
  }
  const isLast = /上[个一]?(月|周|星期|礼拜)/.test(text)
  const [year] = text.match(/[今去]年/) ?? []
  const present = thisMonth({ book, today })
  const named = namedMonth(text, present, year)
  if (year && !named) {
    const number = Number(today.slice(0, 4)) - Number(year === '去年')
    return { name: year, period: daysOfYear(number) }
  }
  if (/周|星期|礼拜/.test(text)) {
    const from = addDays(mondayOf(today), isLast ? -7 : 0)
    const period = { from, until: addDays(from, 7) }
    return { name: isLast ? '上周' : '这周', period, summary: { kind: 'week', isLast } }
  }
  const last = bookMonthBefore(present)
  const month = named ?? (isLast ? last : present)
  const period = daysOfMonth(book, month)
  if (isSameMonth(month, present))
    return { name: '这个月', period, summary: { kind: 'month', isLast: false } }
  if (isSameMonth(month, last)) return { name: '上个月', period, summary: { kind: 'month', isLast: true } }
  return { name: `${year === '去年' ? year : ''}${month.month}月`, period }
}

const isSameMonth = (one: BookMonth, other: BookMonth) => one.year === other.year && one.month === other.month

/** "9月" is the last one of that name, unless a year stands with it. */
function namedMonth(text: string, present: BookMonth, year?: string): BookMonth | null {
  const [, named = ''] = text.match(/(?<![\d个十])(\d{1,2}|[一二三四五六七八九十]{1,2})月(?!\d)/) ?? []
  const month = numberOf(named) ?? 0
  if (month < 1 || month > 12) return null
  return { year: present.year - Number(year ? year === '去年' : month > present.month), month }
}

/** A category, a person and a day have a sum in words, a whole week or month has a card. */
async function tellSums(question: Question): Promise<void> {
  const { change, book, say, text, today } = question
  const { name, period, summary } = await timeIn(question)
  const flowType = /收入|赚|挣/.test(text) ? 'income' : 'expense'
  const { side, category } = await askedFor(question, flowType)
  if (summary && !category && !side)
    return say.card({ kind: 'summary', data: { summary: await summaryOf(change, book, summary, today) } })
  const asked = { flowType, category: category?.name, ownerId: ownerOfSide(book, side) } as const
  const sum = await sumIn(change, book, period, asked)
  const who = side ? nameOf(book, side) : ''
  const what = category?.name ?? ''
  const [did, none] = flowType === 'income' ? ['收入', '收入'] : ['花了', '支出']
  await say.text(
    sum > 0 ? `${who}${name}${what}一共${did}${yuan(book, sum)}` : `${who}${name}没有${what}${none}`,
  )
}

async function explain({ say }: Question): Promise<void> {
  await say.text(
    '直接告诉我花了什么、花了多少就行，比如“午饭25，打车18”。说“我们”就是共同账单，说“昨天”就记到昨天。',
  )
}
