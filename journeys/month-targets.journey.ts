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
  ;({ anna, ben } = await world.pair())
  await anna.addBill({ category: '餐饮', amount: '30' })
  await copyFirstBill(world.folder, [
    { flow_type: 'income', category_name: '工资', amount: 880_000 },
    { flow_type: 'store', category_name: '攒钱', amount: 6200 },
  ])
})

const overview = () => anna.page.getByRole('main', { name: '月度总览' })
const figure = (label: string) => overview().locator('dl div').filter({ hasText: label }).locator('dd')

test('a month against its targets: what was spent, earned and saved', async () => {
  await ben.openLocation('/bill/target_setting')
  await ben.sees('两人共同支出规划')
  await anna.openLocation('/bill/month_detail')
  const today = await anna.page.evaluate(() => new Date().getDate())
  for (const [kind, yuan] of [
    ['收入', 8800],
    ['攒钱', 62],
    ['支出', 30],
  ] as const) {
    await overview()
      .getByRole('tab', { name: `本月${kind}` })
      .click()
    await figure(`本月${kind}`).getByText(`¥${yuan}.00`).waitFor()
    expect(await figure(`日均${kind}`).textContent()).toBe(`¥${(yuan / today).toFixed(2)}`)
  }

  await overview().getByRole('button', { name: '设置预算' }).click()
  for (const key of '600') await anna.button(key).click()
  await anna.tap('保存')
  await overview().getByText('5.00%').waitFor()
  await ben.sees('¥600.00')

  await overview().getByRole('tab', { name: '本月攒钱' }).click()
  await overview().getByRole('button', { name: '添加计划' }).click()
  await anna.sees('创建我们共同的存钱计划')
  await anna.tap('跳过')
  await anna.tap('返回')
  await anna.sees('我们的月剩余预算')
  await anna.sees('¥570.00')
})
