import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { copyFirstBill } from './copyBills'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.newPair({ isInstalled: true }))
})

function changeSettings(change: object): void {
  const file = join(world.folder, 'settings.json')
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), ...change }))
}

const home = (phone: Phone) => phone.page.getByRole('main', { name: '首页' })
const shortcut = (phone: Phone, text: string | RegExp) =>
  home(phone).getByRole('navigation', { name: '快捷功能' }).getByRole('button', { name: text })

test('the bell counts what the partner has said, from the second start on, until the bill is opened', async () => {
  const bell = home(anna).getByRole('button', { name: '通知' })
  await anna.addBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await ben.bill('早饭').click()
  await ben.tap('写评论')
  const field = ben.page.getByRole('textbox', { name: '说点什么吧' })
  await field.fill('油条真香')
  await field.press('Enter')
  await anna.bill('早饭').getByText('新评论').waitFor()
  expect(await bell.textContent()).toBe('')
  await ben.tap('返回')

  await anna.open()
  await bell.getByText('1', { exact: true }).waitFor()
  await anna.bill('早饭').click()
  await anna.sees('油条真香')
  await anna.tap('返回')
  await bell.getByText('1', { exact: true }).waitFor({ state: 'detached' })
})

test('new shortcuts stand on both open phones; a tag goes with the tap of each person', async () => {
  await anna.tap('预算管理')
  await anna.sees('本月总计预算')
  await anna.tap('返回')

  const entry = { icon: 'star.svg', tracking_name: 'ck' }
  const mine = { ...entry, id: 21, name: '看看我的', route: '/home?tab=4', tag: '新', tag_disappear: 1 }
  const asset = { ...entry, id: 22, name: '账户', route: '/asset', tag: '120', tag_style: 'dot' }
  changeSettings({ features: [mine, asset] })
  for (const phone of [anna, ben]) await shortcut(phone, /看看我的\s*新/).waitFor()
  await shortcut(anna, /账户\s*99\+/).waitFor()

  await shortcut(anna, '看看我的').click()
  await anna.sees('账号管理')
  await anna.tap('首页')
  changeSettings({ features: [{ ...mine, tracking_name: '' }] })
  await anna.open()
  await shortcut(anna, /^看看我的$/).waitFor()
  await shortcut(ben, /看看我的\s*新/).waitFor()
  changeSettings({ features: [mine] })
})

test('without the server the shortcuts are there, and a long month scrolls without gaps', async () => {
  await copyFirstBill(
    world.folder,
    Array.from({ length: 300 }, (_, index) => ({ remark: `第${index}笔` })),
  )
  await anna.open()
  await anna
    .bill(/第\d+笔/)
    .first()
    .waitFor()
  for (const kept of ['第1笔', '看看我的']) await anna.keeps(kept)
  await world.killServer()
  await anna.open()
  await shortcut(anna, '看看我的').waitFor()
  await anna
    .bill(/第\d+笔/)
    .first()
    .waitFor()
  await anna.canTouchHome()
  await anna.page.mouse.move(180, 500)
  for (const way of [3000, 3000, -1500]) {
    await anna.page.mouse.wheel(0, way)
    await expect.poll(() => rowsFill(anna)).toBe(true)
  }
  await world.startServer()
})

/** Whether rows cover the list from its upper edge to its lower one. */
function rowsFill(phone: Phone): Promise<boolean> {
  return home(phone).evaluate((main) => {
    const { top, bottom } = main.getBoundingClientRect()
    const rows = [...main.querySelectorAll('article')].map((row) => row.getBoundingClientRect())
    return rows.some((row) => row.top <= top) && rows.some((row) => row.bottom >= bottom)
  })
}

test('whoever gets the classic home page sees it at once, with the same sums', async () => {
  const expense = await anna.figure('支出')
  world.runCommand('sample', 'home-page', '13800000001', 'classic')
  await anna.sees('今天的钱包是什么状态呢？')
  await expect.poll(() => anna.figure('本月支出')).toBe(expense)

  /** The one that shows: its neighbours wait beside it. */
  const banner = (name: string) =>
    home(anna).locator(':not([inert]) > button').and(anna.page.getByRole('button', { name }))
  await banner('给这个月定个预算').waitFor()
  await banner('每月的账单自动记').waitFor()
  changeSettings({ banners: [{ id: 1, name: '我的', image: 'star.svg', route: '/home?tab=4' }] })
  await anna.open()
  await banner('我的').click()
  await anna.sees('账号管理')
  await anna.tap('首页')

  world.runCommand('sample', 'home-page', '13800000001', 'new')
  await anna.sees('我们的口袋')
})
