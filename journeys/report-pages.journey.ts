import { expect, test } from 'vitest'
import { formatDate, padTwoDigits } from '../shared/dates'
import { bookMonthBefore, bookMonthOfDay, daysOfBookMonth } from '../shared/months'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

const startDay = 15
const today = formatDate(new Date())
const lastYear = new Date().getFullYear() - 1

let world: World
let anna: Phone

inOneWorld(async (started) => {
  world = started
  world.runCommand('sample')
  anna = await world.phone('anna')
  await anna.agreeToPrivacy()
  await anna.enterCode(await anna.askForCode('13800000001'))
  await anna.cardGuide.click()
})

const page = (name: string) => anna.page.getByRole('main', { name }).filter({ visible: true }).last()
/** The figures of the month before can't be touched, and stay until the chosen month has come. */
async function reportedExpense(): Promise<number> {
  const figures = page('报表').locator('dl:not([inert] *)')
  const value = figures.filter({ hasText: '本月总支出' }).locator('strong').first()
  await value.waitFor()
  return Number((await value.textContent())?.slice(1))
}
/** An amount, or a number of bills, by the name that stands before it. */
async function figure(place: string, name: string): Promise<number> {
  const value = page(place).locator('dl > div').filter({ hasText: name }).filter({ visible: true }).first()
  await value.getByText(/\d/).last().waitFor()
  return Number((await value.textContent())?.replace(name, '').replace(/[^\d.]/g, ''))
}
async function openCategory(typeName: string, calendarType: string, selectedTime: string): Promise<void> {
  const extra = { typeName, calendarType, selectedTime, billType: '总计', flowType: '支出' }
  await anna.tellApp({ type: 'open', location: '/reportDetails', extra })
  await page(typeName).getByText('支出笔数').waitFor()
}

/** Goes down to the end of the list. Gives what each day came to. */
async function readDays(category: string): Promise<Map<string, number>> {
  const days = new Map<string, number>()
  const end = page(category).getByText('没有更多数据了')
  const list = page(category).locator('[class*="_scroller_"]')
  for (let isEnd = false; !isEnd; ) {
    isEnd = (await end.isVisible()) && ((await end.boundingBox())?.y ?? 812) < 812
    for (const header of await page(category).locator('header').filter({ hasText: '总' }).allTextContents()) {
      const [day = '', total] = header.split('总¥')
      days.set(day, Number(total))
    }
    // Only what is in sight is drawn, a frame after it has come there.
    await list.evaluate(async (list) => {
      list.scrollBy(0, 400)
      for (let frames = 0; frames < 2; frames += 1) await new Promise(requestAnimationFrame)
    })
  }
  return days
}
const sumOf = (days: Map<string, number>) =>
  Math.round([...days.values()].reduce((a, b) => a + b, 0) * 100) / 100

test('a month that begins on the 15th is the same in the report, the calendar and a category', async () => {
  await anna.tap('我的')
  await anna.page.getByRole('button', { name: /^每月起始日/ }).click()
  for (let day = 1; day < startDay; day += 1) await anna.page.getByRole('spinbutton').press('ArrowDown')
  await anna.tap('确定')
  await anna.sees('修改成功')

  await anna.tap('报表')
  await anna.tap('上一月')
  const month = bookMonthBefore(bookMonthOfDay(today, startDay))
  const label = `${month.year}年${padTwoDigits(month.month)}月`
  await anna.sees(label)
  const total = await reportedExpense()
  await page('报表').getByRole('button', { name: '日历' }).click()
  await page('日历').getByRole('button', { name: /^20/ }).click()
  if (month.month === 12) await anna.answer('上一年')
  await anna.answer(`${month.month}月`)
  await anna.tap('确定')
  await page('日历').getByText(label).waitFor()
  await expect.poll(() => figure('日历', '月总支出')).toBe(total)
  await page('日历').getByRole('button', { name: '返回' }).click()

  await openCategory('餐饮', '月', daysOfBookMonth(month, startDay).from)
  const spent = await figure('餐饮', '支出金额')
  const days = await readDays('餐饮')
  expect(new Set([...days.keys()].map((day) => day.match(/(\d+)\.\d+ /)?.[1])).size).toBe(2)
  expect(sumOf(days)).toBe(spent)
  await page('餐饮').getByRole('button', { name: '返回' }).click()
})

test('a category with more than a hundred bills in a year is there down to its first one', async () => {
  await openCategory('咖啡', '年', `${lastYear}-01-01`)
  expect(await figure('咖啡', '支出笔数')).toBeGreaterThan(100)
  const days = [...(await readDays('咖啡')).keys()]
  expect(days.at(-1)).toMatch(/^1\./)
  await page('咖啡').getByRole('button', { name: '返回' }).click()
})

test('a bill that is deleted from its category leaves the list, its total and the report', async () => {
  await anna.tap('回到本月')
  const before = await reportedExpense()
  await openCategory('餐饮', '月', daysOfBookMonth(bookMonthOfDay(today, startDay), startDay).from)
  const count = await figure('餐饮', '支出笔数')
  const spent = await figure('餐饮', '支出金额')
  await page('餐饮').getByRole('article').first().getByRole('button').click()
  await anna.tap('更多操作')
  await anna.answer('删除')
  await anna.answer('确定完成')
  await soon(async () => expect(await figure('餐饮', '支出笔数')).toBe(count - 1))
  const deleted = spent - (await figure('餐饮', '支出金额'))
  await page('餐饮').getByRole('button', { name: '返回' }).click()
  await soon(async () => expect(await reportedExpense()).toBeCloseTo(before - deleted, 2))
})

test('a link opens the calendar of savings, and last year leads to the report of each of its months', async () => {
  await anna.openLocation('/report/calendar?flowType=2')
  await page('日历').getByRole('tab', { name: '本月攒钱', selected: true }).waitFor()
  await page('日历').getByRole('button', { name: '返回' }).click()

  await anna.tap('我的')
  await anna.tap('年账单')
  await anna.tap(`${lastYear + 1}年`)
  await anna.page.getByRole('spinbutton', { name: '年' }).press('ArrowUp')
  await anna.tap('确定')
  await anna.tap('3月的报表')
  await page('报表').getByText(`${lastYear}年03月`).waitFor()
})
