import { expect, test } from 'vitest'
import { formatDate } from '../shared/dates'
import { copyFirstBill } from './copyBills'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone

const now = new Date()
const dayOf = (monthsAgo: number, day: number) =>
  formatDate(new Date(now.getFullYear(), now.getMonth() - monthsAgo, day))
const lastMonth = new Date(now.getFullYear(), now.getMonth() - 1)

/** Besides Anna's breakfast for 5 yuan on the first of this month. */
const bills: [day: string, category: string, remark: string, cents: number, owner: '安娜' | '小本' | null][] =
  [
    [dayOf(1, 20), '餐饮', '会员日 50%', 3000, null],
    [dayOf(1, 20), '工资', '', 880_000, '安娜'],
    [dayOf(1, 5), '餐饮', '早饭', 1250, '安娜'],
    [dayOf(1, 5), '交通', '早饭后地铁', 400, '小本'],
    [dayOf(2, 10), '餐饮', '早饭店', 2000, '小本'],
  ]

inOneWorld(async (started) => {
  world = started
  anna = (await world.pair()).anna
  await anna.addBill({ category: '餐饮', amount: '5', owner: '自己', remark: '早饭' })
  await anna.bill('早饭').waitFor()
  await fillBook()
  await anna.open()
  await anna.seesHome()
})

async function fillBook(): Promise<void> {
  const db = await world.database()
  const users = await db.selectFrom('user').select(['id', 'nickname']).execute()
  await db
    .updateTable('bill')
    .set({ day: dayOf(0, 1) })
    .execute()
  const copies = bills.map(([day, category_name, remark, amount, owner]) => ({
    day,
    flow_type: category_name === '工资' ? 'income' : 'expense',
    category_name,
    remark,
    amount,
    owner_id: users.find(({ nickname }) => nickname === owner)?.id ?? null,
  }))
  await copyFirstBill(world.folder, copies)
}

/** Starts the phone anew, until it knows that. */
async function beginMonthsOn(start_day: number): Promise<void> {
  const db = await world.database()
  await db.updateTable('pair').set({ start_day }).execute()
  await anna.open()
  const isKnown = (day: number) => localStorage.getItem('common.store/start_day') === String(day)
  await anna.page.waitForFunction(isKnown, start_day)
}

const monthPage = () => anna.page.getByRole('main', { name: '月账单' })
const figure = (label: string) => monthPage().locator('dl div').filter({ hasText: label }).locator('dd')

async function chooseLastMonth(): Promise<void> {
  await monthPage()
    .getByRole('button', { name: /年\d+月/ })
    .click()
  await anna.turnWheel('年', lastMonth.getFullYear())
  await anna.turnWheel('月', lastMonth.getMonth() + 1)
  await anna.answer('确定')
}

test('a month is read by owner and by day', async () => {
  await anna.tap('日历')
  await figure('月总支出').getByText('¥5.00').waitFor()
  await chooseLastMonth()
  await figure('月总支出').getByText('¥46.50').waitFor()
  const days = Number(dayOf(0, 0).slice(8))
  expect(await figure('日均支出').textContent()).toBe(`¥${(46.5 / days).toFixed(2)}`)

  for (const [owner, total] of [
    ['自己', '¥12.50'],
    ['对方', '¥4.00'],
    ['共同', '¥30.00'],
    ['所有', '¥46.50'],
  ]) {
    await anna.showBillsOf(owner as '自己')
    await figure('月总支出')
      .getByText(total ?? '')
      .waitFor()
  }
  const row = (text: string) => monthPage().getByRole('article').filter({ hasText: text })
  const fifth = monthPage().getByRole('button', { name: `${lastMonth.getMonth() + 1}月5日 -16.50` })
  await row('会员日 50%').waitFor()
  await fifth.click()
  await row('会员日 50%').waitFor({ state: 'detached' })
  await row('早饭后地铁').waitFor()
  await fifth.click()
  await row('会员日 50%').waitFor()

  await monthPage().getByRole('tab', { name: '收入' }).click()
  await figure('月总收入').getByText('¥8800.00').waitFor()
  await anna.tap('返回')
})

test('a month that begins on the 15th takes the first days of the next one', async () => {
  await beginMonthsOn(15)
  await anna.bill('会员日 50%').waitFor()
  await anna.tap('日历')
  await figure('月总支出').getByText('¥35.00').waitFor()
  await anna.tap('返回')
  await beginMonthsOn(1)
})

const found = (text: string) =>
  anna.page.getByRole('main', { name: '搜索账单' }).getByText(text, { exact: true }).waitFor()

async function search(keyword: string): Promise<void> {
  await anna.page.getByLabel('关键字').fill(keyword)
  await anna.tap('搜索')
}

/** Once it has opened, and the one before it has gone. */
async function tapInSheet(...names: string[]): Promise<void> {
  for (const name of names) {
    await anna.page.waitForTimeout(350)
    await anna.page.getByRole('dialog').last().getByRole('button', { name, exact: true }).click()
  }
}

async function typeAmount(chip: string, keys: string): Promise<void> {
  await tapInSheet(chip)
  for (const key of keys) await anna.button(key).click()
  await tapInSheet('保存')
}

test('a search finds exactly what it is asked for', async () => {
  await anna.answer('搜索账单')
  await search('早饭')
  await found('支出1笔¥5.00')
  await anna.tap('本月')
  await tapInSheet(`上月（${lastMonth.getMonth() + 1}月）`, '确定')
  await found('支出2笔¥16.50')
  await anna.tap('上月')
  await tapInSheet('全部', '确定')
  await found('支出4笔¥41.50')

  await anna.tap('筛选')
  await tapInSheet('对方', '确定')
  await found('支出2笔¥24.00')
  await anna.tap('筛选')
  await tapInSheet('重置', '支出', '交通', '确定', '确定')
  await found('支出1笔¥4.00')
  await anna.tap('筛选')
  await tapInSheet('重置')
  await typeAmount('最小', '12.5')
  await typeAmount('最大', '15')
  await tapInSheet('确定')
  await found('支出1笔¥12.50')
  await anna.tap('筛选')
  await tapInSheet('重置', '确定')
  await search('%')
  await found('支出1笔¥30.00')
})

test('without the server a search ends, and a later one works', async () => {
  await world.killServer()
  await search('工资')
  await anna.page.getByRole('progressbar').waitFor({ state: 'detached' })
  await anna.sees('请检查网络连接~')
  await world.startServer()
  await search('工资')
  await found('收入1笔¥8800.00')
})
