import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair({ isInstalled: true }))
})

const invitation = (phone: Phone) => phone.page.getByRole('complementary', { name: '匹配搭子' })
const reminder = (phone: Phone) => phone.page.getByRole('complementary', { name: 'Ta记了一笔新账单' })

async function restart(phone: Phone) {
  await phone.page.reload()
  await phone.seesHome()
}

test('a closed invitation stays away for the day, and comes back to somebody who is new', async () => {
  const carl = await world.phone('carl')
  await carl.signUp('13800000003', '卡尔')
  await invitation(carl).getByRole('button', { name: '关闭' }).click()
  await restart(carl)
  expect(await invitation(carl).count()).toBe(0)

  await carl.page.clock.setFixedTime(Date.now() + 24 * 3_600_000)
  await restart(carl)
  await invitation(carl).waitFor()
  world.runCommand('sample', 'registered', '13800000003', '3')
  await restart(carl)
  await invitation(carl).waitFor({ state: 'detached' })
})

test('the first start of a day asks for a word about a bill of the partner', async () => {
  await ben.addBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await anna.bill('早饭').waitFor()
  await restart(anna)
  await reminder(anna).getByText('餐饮 ¥12.50').waitFor()
  await anna.tap('我的')
  await anna.tap('首页')

  const emoji = reminder(anna).getByRole('button').nth(1)
  const name = await emoji.getAttribute('aria-label')
  await emoji.click()
  await reminder(anna).getByRole('button', { name: '安娜' }).waitFor()
  await ben.page.getByRole('main', { name: '首页' }).getByRole('button', { name: '安娜' }).waitFor()
  expect(
    await reminder(anna)
      .getByRole('button', { name: name ?? '', exact: true })
      .count(),
  ).toBe(0)

  await anna.tap('去评论一下')
  const field = anna.page.getByRole('textbox', { name: '说点什么吧' })
  await field.fill('好吃吗')
  await field.press('Enter')
  await ben.sees('好吃吗')
  await anna.tap('返回')
  await reminder(anna).waitFor({ state: 'detached' })

  await ben.addBill({ category: '餐饮', amount: '8', remark: '午饭' })
  await anna.bill('午饭').waitFor()
  const answer = anna.page.waitForResponse(/api.flow.card/)
  await restart(anna)
  await answer
  await anna.page.waitForTimeout(500)
  expect(await reminder(anna).count()).toBe(0)
})

test('the first editor of a day says something nice, after what a beginner has to know', async () => {
  const praise = '你已经记了1天账，继续加油～'
  const word = anna.page.getByText(praise)
  const closeEditor = async () => {
    await anna.tap('返回')
    await anna.seesHome()
  }
  await anna.addBill({ category: '餐饮', amount: '3' })
  await anna.startBill()
  await anna.sees(praise)
  await word.waitFor({ state: 'detached' })
  await closeEditor()
  await anna.startBill()
  await anna.page.waitForTimeout(1000)
  expect(await word.count()).toBe(0)
  await closeEditor()

  // Yesterday's word isn't said again.
  await anna.page.clock.setFixedTime(Date.now() + 24 * 3_600_000)
  await world.killServer()
  await anna.startBill()
  await anna.page.waitForTimeout(1000)
  expect(await word.count()).toBe(0)
  await closeEditor()
  await world.startServer()

  const task = anna.page.getByRole('button', { name: /第一个任务/ })
  await anna.tellApp({ type: 'open', location: '/bill', extra: { scene: 0 } })
  await task.waitFor()
  await anna.page.waitForTimeout(1000)
  expect(await word.count()).toBe(0)
  await task.click()
  await anna.sees(praise)
})
