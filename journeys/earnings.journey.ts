import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let cleo: Phone

async function signIn(name: string, number: string): Promise<Phone> {
  const phone = await world.phone(name)
  await phone.agreeToPrivacy()
  await phone.enterCode(await phone.askForCode(number))
  await phone.seesHome()
  return phone
}

inOneWorld(async (one) => {
  world = one
  world.runCommand('sample')
  anna = await signIn('anna', '13800000001')
  cleo = await world.phone('cleo')
  await cleo.signUp('13800000003', '小克')
})

const cash = (cents: number) =>
  anna.page.getByRole('button', { name: `我的现金 ¥${(cents / 100).toFixed(2)}`, exact: true })

/** What Anna has, in cents. */
let balance = 0

test('what was earned and spent in 30 days stands in the records; somebody new has none', async () => {
  await anna.openLocation('/welfare_center')
  await anna.tap('提现')
  const figure = anna.page.getByRole('button', { name: /^我的现金 ¥(?!0\.00)/ })
  balance = Math.round(Number((await figure.getAttribute('aria-label'))?.split('¥')[1]) * 100)
  await figure.click()
  for (const change of ['+0.35元', '-5.00元', '+12.05元']) await anna.sees(change)
  expect(await anna.page.getByText('-10.00元').count()).toBe(0)
  await anna.page.getByRole('tab', { name: '金币明细' }).click()
  for (const change of ['+12金币', '-3金币', '+3金币']) await anna.sees(change)
  await anna.tap('说明')
  await anna.sees(/更早的收益仍然算在余额里/)
  await anna.tap('关闭')
  await anna.tap('返回')

  await cleo.openLocation('/welfare_center/my_earning')
  await cleo.page.getByRole('button', { name: '我的现金 ¥0.00' }).click()
  await cleo.sees('最近30天暂无记录')
  await cleo.openLocation('/point_details')
  await cleo.sees('近30天暂无积分明细')
})

/** Several at once, as by an impatient finger; also on what is covered, for which no button is found by its role. */
const tapOften = (name: string) =>
  anna.page.getByText(name, { exact: true }).evaluate((button: HTMLElement) => {
    for (let count = 0; count < 5; count += 1) button.click()
  })

const bind = async (phone: Phone, answer: string) => {
  await phone.answer('去支付宝绑定')
  await phone.tap(answer)
}

test('an account is bound on the way, and quick taps on a slow network withdraw once', async () => {
  await anna.button('5元').click()
  await anna.tap('立即提现')
  await bind(anna, '返回啾朵口袋')
  await anna.sees('授权失败')
  await anna.tap('立即提现')
  await bind(anna, '13800001234')
  await anna.page.getByText('138****1234').nth(1).waitFor()

  const isWithdrawal = ({ pathname }: URL) => pathname === '/api/reward/withdraw'
  await anna.page.route(isWithdrawal, async (route) => {
    await new Promise((later) => setTimeout(later, 1500))
    await route.continue()
  })
  // A sheet takes no touch in its first moment.
  await anna.page.waitForTimeout(350)
  await tapOften('确认提现')
  await tapOften('立即提现')
  await anna.answer('好的')
  balance -= 500
  await cash(balance).click()
  await anna.sees('+12.05元')
  expect(await anna.page.getByText('-5.00元').count()).toBe(2)
  await anna.page.unroute(isWithdrawal)
  await anna.tap('返回')
  await cash(balance).waitFor()
  await anna.tap('返回')
  const welfareCentre = anna.page.getByRole('region', { name: '我的收益' })
  await welfareCentre.getByText(`¥${(balance / 100).toFixed(2)}`).waitFor()
})

test('without the server a withdrawal fails and says so; later it is booked once', async () => {
  await anna.tap('提现')
  await anna.button('5元').click()
  await anna.tap('立即提现')
  await anna.button('确认提现').waitFor()
  await world.killServer()
  await anna.answer('确认提现')
  await anna.sees('请检查网络连接~')
  expect(await anna.page.getByText('提交成功').count()).toBe(0)
  await world.startServer()
  await cash(balance).waitFor()
  // Or it would be taken for the next answer.
  await anna.page.getByText('请检查网络连接~').waitFor({ state: 'detached' })

  const listenAgain = await anna.loseAnswers('/api/reward/withdraw')
  await anna.tap('立即提现')
  await anna.answer('确认提现')
  await anna.sees('请检查网络连接~')
  await listenAgain()
  await anna.tap('立即提现')
  await anna.answer('确认提现')
  await anna.answer('好的')
  await cash(balance - 500).waitFor()
})

test('after everything was withdrawn there is nothing left to ask for', async () => {
  await anna.button('全部提现').click()
  await anna.tap('立即提现')
  await anna.answer('确认提现')
  await anna.answer('好的')
  await cash(0).waitFor()
  await anna.tap('立即提现')
  await anna.sees('可提现余额不足')
})

test('an account is bound twice a month at most', async () => {
  const ben = await signIn('ben', '13800000002')
  await ben.openLocation('/welfare_center/my_earning')
  await ben.button('5元').click()
  for (const account of ['13800001234', '13900005678']) {
    await ben.tap('立即提现')
    await bind(ben, account)
    await ben.answer('关闭')
    await ben.tap('解除')
    await ben.answer('确认解绑')
    await ben.button('解除').waitFor({ state: 'detached' })
  }
  await ben.tap('立即提现')
  await bind(ben, '13800001234')
  await ben.sees('每个账号1个月内仅能绑定两次支付宝账号')
  await ben.sees('授权失败')
  expect(await ben.button('解除').count()).toBe(0)
})
