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

const egg = ({ page }: Phone) => page.getByRole('main', { name: '小管家破壳' })
const bear = ({ page }: Phone) => page.getByRole('main', { name: '小管家聊天' })
const countsDown = (phone: Phone, hours: RegExp) =>
  egg(phone).getByRole('timer').filter({ hasText: hours }).waitFor()
const task = ({ page }: Phone, title: string) =>
  page.getByRole('region', { name: '加速任务' }).getByRole('listitem').filter({ hasText: title })

const startVideo = () => task(anna, '看一个视频').getByRole('button', { name: '去完成' }).click()

test('one of the two adopts, and both see the same egg', async () => {
  for (const phone of [anna, ben]) await phone.tap('AI记账')
  await ben.button('开启AI小管家').waitFor()
  await anna.answer('开启AI小管家')
  for (const phone of [anna, ben]) await countsDown(phone, /^(2天00|1天23)/)
})

test('a video brings the hatching nearer on both phones, once the server has paid for it', async () => {
  await anna.answer('做任务 快速破壳')
  await anna.page.waitForTimeout(350)
  await anna.closeVideoEarly(startVideo)
  await anna.sees('任务失败')
  await startVideo()
  await anna.screen('激励视频').getByText('已获得奖励').waitFor()
  await anna.tap('关闭广告')
  const reward = task(anna, '看一个视频(1/1)').getByRole('button', { name: '领取奖励' })
  await reward.waitFor()
  await world.killServer()
  await reward.click()
  await anna.sees('请检查网络连接~')
  await world.startServer()
  // A button takes no second tap within half a second.
  await anna.page.waitForTimeout(500)
  await reward.click()
  for (const phone of [anna, ben]) await countsDown(phone, /^1天21/)
})

test("a bill of one moves the other's task on", async () => {
  await anna.answer('做任务 快速破壳')
  await ben.answer('做任务 快速破壳')
  await ben.page.waitForTimeout(350)
  await task(ben, '记3笔账').getByRole('button', { name: '去完成' }).click()
  await ben.button('保存').waitFor()
  await ben.page.waitForTimeout(350)
  await ben.fillBill({ category: '餐饮', amount: '12' })
  await ben.tap('保存')
  await task(anna, '记3笔账(1/3)').waitFor()
  await anna.tap('关闭')
})

test('once the time is over one of them knocks, and the egg cracks on both phones', async () => {
  world.runCommand('sample', 'butler', '13800000001', 'egg', '3')
  for (const phone of [anna, ben]) await phone.sees('快来帮小管家破壳吧')
  await anna.button('小管家的蛋').click({ clickCount: 3 })
  for (const phone of [anna, ben]) await bear(phone).waitFor()
  const hatched = (await world.database()).selectFrom('live_message').select('text')
  const bubbles = (await hatched.execute()).filter(({ text }) => text.includes('"from_break":true'))
  expect(bubbles).toHaveLength(2)
})

test('the bear greets both with what it can do, and each chip does it', async () => {
  const chip = (phone: Phone, name: string) => bear(phone).getByRole('button', { name, exact: true })
  const back = async () => {
    await anna.page.waitForTimeout(350)
    await anna.tellApp({ type: 'systemBack' })
    await bear(anna).waitFor()
    await anna.page.waitForTimeout(350)
  }
  for (const phone of [anna, ben]) await chip(phone, '说一句话记账').waitFor()

  await chip(anna, '上传截图记账').click()
  await anna.button('上传截图').waitFor()
  await back()
  await chip(anna, '给我选个人设').click()
  await anna.page.getByRole('tab').nth(1).click()
  await anna.answer('确认')
  await anna.sees('小管家换好人设啦～')
  await chip(anna, '这个月花了多少？').click()
  for (const phone of [anna, ben]) await bear(phone).getByRole('article', { name: '本月记账小结' }).waitFor()

  // It can be written to once it knows what to call the two.
  await chip(anna, '说一句话记账').click()
  await anna.page.getByLabel('小管家的昵称').waitFor()
  await back()
  await chip(anna, '给彼此起个称呼').click()
  for (const [name, text] of Object.entries({
    小管家的昵称: '团团',
    小管家对我的称呼: '安安',
    小管家对另一半的称呼: '本本',
  }))
    await anna.page.getByLabel(name).fill(text)
  await anna.tap('保存')
  for (const phone of [anna, ben]) await bear(phone).getByLabel('消息').waitFor()
  await chip(anna, '说一句话记账').click()
  const hasFocus = (field: Element) => field === document.activeElement
  await expect.poll(() => bear(anna).getByLabel('消息').evaluate(hasFocus)).toBe(true)
})
