import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

const annasNumber = '13800000001'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.newPair())
  await ben.addBill({ category: '餐饮', amount: '12' })
  await anna.bill('餐饮').waitFor()
})

const page = (name: string) => anna.page.getByRole('main', { name, exact: true })
const homeScreen = () => page('主屏幕')
const widget = (name: string) => homeScreen().getByRole('region', { name: `小组件 ${name}` })
const openHomeScreen = async () => {
  await anna.tellApp({ type: 'openHomeScreen' })
  await homeScreen().waitFor()
}

/** From the gallery. */
async function makeWidget(template: string, ...categories: string[]): Promise<void> {
  await page('小组件').getByRole('button', { name: template }).click()
  for (const [index, name] of categories.entries()) {
    await anna.tap(`添加类目 ${index + 1}`)
    const picker = anna.page.getByRole('region', { name: '选择类目' })
    await picker.waitFor()
    await anna.page.waitForTimeout(350)
    await picker.getByRole('button', { name, exact: true }).click()
    await picker.waitFor({ state: 'detached' })
  }
  await anna.tap('保存到我的组件')
  await page('编辑小组件').waitFor({ state: 'detached' })
}

const listed = (name: string) => page('小组件').getByRole('listitem').filter({ hasText: name })
const install = (name: string) => listed(name).getByRole('button', { name: '去安装' }).click()

async function openList(tab: '小组件' | '中组件'): Promise<void> {
  await anna.openLocation('/mine/appwidget/me')
  await anna.page.getByRole('tab', { name: tab }).click()
}

/** From a category on the widget to the saved bill. */
async function enterBill(category: string, amount: string): Promise<void> {
  await widget('我的组件1')
    .getByRole('button', { name: `记一笔 ${category}` })
    .click()
  await anna.button('保存').waitFor()
  await anna.page.waitForTimeout(350)
  for (const key of amount) await anna.button(key).click()
  await anna.tap('保存')
  await anna.button('保存').waitFor({ state: 'detached' })
}

test('a widget tells what today has cost, and begins a bill from the background and from the closed app', async () => {
  await anna.tap('我的')
  await anna.tap('小组件')
  await makeWidget('快捷记账-中', '餐饮', '交通', '购物', '日用')
  await anna.tap('我的')
  await anna.page.getByRole('tab', { name: '中组件' }).click()
  await install('我的组件1')
  await anna.answer('添加')
  await anna.sees('添加成功')
  await openHomeScreen()
  await widget('我的组件1').getByText('¥12.00').waitFor()
  await enterBill('交通', '4')
  await openHomeScreen()
  await widget('我的组件1').getByText('¥16.00').waitFor()
  // The partner's too, while it lies in sight.
  await ben.addBill({ category: '餐饮', amount: '3' })
  await widget('我的组件1').getByText('¥19.00').waitFor()

  await anna.tap('啾朵口袋')
  await anna.openLocation('/home?tab=0')
  await anna.seesHome()
  await anna.leaveApp()
  await widget('我的组件1').getByText('¥19.00').waitFor()
  await ben.addBill({ category: '餐饮', amount: '1' })
  await widget('我的组件1').getByText('¥20.00').waitFor()
  await enterBill('购物', '4')
  await openHomeScreen()
  await widget('我的组件1').getByText('¥24.00').waitFor()
  await anna.tap('啾朵口袋')
})

test('whoever refuses a widget, or whose home screen takes none, is shown how it is done by hand', async () => {
  const film = anna.page.getByRole('region', { name: '小组件教程' })
  await openList('中组件')
  await install('我的组件1')
  await anna.answer('取消')
  await film.waitFor()
  await anna.tapBeside()
  await film.waitFor({ state: 'detached' })
  await anna.setHost('homeScreen.takesWidgets', false)
  await install('我的组件1')
  await film.waitFor()
  await anna.answer('关闭')
  await film.waitFor({ state: 'detached' })
})

test('to have a widget is a task of the assistant', async () => {
  world.runCommand('sample', 'goal', annasNumber, 'form_habit')
  await openHomeScreen()
  await anna.tap('啾朵口袋')
  await anna.openLocation('/assistant')
  await anna.sees('翻翻账单流水')
  await anna.button('把小组件放上桌面').waitFor({ state: 'detached' })
})

test('a widget that was placed by hand asks what it shall show, and keeps its size', async () => {
  await anna.openLocation('/mine/appwidget/detail')
  await makeWidget('快捷记账1-小', '餐饮')
  await openHomeScreen()
  await anna.tap('编辑主屏幕')
  await anna.tap('添加小组件')
  await listed('我的组件2').waitFor()
  await install('我的组件2')
  await widget('我的组件2').getByText('¥24.00').waitFor()
  await anna.tap('啾朵口袋')
  await anna.tap('返回')
  await openHomeScreen()

  const card = widget('我的组件2').getByRole('button', { name: '打开啾朵口袋' })
  await card.hover({ position: { x: 30, y: 20 } })
  await anna.page.mouse.down()
  await anna.page.getByRole('tab', { name: '小组件', selected: true }).waitFor()
  await anna.page.mouse.up()
  await anna.page.getByRole('tab', { name: '中组件' }).click()
  await install('我的组件1')
  await anna.sees('请选择小组件中的模板~')
  await openHomeScreen()
  await widget('我的组件2').waitFor()
  expect(await homeScreen().getByRole('region').count()).toBe(2)
})

test("the partner's changes of a category show at the next look; a widget without any is gone", async () => {
  const picture = () =>
    widget('我的组件1').getByRole('button', { name: '记一笔 餐饮' }).locator('img').getAttribute('src')
  const before = await picture()
  await anna.tap('啾朵口袋')
  await ben.tap('我的')
  await ben.tap('类目管理')
  await ben.tap('编辑 餐饮')
  await ben.tap('披萨')
  await ben.tap('确定')
  await ben.button('停用 餐饮').waitFor()
  await openHomeScreen()
  await soon(async () => expect(await picture()).not.toBe(before))

  await ben.tap('停用 餐饮')
  await ben.tap('删除 餐饮')
  await ben.answer('仍要删除')
  await widget('我的组件1').getByRole('button', { name: '记一笔 餐饮' }).waitFor({ state: 'detached' })
  expect(
    await widget('我的组件1')
      .getByRole('button', { name: /^记一笔/ })
      .count(),
  ).toBe(3)
  await anna.tap('啾朵口袋')
  await openList('小组件')
  await anna.sees('暂无已编辑小组件')
})
