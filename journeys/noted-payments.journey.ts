import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'

let anna: Phone
let ben: Phone

inOneWorld(async (world) => {
  ;({ anna, ben } = await world.pair())
})

const guide = '/bill/auto_record_setting'

/** Buys something, and tells whether the phone has noted it. */
async function isPaymentNoted(): Promise<boolean> {
  const panel = await anna.page.context().newPage()
  await panel.goto(`${anna.address}/host.html`)
  await panel.getByText('Automatic bookkeeping', { exact: true }).click()
  await panel.getByRole('button', { name: /^Pay/ }).click()
  const problems = await panel.getByText(/doesn’t note payments/).count()
  await panel.close()
  return problems === 0
}

async function leaveSettings(): Promise<void> {
  await anna.page.getByRole('button', { name: /返回啾朵口袋/ }).click()
}

test('once an Android phone of any maker may look on, a payment opens the filled editor', async () => {
  await anna.openLocation(guide)
  const start = anna.page.getByRole('switch', { name: '开始自动记账' })
  await start.click()
  await anna.sees('请先打开一下无障碍服务～')
  expect(await isPaymentNoted()).toBe(false)

  await anna.tap('去开启')
  await anna.page.getByRole('switch', { name: '啾朵口袋' }).click()
  await leaveSettings()
  await anna.button('已开启').waitFor()
  await start.click()
  expect(await isPaymentNoted()).toBe(true)
  await anna.sees('幸福面馆')
  await anna.answer('保存')
  await anna.button('已开启').waitFor()
  await anna.tellApp({ type: 'systemBack' })
  for (const phone of [anna, ben]) await phone.bill('幸福面馆').getByText('-¥28.50').waitFor()
  await ben.bill('幸福面馆').click()
  await ben.sees(/自动记账/)
})

test('an iPhone needs its shortcut first', async () => {
  await anna.setHost('device.os', 'ios')
  expect(await isPaymentNoted()).toBe(false)
  await anna.openLocation(guide)
  await anna.tap('下一步')
  await anna.sees('请先添加快捷指令')
  await anna.tap('去添加快捷指令')
  await anna.page.getByRole('switch', { name: /自动记账/ }).click()
  await leaveSettings()
  await anna.tap('下一步')
  await anna.tap('完成设置')
  expect(await isPaymentNoted()).toBe(true)
  await anna.sees('幸福面馆')
})
