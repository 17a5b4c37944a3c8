import { formatDate } from '../../../shared/dates'
import { bookMonthOfDay } from '../../../shared/months'
import { CustomMessageType } from '../../../shared/records/chat'
import type { Tell } from '../../core/Api'
import { type Book, bookOf, daysOfMonth, hasRealPartner, startDayOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import type { Butler } from '../../core/schema'
import { budgetTotals } from '../budget/targets'
import { butlerOf } from '../butler/store'
import { isFirst } from './occasions'
import { sayCard } from './say'
import { leftOfBudgets } from './sumIn'
import { toneOf } from './tones'

const settingsPage = '/butler/butler_setting_page'

/** One chip for each thing that it can do. */
export const firstSteps = [
  { content: '说一句话记账', start_chat: true, color: '#FBDE73' },
  { content: '给我选个人设', route: settingsPage, char_id: 0, color: '#FDF2C7' },
  { content: '给彼此起个称呼', route: settingsPage, char_id: 1, color: '#FDF2C7' },
  { content: '上传截图记账', route: '/home/multiple', color: '#FDF2C7' },
  { content: '这个月花了多少？', chat: '这个月花了多少？', color: '#F0F0F0' },
  { content: '活泼一点', update_char: true, char_id: 2, color: '#F0F0F0' },
]

/** The butler has just hatched; it does so once. */
export async function greet(change: Change, tell: Tell, butler: Butler): Promise<void> {
  if (!(await isFirst(change, butler.pair_id, 'greeting'))) return
  const { greeting } = toneOf(butler)
  const card = { kind: CustomMessageType.notice.value, content: greeting, data: { notices: firstSteps } }
  await sayCard(change, tell, butler.pair_id, card)
}

async function hatchedButlerOf(change: Change, book: Book): Promise<Butler | null> {
  const butler = await butlerOf(change, book)
  return butler?.is_hatched ? butler : null
}

/** Two people have a new plan, which the other one confirms. */
export async function showNewPlan(change: Change, tell: Tell, book: Book, planId: number): Promise<void> {
  const butler = hasRealPartner(book) && (await hatchedButlerOf(change, book))
  if (butler) await sayCard(change, tell, butler.pair_id, { kind: 'plan', plans: [planId] })
}

/** Screenshots have fewer. Whoever opens the chat gets all cards of a page at once. */
const mostOnCard = 100

/** Somebody has saved what was read in screenshots. */
export async function showReadBills(change: Change, tell: Tell, book: Book, bills: number[]): Promise<void> {
  const butler = await hatchedButlerOf(change, book)
  for (let first = 0; butler && first < bills.length; first += mostOnCard) {
    const some = bills.slice(first, first + mostOnCard)
    await sayCard(change, tell, butler.pair_id, { kind: 'ocr', bills: some, isQuiet: first > 0 })
  }
}

/** Each with one of its two people. */
export async function hatchedButlers(db: Database): Promise<{ butler: Butler; userId: number }[]> {
  const butlers = await db
    .selectFrom('butler')
    .innerJoin('pair_member', 'pair_member.pair_id', 'butler.pair_id')
    .selectAll('butler')
    .select(({ fn }) => fn.min('user_id').as('user_id'))
    .where('is_hatched', '=', 1)
    .where('ended_at', 'is', null)
    .groupBy('butler.pair_id')
    .execute()
  return butlers.map(({ user_id, ...butler }) => ({ butler, userId: user_id }))
}

/** What happens without a call of anybody: a month costs more than its budget, once a month. */
export async function tellButlerNews({ db, one }: Due): Promise<void> {
  for (const { butler, userId } of await hatchedButlers(db))
    await one(`pair ${butler.pair_id}`, async (change, tell) => {
      const book = await bookOf(change, userId)
      if (book.pair?.id !== butler.pair_id) return
      await greet(change, tell, butler)
      await tellOverspent(change, tell, book)
    })
}

async function tellOverspent(change: Change, tell: Tell, book: Book): Promise<void> {
  const month = bookMonthOfDay(formatDate(new Date()), startDayOf(book))
  const budgets = await budgetTotals(change, book, month)
  const isSet = budgets.self + budgets.ta + budgets.both > 0
  if (!book.pair || !isSet) return
  if ((await leftOfBudgets(change, book, daysOfMonth(book, month), budgets)) >= 0) return
  if (!(await isFirst(change, book.pair.id, `overspent ${month.year}-${month.month}`))) return
  const link = {
    content: '这个月的支出超过预算啦，一起看看吧～',
    tip: '查看预算 >',
    route: '/bill/month_budget',
  }
  await sayCard(change, tell, book.pair.id, { kind: 'link', data: { link } })
}
