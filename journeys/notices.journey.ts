import { expect, test } from 'vitest'
import { PermissionStatus } from '../app/host/permissions'
import { addDays, formatDate } from '../shared/dates'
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

async function closeApp(phone: Phone) {
  await phone.leaveApp()
  await phone.sees('啾朵口袋已退出')
}

/** A push asks at once for an answer to the partner. */
async function seesPushedBill(phone: Phone, amount: string) {
  await phone.page.getByRole('textbox', { name: '说点什么吧' }).waitFor()
  await phone.tapBeside()
  await seesBill(phone, amount)
}

async function seesBill(phone: Phone, amount: string) {
  await phone.screen('账单详情').getByText(amount).waitFor()
  await phone.tap('返回')
  await phone.screen('账单详情').waitFor({ state: 'detached' })
}

test("a partner's bill arrives on a closed phone, and a tap starts the app with it", async () => {
  await ben.chooseNotices({ enable: true, every_time: true, comment: true })
  await closeApp(ben)
  await anna.addBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await ben.banner('早饭').click()
  await seesPushedBill(ben, '¥12.50')

  await ben.setHost('background', true)
  await anna.addBill({ category: '餐饮', amount: '30', remark: '午饭' })
  await ben.banner('午饭').click()
  await seesPushedBill(ben, '¥30.00')
})

test('nothing shows of what is switched off, or without the permission of the phone', async () => {
  await ben.setHost('background', true)
  await ben.chooseNotices({ every_time: false })
  await anna.addBill({ category: '餐饮', amount: '5', remark: '饮料' })
  await ben.setHost('permission.notifications', PermissionStatus.denied)
  await ben.chooseNotices({ every_time: true })
  await anna.addBill({ category: '餐饮', amount: '6', remark: '水果' })
  await ben.screen('首页').getByText('水果').waitFor()
  await ben.setHost('permission.notifications', PermissionStatus.granted)
  await anna.addBill({ category: '餐饮', amount: '7', remark: '晚饭' })
  await ben.banner('晚饭').waitFor()
  expect(await ben.banner(/饮料|水果/).count()).toBe(0)
  await ben.setHost('background', false)
})

test('a reminder comes to both at its time, and once', async () => {
  await anna.chooseNotices({ enable: true, daily: { enable: true } })
  await ben.chooseNotices({ daily: { enable: true, time: '07:05', content: '昨天的账记了吗' } })
  for (const phone of [anna, ben]) await phone.setHost('background', true)
  const tomorrow = addDays(formatDate(new Date()), 1)
  for (const _run of [1, 2]) world.runCommand('bookRules', tomorrow, '07:05')
  for (const phone of [anna, ben]) await phone.banner('昨天的账记了吗').waitFor()
  world.runCommand('bookRules', tomorrow, '20:00')
  for (const phone of [anna, ben]) {
    await phone.banner('今天别忘了记账哦').waitFor()
    expect(await phone.banner('昨天的账记了吗').count()).toBe(1)
    await phone.setHost('background', false)
  }
})

const bell = (phone: Phone) => phone.screen('首页').getByRole('button', { name: /^通知/ })
const centre = (phone: Phone) => phone.screen('通知')
const unread = (phone: Phone, name: string, count: number) =>
  centre(phone)
    .getByRole('tab', { name: count ? `${name} ${count}` : name, exact: true })
    .waitFor()

async function comment(phone: Phone, bill: string, text: string) {
  await phone.scrollTo(phone.bill(bill))
  await phone.bill(bill).click()
  const detail = phone.screen('账单详情')
  await detail.getByRole('button', { name: '写评论' }).click()
  await phone.page.getByRole('textbox', { name: '说点什么吧' }).fill(text)
  await phone.page.keyboard.press('Enter')
  await detail.getByText(text).waitFor()
  await phone.tap('返回')
}

test('the bell opens what the partner has said, and a tap opens its bill', async () => {
  // Somebody new is spared the number until the second start.
  await anna.open()
  await anna.seesHome()
  await comment(ben, '晚饭', '面条真香')
  await comment(ben, '午饭', '吃太多啦')
  await bell(anna).filter({ hasText: '2' }).click()
  await unread(anna, '消息', 2)
  await centre(anna)
    .getByRole('button', { name: /面条真香/ })
    .click()
  await seesBill(anna, '¥7.00')
  await unread(anna, '消息', 1)

  await ben.swipeToDelete('午饭')
  await ben.answer('确定完成')
  await ben.bill('午饭').waitFor({ state: 'detached' })
  const gone = centre(anna).getByRole('button', { name: /吃太多啦/ })
  await gone.click()
  await anna.sees('账单不存在!')
  await gone.waitFor({ state: 'detached' })
  await anna.tap('返回')
  await bell(anna).filter({ hasNotText: /\d/ }).waitFor()
})

test('a new start day leads the partner to the same setting; a notice without a link is only read', async () => {
  await anna.tap('我的')
  await anna.tap('每月起始日')
  const day = anna.page.getByRole('spinbutton')
  await day.press('PageDown')
  const value = await day.getAttribute('aria-valuetext')
  await anna.answer('确定')
  await anna.sees('修改成功')
  const title = ['--title', '快来看看']
  expect(() =>
    world.runCommand('sendNotice', 'system', '13800000002', ...title, '--link', 'javascript:alert(1)'),
  ).toThrow('A link begins with')
  world.runCommand('sendNotice', 'system', '+86 138 0000 0002', ...title)

  await bell(ben).filter({ hasText: '2' }).click()
  await ben.page.getByRole('tab', { name: /^系统/ }).click()
  await unread(ben, '系统', 2)
  await centre(ben)
    .getByRole('button', { name: /快来看看/ })
    .click()
  await unread(ben, '系统', 1)
  await centre(ben)
    .getByRole('button', { name: /每月起始日/ })
    .click()
  await ben.sees('设置每月起始日')
  expect(await ben.page.getByRole('spinbutton').getAttribute('aria-valuetext')).toBe(value)
})
