import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
})

const nameField = () => anna.page.getByLabel('自定义名称')

test('a new category stands in the open editors of both, and its new name on their bills', async () => {
  await ben.startBill()
  await anna.startBill()
  await anna.tap('类目设置')
  await anna.tap('+ 自定义类目')
  await anna.page.getByRole('tab', { name: '居家' }).click()
  await anna.tap('扫帚')
  for (const [name, refusal] of [
    ['  ', '存在内容未填写完成'],
    ['餐饮', '该类目名称已存在'],
  ] as const) {
    await nameField().fill(name)
    await anna.tap('确定')
    await anna.sees(refusal)
  }
  await nameField().clear()
  await nameField().pressSequentially('大扫除日子')
  expect(await nameField().inputValue()).toBe('大扫除日')
  await anna.tap('确定')
  await anna.button('编辑 大扫除日').waitFor()
  await anna.tap('返回')
  await anna.button('大扫除日').waitFor()
  await ben.fillBill({ category: '大扫除日', amount: '12.5' })
  await ben.tap('保存')
  await ben.bill('大扫除日').waitFor()

  await anna.tap('类目设置')
  await anna.tap('编辑 大扫除日')
  await anna.page.getByRole('tab', { name: '居家', selected: true }).waitFor()
  await nameField().fill('打扫')
  await anna.tap('确定')
  await ben.bill('打扫').waitFor()
  for (const _ of ['the settings', 'the editor']) await anna.tap('返回')
  await anna.bill('打扫').waitFor()
})

test('a category is deleted; all its bills but one move to another, and so do its scheduled ones', async () => {
  world.runCommand('sample', 'fill-category', '13800000001', '600')
  await anna.tap('我的')
  await anna.tap('类目管理')
  await anna.tap('停用 旧账一')
  await anna.tap('删除 旧账一')
  await anna.sees('确认删除该类目？')
  await anna.tapBeside()
  await anna.page.getByText('确认删除该类目？').waitFor({ state: 'detached' })
  await anna.tap('删除 旧账一')
  await anna.answer('转移数据')
  await anna.tap('全选')
  await anna.page.getByLabel('选择 第1笔').click()
  await anna.tap('下一步')
  await anna.page.getByRole('main', { name: '选择转入类目' }).getByRole('button', { name: '打扫' }).click()
  await anna.tap('确认转移')
  await anna.button('删除 旧账一').waitFor({ state: 'detached' })

  await anna.tap('停用 打扫')
  await anna.tap('删除 打扫')
  // 599 have come, and one was there.
  await anna.sees(/600条.*2条 定时记账/)
  await ben.bill('第8笔').waitFor()
  const second = ben.bill('第2笔')
  await ben.scrollTo(second)
  await second.evaluate((row) => row.scrollIntoView({ block: 'center' }))
  // Until what is below it would be drawn.
  await ben.page.waitForTimeout(300)
  expect(await ben.bill('第1笔').count()).toBe(0)
})
