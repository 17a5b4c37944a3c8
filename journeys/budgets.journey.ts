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
  await anna.addBill({ category: '餐饮', amount: '30', owner: '自己', remark: '早饭' })
  await anna.addBill({ category: '餐饮', amount: '20', owner: '共同', remark: '晚饭' })
  await anna.bill('晚饭').waitFor()
})

const budgetPage = ({ page }: Phone) => page.getByRole('main', { name: '预算管理' })
const showBudgetOf = (phone: Phone, owner: string) =>
  budgetPage(phone).getByRole('tab', { name: owner }).click()
/** The card of a category's budget. */
const card = (phone: Phone, category: string) =>
  phone.page.getByRole('button').filter({ hasText: category }).filter({ hasText: '剩余预算', visible: true })

async function typeAmount(phone: Phone, amount: string): Promise<void> {
  for (const key of amount) await phone.button(key).click()
  await phone.tap('保存')
}

async function addCategory(phone: Phone, category: string, amount: string): Promise<void> {
  await phone.tap('添加')
  await phone.page.getByRole('main', { name: '设置分类预算' }).getByRole('button', { name: category }).click()
  await typeAmount(phone, amount)
}

async function pickMonth(phone: Phone, step: 1 | -1): Promise<string> {
  const now = new Date()
  const month = new Date(now.getFullYear(), now.getMonth() + step)
  const turn = (wheel: string, key: string) => phone.page.getByRole('spinbutton', { name: wheel }).press(key)
  await phone.tap(`${now.getFullYear()}年${now.getMonth() + 1}月`)
  if (month.getFullYear() !== now.getFullYear()) {
    await turn('年', step > 0 ? 'ArrowDown' : 'ArrowUp')
    await turn('月', step > 0 ? 'Home' : 'End')
  } else {
    await turn('月', step > 0 ? 'ArrowDown' : 'ArrowUp')
  }
  await phone.tap('确定')
  return `${month.getFullYear()}年${month.getMonth() + 1}月`
}

test('a budget shows on the cards of the home page and on the open page of the partner', async () => {
  await ben.tap('去设置我们的预算')
  await showBudgetOf(ben, '共同')
  await anna.tap('预算管理')
  await anna.tap('设置我的月度预算>')
  await typeAmount(anna, '100')
  await showBudgetOf(anna, '共同')
  await anna.tap('设置我们的月度预算>')
  await typeAmount(anna, '200')
  await ben.sees('¥200.00')

  await anna.tap('返回')
  await anna.sees('¥250.00')
  await anna.tap('上一个口袋')
  await anna.sees('¥70.00')
})

test('both add to the shared budgets, and an empty month takes them over', async () => {
  await anna.page.getByRole('button', { name: '我的月剩余预算' }).click()
  await showBudgetOf(anna, '共同')
  await addCategory(anna, '餐饮', '50')
  await addCategory(ben, '交通', '60')
  for (const phone of [anna, ben]) {
    await card(phone, '餐饮').waitFor()
    await card(phone, '交通').waitFor()
  }
  await pickMonth(ben, 1)
  await ben.sees('暂无分类预算')
  await ben.page.getByRole('button', { name: '快速同步上月预算' }).click()
  await ben.answer('确认')
  await card(ben, '餐饮').waitFor()
  await ben.sees('¥200.00')
})

test('a category may cost what the others leave; a bill of another category leaves its list', async () => {
  const detail = anna.screen('预算详情')
  await card(anna, '餐饮').click()
  const change = async (amount: string) => {
    await anna.tap('设置')
    await anna.tap('编辑')
    await typeAmount(anna, amount)
  }
  await change('140.01')
  await anna.sees('分类预算总和超出总预算啦')
  await change('140')
  await detail.getByText('/预算¥140.0').waitFor()

  await detail.getByRole('button').filter({ hasText: '晚饭' }).click()
  await anna.tap('更多操作')
  await anna.answer('编辑')
  await anna.tap('交通')
  await anna.tap('保存')
  await anna.tap('返回')
  await detail.waitFor({ state: 'detached' })
  await card(anna, '交通').filter({ hasText: '已花费¥20.0' }).waitFor()
})

test('without the server everything stays as it was', async () => {
  await card(anna, '交通').click()
  await world.killServer()
  await anna.tap('设置')
  await anna.tap('编辑')
  await typeAmount(anna, '5')
  const detail = anna.screen('预算详情')
  await detail.getByText('/预算¥5.0').waitFor({ state: 'detached' })
  await detail.getByText('/预算¥60.0').waitFor()
  // What was typed needn't be typed again.
  await anna.page.getByRole('region', { name: '输入金额' }).getByText('¥5', { exact: true }).waitFor()
  await anna.tapBeside()
  await anna.tap('返回')
  await card(anna, '交通').filter({ hasText: '/预算¥60.0' }).waitFor()

  const picked = await pickMonth(anna, -1)
  await anna.page.getByRole('progressbar', { name: 'loading...' }).waitFor({ state: 'detached' })
  expect(await budgetPage(anna).textContent()).not.toContain(picked)
  await anna.sees('¥200.00')
})
