import { expect, test } from 'vitest'
import { PermissionStatus } from '../app/host/permissions'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.newPair())
})

const settingsPage = '/mine/notify_set/notifySet'
const toggle = (phone: Phone, name: string) => phone.page.getByRole('switch', { name, exact: true })
const isAt = (phone: Phone, name: string, isOn: boolean) =>
  toggle(phone, name)
    .and(phone.page.locator(`[aria-checked="${isOn}"]`))
    .waitFor()
const forbidNotifications = (phone: Phone) =>
  phone.setHost('permission.notifications', PermissionStatus.permanentlyDenied)

async function allowInPhoneSettings(phone: Phone) {
  await phone.screen('系统设置').getByRole('switch', { name: '通知', exact: true }).check()
  await phone.tap('返回啾朵口袋')
}

/** Opened anew it shows what the server has. */
async function reopenSettings(phone: Phone) {
  await phone.tap('返回')
  await phone.screen('通知设置').waitFor({ state: 'detached' })
  await phone.openLocation(settingsPage)
  await toggle(phone, '对方评论通知').waitFor()
}

test('notifications go on in the settings of the phone, straight from the switch or by way of the guide', async () => {
  await anna.openLocation(settingsPage)
  for (const way of ['switch', 'guide']) {
    await forbidNotifications(anna)
    await reopenSettings(anna)
    for (const name of ['通知权限', '对方每次记账通知我']) await isAt(anna, name, false)
    if (way === 'switch') await toggle(anna, '通知权限').click()
    else {
      await anna.tap('如何开启？')
      await anna.answer('去开启')
    }
    await allowInPhoneSettings(anna)
    await anna.screen('通知权限').waitFor({ state: 'detached' })
    await toggle(anna, '通知权限').waitFor({ state: 'detached' })
    await reopenSettings(anna)
    expect(await toggle(anna, '通知权限').count()).toBe(0)
  }
})

test('switches that are tapped quickly all stay on', async () => {
  const names = [
    '对方每次记账通知我',
    '自动攒计划扣款通知',
    '对方评论通知',
    '对方生日通知',
    '助手目标进度通知',
  ]
  for (const name of names)
    if ((await toggle(anna, name).getAttribute('aria-checked')) === 'false') await toggle(anna, name).click()
  for (const name of names) await isAt(anna, name, true)
  await reopenSettings(anna)
  for (const name of names) await isAt(anna, name, true)
  await anna.tap('返回')
})

test('the reminder outlasts a slow network, a look at another app and a new phone', async () => {
  await ben.openLocation('/mine/notify_set/keep')
  await ben.button('提醒时间 每天 20:00').click()
  const keys = { 时: ['PageUp', 'PageUp', 'ArrowUp', 'ArrowUp', 'ArrowUp'], 分: ['PageDown'] }
  for (const [wheel, presses] of Object.entries(keys))
    for (const key of presses) await ben.page.getByRole('spinbutton', { name: wheel }).press(key)
  await ben.answer('确定')
  await ben.button('提醒时间 每天 07:05').waitFor()
  await ben.button(/^提醒文案/).click()
  await ben.page.getByRole('textbox').fill('今天的账记了吗')
  await ben.page.keyboard.press('Enter')
  await ben.button(/今天的账记了吗/).waitFor()
  await ben.tap('返回')

  const calls = /settings\/notify/
  let answer = () => {}
  const isAnswered = new Promise<void>((done) => {
    answer = done
  })
  await ben.page.route(calls, async (route) => {
    await isAnswered
    await route.fallback()
  })
  const isAsked = ben.page.waitForRequest(calls)
  await ben.openLocation('/mine/notify_set/keep')
  await isAsked
  for (const isAway of [true, false]) await ben.setHost('background', isAway)
  answer()
  await ben.button('提醒时间 每天 07:05').waitFor()
  await ben.tap('返回')

  const newPhone = await world.phone('bens-new')
  await newPhone.agreeToPrivacy()
  await newPhone.enterCode(await newPhone.askForCode('13800000002'))
  await newPhone.seesHome()
  await newPhone.openLocation('/mine/notify_set/keep')
  await newPhone.button('提醒时间 每天 07:05').waitFor()
  await newPhone.button(/今天的账记了吗/).waitFor()
})

const question = (phone: Phone) => phone.page.getByRole('region', { name: '开启消息通知' })

test('a new member is asked for notifications on the third day, and once after a comment', async () => {
  await forbidNotifications(anna)
  // The command registers people at eight in the morning.
  const isEarly = new Date().getHours() < 8
  world.runCommand('sample', 'registered', '13800000001', isEarly ? '3' : '2')
  await anna.open()
  await anna.seesHome()
  const lookedUp = () => anna.page.waitForResponse(/settings\/notify/)
  await anna.startBill()
  await anna.fillBill({ category: '餐饮', amount: '12', remark: '早饭' })
  await anna.tap('保存')
  await question(anna).waitFor()
  await anna.answer('暂不开启')
  await Promise.all([lookedUp(), anna.addBill({ category: '餐饮', amount: '30', remark: '午饭' })])

  await anna.bill('早饭').click()
  const detail = anna.screen('账单详情')
  for (const text of ['真香', '明天再买']) {
    expect(await question(anna).count()).toBe(0)
    await detail.getByRole('button', { name: '写评论' }).click()
    await anna.page.getByRole('textbox', { name: '说点什么吧' }).fill(text)
    await anna.page.keyboard.press('Enter')
    if (text === '真香') await anna.answer('暂不开启')
    await detail.getByText(text).waitFor()
  }
  expect(await question(anna).count()).toBe(0)
})
