import { addDays, addMonths, formatDate, minutePattern, padTwoDigits } from '../../shared/dates'
import { bookMonthBefore, bookMonthOfDay, daysOfBookMonth } from '../../shared/months'
import { bookOf } from '../core/book'
import type { Change } from '../core/database'
import { now } from '../core/moments'
import type { Category, NewBill, RegularRuleTable, User } from '../core/schema'
import { saveBudget } from '../features/budget/store'
import { addCategory, categoriesOf } from '../features/category/store'
import { addSampleAssets } from './sampleAssets'
import { addSampleJournal } from './sampleJournal'
import { addSampleNotices, setSampleBirthdays } from './sampleNotices'
import { addSamplePlans } from './samplePlans'
import { addSampleWidgets } from './sampleWidgets'

/** What is bought and earned again and again: category, remark, yuan, how many days lie between, and whose it always is. */
const habits: [category: string, remark: string, yuan: number, everyDays: number, whose?: 'anna' | 'ben'][] =
  [
    ['餐饮', '早饭', 12.5, 1],
    ['餐饮', '', 36, 2],
    ['交通', '地铁', 4, 1],
    ['蔬菜', '菜市场', 42.8, 3],
    ['咖啡', '', 19, 3],
    ['水果', '橙子', 25.9, 5],
    ['购物', '纸巾和洗衣液', 68.4, 9],
    ['娱乐', '电影票', 90, 11],
    ['住房', '房租', 3200, 31],
    ['奶茶', '少糖少冰', 16, 4],
    ['运动', '羽毛球', 45, 7],
    ['通讯', '话费', 59, 30],
    ['服饰', '', 239, 26],
    ['医疗', '洗牙', 180, 97],
    ['书籍', '', 52, 19],
    ['工资', '', 8600, 31, 'anna'],
    ['工资', '', 7900, 31, 'ben'],
    ['兼职', '家教', 260, 14, 'anna'],
    ['理财', '基金分红', 38.6, 30],
  ]

const ownCategories = [
  { name: '奶茶', picture: 'bubble-tea.svg' },
  { name: '露营', picture: 'camping.svg' },
]
const unusedCategories = ['彩票', '烟酒']

const monthsBack = 24
/** So many months ago: one with 9 bills, as of people who were away, and one for which nobody made a budget. */
const quietMonth = 5
const billsOfQuietMonth = 9
const monthWithoutBudget = 2

const pictures: Record<string, string> = {
  早饭: '/icons/sample-breakfast.svg',
  电影票: '/icons/sample-tickets.svg',
}

type Rule = [category: string, remark: string, yuan: number, method: string, period: string, hasEnded?: true]

const rules: Record<'anna' | 'ben', Rule[]> = {
  anna: [
    ['交通', '上班地铁', 8, 'daily', 'daily_workday'],
    ['运动', '羽毛球', 45, 'weekly', '6'],
    ['通讯', '话费', 59, 'monthly', '15'],
    ['工资', '', 8600, 'monthly', 'monthly_end'],
    ['学习', '英语课', 120, 'weekly', '3', true],
  ],
  ben: [
    ['住房', '房租', 3200, 'monthly', '16'],
    ['通讯', '宽带', 99, 'monthly', '5'],
  ],
}

/** Of a month, in yuan. The rent is more than was planned. */
const budgets: { owner: 'anna' | 'ben' | 'both'; total: number; parts: Record<string, number> }[] = [
  { owner: 'anna', total: 1500, parts: { 餐饮: 600, 交通: 100 } },
  { owner: 'ben', total: 1000, parts: { 咖啡: 200 } },
  { owner: 'both', total: 3500, parts: { 住房: 3000, 水果: 150 } },
]

const annasComment = '今天的油条特别香'
const bensComment = '明天换我去买！'

const cents = (yuan: number) => Math.round(yuan * 100)
const thisMonth = () => bookMonthOfDay(formatDate(new Date()), 1)
const firstDayOfMonth = (monthsAgo: number) => addMonths(daysOfBookMonth(thisMonth(), 1).from, -monthsAgo)
/** SQLite takes only so many values at once. */
const perInsert = 500

