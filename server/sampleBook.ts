import { addDays, formatDate, minutePattern } from '../shared/dates'
import type { Change } from './core/database'
import type { Category, NewBill, RegularRuleTable, User } from './core/schema'
import { now } from './features/account/store'

/** What is bought and earned again and again: category, remark, yuan, and how many days lie between. */
const habits: [category: string, remark: string, yuan: number, everyDays: number][] = [
  ['餐饮', '早饭', 12.5, 1],
  ['餐饮', '', 36, 2],
  ['交通', '地铁', 4, 1],
  ['蔬菜', '菜市场', 42.8, 3],
  ['咖啡', '', 19, 3],
  ['水果', '橙子', 25.9, 5],
  ['购物', '纸巾和洗衣液', 68.4, 9],
  ['娱乐', '电影票', 90, 11],
  ['住房', '房租', 3200, 31],
  ['工资', '', 12800, 31],
]

const pictures: Record<string, string> = {
  早饭: '/icons/sample-breakfast.svg',
  电影票: '/icons/sample-tickets.svg',
}

/** Category, remark, yuan, method, period, and whether it has ended. */
const rules: [
  category: string,
  remark: string,
  yuan: number,
  method: string,
  period: string,
  ended?: true,
][] = [
  ['交通', '上班地铁', 8, 'daily', 'daily_workday'],
  ['运动', '羽毛球', 45, 'weekly', '6'],
  ['通讯', '话费', 59, 'monthly', '15'],
  ['工资', '', 12800, 'monthly', 'monthly_end'],
  ['学习', '英语课', 120, 'weekly', '3', true],
]

const cents = (yuan: number) => Math.round(yuan * 100)

/** This month and the two before it, with everything that partners do with their bills. */
export async function fillSampleBook(
  change: Change,
  pair_id: number,
  anna: User,
  ben: User,
): Promise<number> {
  const categories = await change.selectFrom('category').selectAll().execute()
  const bills = await change
    .insertInto('bill')
    .values(dailyBills(categories, anna, ben).map((bill) => ({ ...bill, pair_id })))
    .returning(['id', 'remark'])
    .execute()
  await change
    .insertInto('bill')
    .values({ ...savingOf(anna, ben), pair_id })
    .execute()
  const newest = (remark: string) => bills.find((bill) => bill.remark === remark)?.id ?? 0
  await talkAbout(change, newest('早饭'), anna, ben)
  await change
    .insertInto('regular_rule')
    .values(rules.map((rule) => ({ ...ruleOf(rule, categories, anna), pair_id })))
    .execute()
  const [year = 0, month = 0] = formatDate(new Date()).split('-').map(Number)
  const target = { income: cents(13000), expense: cents(6000), store: cents(2000) }
  await change
    .insertInto('month_target')
    .values({ pair_id, year, month, ...target })
    .execute()
  return bills.length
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
  const today = new Date()
  const first = new Date(today.getFullYear(), today.getMonth() - 2, 1)
  const bills: NewBill[] = []
  for (let daysAgo = 0; ; daysAgo += 1) {
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() - daysAgo)
    if (day < first) return bills
    for (const [index, [name, remark, yuan, everyDays]] of habits.entries()) {
      if (daysAgo % everyDays !== 0) continue
      const author = (daysAgo + index) % 2 ? anna.id : ben.id
      const picture = daysAgo < 20 ? pictures[remark] : undefined
      day.setHours(8 + index, 15)
      bills.push({
        ...categoryColumns(categories, name),
        author_id: author,
        acted_by: author,
        owner_id: [anna.id, ben.id, null][(daysAgo + index) % 3] ?? null,
        amount: cents(yuan),
        remark,
        day: formatDate(day),
        flow_time: formatDate(day, minutePattern),
        asset_icon: '',
        images: JSON.stringify(picture ? [picture] : []),
        request_id: `sample ${daysAgo} ${name} ${remark}`,
      })
    }
  }
}

function savingOf(anna: User, ben: User): NewBill {
  const day = formatDate(new Date())
  return {
    ...categoryColumns([], '攒钱'),
    category_icon: '/icons/saving.svg',
    flow_type: 'store',
    plan_name: '海边旅行',
    author_id: ben.id,
    acted_by: ben.id,
    owner_id: anna.id,
    amount: cents(200),
    remark: '',
    day,
    flow_time: `${day} 07:30`,
    asset_icon: '',
    images: '[]',
    request_id: 'sample saving',
  }
}

/** Ben has written last, so Anna finds a new comment. */
async function talkAbout(change: Change, bill_id: number, anna: User, ben: User): Promise<void> {
  const at = now()
  const comments = [
    { author_id: anna.id, text: '今天的油条特别香' },
    { author_id: ben.id, text: '明天换我去买！' },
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
  const content = `${ben.nickname}评论了账单：${comments[1]?.text}`
  await change.insertInto('notice').values({ user_id: anna.id, bill_id, content, at }).execute()
}

/** They book from tomorrow, so that the sample bills stay as they are for a day. */
function ruleOf(
  [name, remark, yuan, method, period, ended]: (typeof rules)[number],
  categories: Category[],
  author: User,
): Omit<RegularRuleTable, 'id' | 'pair_id'> {
  const today = formatDate(new Date())
  return {
    ...categoryColumns(categories, name),
    author_id: author.id,
    owner_id: author.id,
    amount: cents(yuan),
    remark,
    method,
    period,
    start_day: ended ? addDays(today, -60) : today,
    end_day: ended ? addDays(today, -30) : null,
    next_day: addDays(today, 1),
  }
}
