import { expect, test } from 'vitest'
import { daysInMonth, formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
  await anna.addBill({ category: '餐饮', amount: '30', owner: '自己', remark: '早饭' })
  await anna.addBill({ category: '餐饮', amount: '20', owner: '共同', remark: '晚饭' })
})

const report = ({ page }: Phone) => page.getByRole('main', { name: '报表' }).filter({ visible: true }).last()
/** Waits until a figure of the summary is that amount. */
const showsFigure = (phone: Phone, label: string, amount: string) =>
  report(phone)
    .locator('dl')
    .filter({ hasText: label })
    .locator('strong')
    .getByText(amount, { exact: true })
    .filter({ visible: true })
    .waitFor()
/** Of the summary, the first card. */
const showSummaryOf = async (phone: Phone, owner: string) => {
  await report(phone).getByRole('tab', { name: owner }).first().click()
  // The figures of the one before fade away.
  const fading = report(phone).locator('[inert] dl').filter({ visible: true })
  await fading.first().waitFor({ state: 'hidden' })
}

test('both see the same month, each from the own side, and it follows what either saves', async () => {
  await ben.addBill({ category: '交通', amount: '8', owner: '自己' })
  for (const phone of [anna, ben]) {
    await phone.tap('报表')
    await showsFigure(phone, '本月总支出', '¥58.00')
    await showSummaryOf(phone, '自己')
  }
  await showsFigure(anna, '本月总支出', '¥30.00')
  await showsFigure(ben, '本月总支出', '¥8.00')
  await showSummaryOf(anna, '对方')
  await showsFigure(anna, '本月总支出', '¥8.00')

  await ben.addBill({ category: '交通', amount: '4', owner: '自己', remark: '公交' })
  await showsFigure(anna, '今日总支出', '¥12.00')
  await anna.addBill({ category: '水果', amount: '5', owner: '对方', remark: '橙子' })
  await showsFigure(anna, '本月总支出', '¥17.00')
  await showsFigure(ben, '本月总支出', '¥17.00')
})

test('a report of its own takes nothing from the tab, which goes on following the book', async () => {
  await anna.openLocation('/report')
  await anna.page.getByRole('button', { name: '返回' }).waitFor()
  await showsFigure(anna, '本月总支出', '¥67.00')
  await anna.tap('返回')
  await ben.addBill({ category: '交通', amount: '3', owner: '自己' })
  await showsFigure(anna, '本月总支出', '¥20.00')
})

test('with answers that overtake each other only the month of the last tap shows', async () => {
  await anna.setHost('uneven', true)
  for (let count = 0; count < 5; count += 1) {
    await anna.button('上一月').click()
    await anna.button('下一月').click()
  }
  await anna.page.waitForTimeout(3500)
  await anna.setHost('uneven', false)
  await showsFigure(anna, '本月总支出', '¥20.00')
})

test('a month that was never loaded says so without the server, and can be loaded after its return', async () => {
  await world.killServer()
  await anna.tap('下一月')
  await anna.sees('加载失败了')
  await world.startServer()
  // A moment later it loads by itself, and the button is gone.
  await anna.button('重新加载').evaluateAll(([button]) => button instanceof HTMLElement && button.click())
  await anna.sees('暂无支出数据')
  await anna.tap('回到本月')
})

test('the way to a missing budget opens its editor, and the card then shows what is left', async () => {
  await showSummaryOf(anna, '自己')
  await anna.tap('去设置预算 >')
  for (const key of '100') await anna.button(key).click()
  await anna.tap('保存')
  await anna.sees('¥100.00')
  await anna.tap('返回')
  await showsFigure(anna, '本月剩余预算', '¥70.00')
  await showSummaryOf(anna, '对方')
  await anna.tap('去设置预算 >')
  for (const key of '200') await anna.button(key).click()
  await anna.tap('保存')
  await anna.sees('¥200.00')
  await anna.tap('返回')
  await showsFigure(anna, '本月剩余预算', '¥180.00')
  await showSummaryOf(anna, '自己')
  await showsFigure(anna, '本月剩余预算', '¥70.00')
})

test('shares, trend and ranking are made of the same bills, for both and for each', async () => {
  const tab = report(anna)
  const rows = (text: string) => tab.getByRole('button').filter({ hasText: text }).filter({ visible: true })
  await rows('餐饮¥50.00（2笔）').waitFor()
  await rows('交通¥15.00（3笔）').waitFor()
  await tab.getByRole('tab', { name: '共同' }).nth(1).click()
  await rows('餐饮¥20.00（1笔）').waitFor()

  await tab.getByRole('button', { name: '自己 ¥30.00，对方 ¥20.00，共同 ¥20.00' }).waitFor()
  for (const other of ['自己', '共同']) await tab.getByRole('button', { name: other, exact: true }).click()
  const line = tab.getByRole('button', { name: '对方 ¥20.00', exact: true })
  const { width, height } = (await line.boundingBox()) ?? { width: 0, height: 0 }
  const [year = 0, month = 0, day = 0] = formatDate(new Date()).split('-').map(Number)
  const lastPlace = Math.max(daysInMonth(year, month), 30)
  await line.click({ position: { x: 1 + ((width - 2) * (day - 1)) / lastPlace, y: height / 2 } })
  await tab.getByText(`${month}月${day}日支出 ¥20.00`).waitFor()

  const ranked = async () =>
    (await tab.getByRole('article').filter({ visible: true }).allTextContents()).map(
      (bill) => bill.split('¥')[1],
    )
  await anna.page.mouse.move(180, 500)
  await anna.page.mouse.wheel(0, 3000)
  await anna.button('加载更多').waitFor()
  await expect.poll(ranked).toEqual(['30.00', '20.00', '8.00', '5.00'])
  await anna.tap('加载更多')
  await anna.button('加载更多').waitFor({ state: 'detached' })
  await expect.poll(async () => (await ranked()).slice(-2)).toEqual(['4.00', '3.00'])
  await tab.getByRole('tab', { name: '自己' }).last().click()
  await tab.getByRole('article').getByRole('button').filter({ hasText: '早饭' }).click()
  await anna.sees('账单详情')
  await anna.tap('返回')
})

test('a link opens the report on its kind of bills, also before the tab was ever shown', async () => {
  await anna.open()
  await anna.seesHome()
  await anna.openLocation('/home?tab=3&flowType=2')
  await anna.sees('暂无攒钱数据')
  await report(anna).getByRole('tab', { name: '攒钱', selected: true }).waitFor()
  await report(anna).getByText(formatDate(new Date(), 'yyyy年MM月')).waitFor()
})

test('amounts follow the currency, and when the pairing ends nothing of its book stays in an open report', async () => {
  await report(anna).getByRole('tab', { name: '支出' }).click()
  await showsFigure(anna, '本月总支出', '¥70.00')
  await anna.openLocation('/mine/currency')
  await anna.page.getByRole('button').filter({ hasText: '英镑' }).click()
  await anna.page.getByText('英镑（GBP）£').nth(1).waitFor()
  await anna.tap('返回')
  await showsFigure(anna, '本月总支出', '£70.00')

  await ben.openLocation('/mine/safe')
  await ben.tap('解除匹配')
  await ben.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await ben.tap('确认解除匹配')
  await showsFigure(anna, '本月总支出', '¥0.00')
  await report(anna).getByRole('button', { name: '日历' }).click()
  await anna.sees('立即匹配搭子')
})
