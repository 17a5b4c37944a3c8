import { expect, test, vi } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
  await anna.addBill({ category: '餐饮', amount: '10' })
  await ben.addBill({ category: '餐饮', amount: '5' })
  await anna.bill('-¥5.00').waitFor()
})

const title = (phone: Phone) => phone.page.getByRole('heading', { name: /口袋$/ })
const card = (phone: Phone) => phone.page.getByRole('region', { name: '本月收支' })
const ours = ['我们的口袋', '¥15.00', '去设置我们的预算']
const mine = ['我的小口袋', '¥10.00', '去设置我的预算']
const bens = ['对方的口袋', '¥5.00', '去设置Ta的预算']

const shown = async () => [
  await title(anna).textContent(),
  await anna.figure('支出'),
  await card(anna).getByRole('button').last().textContent(),
]

/** Again when the machine was so slow that the finger seemed to rest before it let go. */
async function swipe(phone: Phone, way: number): Promise<void> {
  const { mouse } = phone.page
  const before = await title(phone).textContent()
  const box = await card(phone).boundingBox()
  if (!box) throw new Error('no card')
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await vi.waitFor(async () => {
    await mouse.move(x, y)
    await mouse.down()
    await mouse.move(x + way, y, { steps: 2 })
    await mouse.up()
    expect(await title(phone).textContent()).not.toBe(before)
  }, 8000)
}

test('arrows and swipes lead through three cards; title, figures and budget are of one person', async () => {
  expect(await shown()).toEqual(ours)
  for (const next of [bens, mine, ours]) {
    await swipe(anna, -100)
    expect(await shown()).toEqual(next)
  }
  await swipe(anna, 100)
  expect(await shown()).toEqual(mine)
  await anna.tap('下一个口袋')
  expect(await shown()).toEqual(ours)
  for (let tap = 0; tap < 10; tap += 1) await anna.button('下一个口袋').click()
  expect([ours, mine, bens]).toContainEqual(await shown())
})

test('nothing is left of a partner who is gone; the next match brings the third card, and the guide to it', async () => {
  while ((await title(anna).textContent()) !== bens[0]) await anna.tap('下一个口袋')
  await ben.tap('我的')
  await ben.tap('账号管理')
  await ben.tap('解除匹配')
  await ben.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await ben.tap('确认解除匹配')
  await soon(async () => expect(await shown()).toEqual(['我的小口袋', '¥0.00', mine[2]]))
  await anna.tap('上一个口袋')
  expect(await title(anna).textContent()).toBe('我们的口袋')
  await anna.tap('上一个口袋')
  expect(await title(anna).textContent()).toBe('我的小口袋')

  await ben.tap('返回')
  await ben.tap('首页')
  const code = await ben.openMatching()
  await anna.openMatching()
  await anna.typePartnerCode(code)
  await anna.tap('确认匹配')
  await ben.cardGuide.click()
  await anna.cardGuide.hover()
  await swipe(anna, -100)
  expect(await title(anna).textContent()).toBe('我们的口袋')
  await anna.tap('下一个口袋')
  expect(await title(anna).textContent()).toBe('对方的口袋')
  await anna.page.reload()
  await anna.button(/找回之前的账单/).waitFor()
  await anna.tap('上一个口袋')
})