/** Two years and this month, with everything that partners do with their bills. */
export async function fillSampleBook(
  change: Change,
  pair_id: number,
  anna: User,
  ben: User,
): Promise<number> {
  const book = await bookOf(change, anna.id)
  for (const category of ownCategories) await addCategory(change, book, { ...category, flow_type: 'expense' })
  await change
    .updateTable('category')
    .set({ active: 0 })
    .where('pair_id', '=', pair_id)
    .where('name', 'in', unusedCategories)
    .execute()
  const categories = await categoriesOf(change, book)
  const bills = dailyBills(categories, anna, ben)
  for (let start = 0; start < bills.length; start += perInsert) {
    const some = bills.slice(start, start + perInsert).map((bill) => ({ ...bill, pair_id }))
    await change.insertInto('bill').values(some).execute()
  }
  const [firstDay] = bills.map(({ day }) => day).sort()
  await change
    .updateTable('pair')
    .set({ started_at: `${firstDay} 08:00:00` })
    .where('id', '=', pair_id)
    .execute()
  const newest = await change
    .selectFrom('bill')
    .select('id')
    .where('pair_id', '=', pair_id)
    .where('remark', '=', '早饭')
    .orderBy('day', 'desc')
    .executeTakeFirstOrThrow()
  await talkAbout(change, newest.id, anna, ben)
  await addSampleNotices(change, anna.id, ben, { billId: newest.id, comment: bensComment })
  await addSampleNotices(change, ben.id, anna, { billId: newest.id, comment: annasComment })
  await setSampleBirthdays(change, anna, ben)
  await addSampleJournal(change, pair_id, [anna, ben])
  await change
    .insertInto('regular_rule')
    .values([
      ...rules.anna.map((rule) => ({ ...ruleOf(rule, categories, anna), pair_id })),
      ...rules.ben.map((rule) => ({ ...ruleOf(rule, categories, ben), pair_id })),
    ])
    .execute()
  const months = [thisMonth()]
  while (months.length < 12) months.push(bookMonthBefore(months.at(-1) ?? thisMonth()))
  await addSampleAssets(change, anna, ben)
  await addSampleWidgets(change, book, categories)
  await change
    .insertInto('month_target')
    .values({ pair_id, ...thisMonth(), income: cents(17000) })
    .execute()
  const owners = { anna: anna.id, ben: ben.id, both: null }
  for (const { owner, total, parts } of budgets) {
    const budget = {
      total: cents(total),
      categories: Object.entries(parts).map(([name, yuan]) => ({
        category_id: categoryColumns(categories, name).category_id,
        target: cents(yuan),
      })),
    }
    for (const [monthsAgo, month] of months.entries())
      if (monthsAgo !== monthWithoutBudget) await saveBudget(change, book, owners[owner], month, budget)
  }
  const quiet = { from: firstDayOfMonth(quietMonth), until: firstDayOfMonth(quietMonth - 1) }
  return bills.length + (await addSamplePlans(change, { anna, ben }, quiet))
}

function categoryColumns(categories: Category[], name: string) {
  const category = categories.find((one) => one.name === name)
  return {
    flow_type: category?.flow_type ?? 'expense',
    category_id: category?.id ?? 0,
    category_name: name,
    category_icon: `/icons/${category?.picture}`,
    asset_id: null,
    asset_name: '',
  }
}

function dailyBills(categories: Category[], anna: User, ben: User): NewBill[] {
  const today = formatDate(new Date())
  const thisMinute = formatDate(new Date(), minutePattern)
  const first = firstDayOfMonth(monthsBack)
  const bills: NewBill[] = []
  for (let daysAgo = 0; addDays(today, -daysAgo) >= first; daysAgo += 1) {
    const day = addDays(today, -daysAgo)
    for (const [index, [name, remark, yuan, everyDays, whose]] of habits.entries()) {
      // Not all on the same day.
      if ((daysAgo + 2 * index) % everyDays !== 0) continue
      const earner = whose && { anna, ben }[whose].id
      const author = earner ?? ((daysAgo + index) % 2 ? anna.id : ben.id)
      const time = `${day} ${padTwoDigits(8 + (index % 16))}:15`
      const picture = daysAgo < 20 ? pictures[remark] : undefined
      bills.push({
        ...categoryColumns(categories, name),
        author_id: author,
        acted_by: author,
        owner_id: earner ?? [anna.id, ben.id, null][(daysAgo + index) % 3] ?? null,
        amount: cents(yuan),
        remark,
        plan_name: '',
        day,
        // Nothing that was bought lies in the future.
        flow_time: time < thisMinute ? time : thisMinute,
        asset_icon: '',
        images: JSON.stringify(picture ? [picture] : []),
        request_id: `sample ${daysAgo} ${name} ${remark}`,
      })
    }
  }
  const isQuiet = ({ day }: NewBill) =>
    day >= firstDayOfMonth(quietMonth) && day < firstDayOfMonth(quietMonth - 1)
  return [...bills.filter((bill) => !isQuiet(bill)), ...bills.filter(isQuiet).slice(0, billsOfQuietMonth)]
}

/** Ben has written last, so Anna finds a new comment. */
async function talkAbout(change: Change, bill_id: number, anna: User, ben: User): Promise<void> {
  const at = now()
  const comments = [
    { author_id: anna.id, text: annasComment },
    { author_id: ben.id, text: bensComment },
  ]
  await change
    .insertInto('comment')
    .values(comments.map((comment) => ({ ...comment, bill_id, at })))
    .execute()
  for (const [emoji, users] of [
    ['😋', [anna, ben]],
    ['👍', [ben]],
  ] as const) {
    const { id } = await change
      .insertInto('reaction')
      .values({ bill_id, emoji, at })
      .returning('id')
      .executeTakeFirstOrThrow()
    await change
      .insertInto('reaction_user')
      .values(users.map((user) => ({ reaction_id: id, user_id: user.id })))
      .execute()
  }
}

/** They book from tomorrow, so that the sample bills stay as they are for a day. */
function ruleOf(
  [name, remark, yuan, method, period, hasEnded]: Rule,
  categories: Category[],
  author: User,
): Omit<RegularRuleTable, 'id' | 'pair_id' | 'brought_by'> {
  const today = formatDate(new Date())
  return {
    ...categoryColumns(categories, name),
    author_id: author.id,
    owner_id: author.id,
    amount: cents(yuan),
    remark,
    method,
    period,
    start_day: hasEnded ? addDays(today, -60) : today,
    end_day: hasEnded ? addDays(today, -30) : null,
    next_day: addDays(today, 1),
  }
}
