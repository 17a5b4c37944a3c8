import { test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'

let anna: Phone
let ben: Phone

inOneWorld(async (world) => {
  ;({ anna, ben } = await world.pair())
})

/** From the month's savings, as long as no plan asks for any. */
async function startPlan(phone: Phone, name: string, way: string): Promise<void> {
  await phone.tap('本月总览')
  await phone.page.getByRole('tab', { name: '本月攒钱' }).click()
  await phone.page.getByRole('button', { name: '添加计划' }).click()
  await phone.answer('去创建')
  await phone.page.getByRole('textbox', { name: '计划名称' }).fill(name)
  await phone.answer('确认')
  await phone.page.getByRole('radio', { name: way }).click()
  await phone.answer('确定')
}

test('two plans are made from the savings of a month, and wait for the partner', async () => {
  await startPlan(anna, '看海', '每天')
  await anna.sees('¥27.40')
  await anna.answer('确认')
  await anna.sees('等待对方确认')
  await anna.tap('返回')

  // One that still waits asks for nothing yet.
  await startPlan(anna, '换新车', '每月')
  await anna.sees('¥833.33')
  await anna.page.getByRole('textbox', { name: '计划名称' }).fill('')
  await anna.answer('确认')
  await anna.sees('好的计划得配上一个好的名称')
  await anna.page.getByRole('textbox', { name: '计划名称' }).fill('新车')
  await anna.tap('确认')
  await anna.sees('等待对方确认')
})

test('a red dot calls the partner, who confirms both, and whoever still waits can begin', async () => {
  await ben.savingsDot.waitFor()
  await ben.openPlans()
  for (const name of ['看海', '新车']) {
    await ben.plan(name, '去确认').click()
    await ben.tap('开启计划')
    await ben.button('开始存钱').waitFor()
    await ben.tap('回到首页')
    await ben.plan(name, '去存钱').waitFor()
  }
  await ben.savingsDot.waitFor({ state: 'detached' })
  await anna.tap('查看详情')
  await anna.page.getByRole('region', { name: '存钱进度' }).waitFor()
  await anna.tap('返回')
  await anna.openPlans()
  for (const name of ['看海', '新车']) await anna.plan(name, '去存钱').waitFor()
})
