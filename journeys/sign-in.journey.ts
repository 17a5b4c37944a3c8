import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

const [annasNumber, bensNumber, simNumber, dorasNumber] = [
  '13800000011',
  '13800000012',
  '13800000013',
  '13800000014',
]

inOneWorld(async (started) => {
  world = started
  anna = await world.phone('anna')
  ben = await world.phone('ben')
  await anna.agreeToPrivacy()
  await ben.signUp(bensNumber, '小本')
})

const storedToken = (phone: Phone) =>
  phone.page.evaluate(() => localStorage.getItem('mxlogin.store/mxMidLoginToken'))
/** Nothing lies over the page any more, and nobody is signed in. */
async function stayedOut(phone: Phone): Promise<void> {
  await phone.page.getByRole('progressbar').waitFor({ state: 'detached' })
  expect(await storedToken(phone)).toBeNull()
}
test('help is there before any sign-in', async () => {
  await anna.tap('联系客服')
  await anna.button('上传日志').waitFor()
  await anna.tap('返回')
})

test('WeChat signs in when it is there and the person agrees', async () => {
  await anna.setHost('hasWechat', false)
  await anna.tap('微信登录')
  await anna.answer('同意')
  await anna.sees('请先安装微信')
  await anna.setHost('hasWechat', true)
  await anna.tap('微信登录')
  await anna.tap('返回啾朵口袋')
  await anna.sees('已取消登录')
  await stayedOut(anna)
  await anna.tap('微信登录')
  await anna.tap('小葵')
  await anna.startBook()
})

test('the page with every way takes a number, and then another account', async () => {
  const dora = await world.phone('dora')
  await dora.agreeToPrivacy()
  await dora.button('获取验证码').waitFor()
  await dora.openLocation('/mxlogin')
  await dora.tap('手机号登录')
  await dora.answer('同意')
  await dora.page.getByRole('textbox', { name: '手机号' }).fill(dorasNumber)
  await dora.tap('下一步')
  await dora.page.getByRole('textbox', { name: '验证码' }).fill(await codeOf(dora))
  await dora.startBook()

  await dora.openLocation('/mxlogin')
  await dora.tap('QQ登录')
  await dora.answer('同意')
  await dora.tap('阿泽')
  await dora.startBook()
  await dora.tap('我的')
  await dora.sees('阿泽')
})

const phoneRow = () => anna.page.getByRole('button', { name: /^绑定手机号/ })
const typeNumber = async (number: string) => {
  await anna.page.getByRole('textbox', { name: '手机号' }).fill(number)
  await anna.tap('下一步')
}
const codeField = () => anna.page.getByRole('textbox', { name: '验证码' })
/** It stands in the field until another one is typed. */
const codeOf = async ({ page }: Phone) => {
  const field = page.getByRole('textbox', { name: '验证码' }).locator('..')
  return (await field.textContent()) ?? ''
}

test('a number is bound by a code, and no code is claimed that was not sent', async () => {
  await anna.tap('我的')
  await anna.tap('个人信息')
  await phoneRow().click()
  await world.killServer()
  for (let taps = 0; taps < 2; taps += 1) {
    await typeNumber(annasNumber)
    await anna.sees('连接异常')
    // Or it would be taken for the next one.
    await anna.page.getByText('连接异常').waitFor({ state: 'detached' })
  }
  expect(await codeField().count()).toBe(0)
  await world.startServer()

  await typeNumber(annasNumber)
  const code = await codeOf(anna)
  await codeField().fill(code === '000000' ? '111111' : '000000')
  await anna.sees('验证码错误或已过期')
  await expect.poll(() => codeField().inputValue()).toBe('')
  // Ready for another try, with the keyboard still open.
  expect(await codeField().evaluate((field) => field === document.activeElement)).toBe(true)
  await anna.tap('修改手机号')
  await typeNumber(bensNumber)
  await anna.sees(/请\d+秒后重试/)
  expect(await codeField().count()).toBe(0)
  await typeNumber(annasNumber)
  await codeField().fill(code)
  await anna.sees('绑定成功')
  await phoneRow().getByText('138****0011').waitFor()
})

test('of several accounts of a number the chosen one opens', async () => {
  // Instead of the minute until the next code.
  await anna.page.evaluate(() => localStorage.removeItem('mxlogin.store/kPhoneBindKey'))
  await phoneRow().click()
  await anna.answer('确认')
  await typeNumber(bensNumber)
  await codeField().fill(await codeOf(anna))
  await phoneRow().getByText('138****0012').waitFor()

  const other = await world.phone('other')
  await other.agreeToPrivacy()
  await other.enterCode(await other.askForCode(bensNumber))
  await other.page.getByRole('button', { name: /^小葵/ }).waitFor()
  await stayedOut(other)
  await other.page.getByRole('button', { name: /^小本/ }).click()
  await other.seesHome()
  await other.tap('我的')
  await other.sees('小本')
  // Only the older sign-in of this account ends.
  await ben.sees('其他设备登录，请重新登录')
  await anna.tap('返回')
})

test("the phone's own number signs in with one tap", async () => {
  const cleo = await world.phone('cleo')
  await cleo.setHost('simNumber', simNumber)
  await cleo.setHost('carrierFailure', 'java.net.SocketException')
  await cleo.agreeToPrivacy()
  await cleo.tap('手机号一键登录')
  await cleo.answer('同意')
  await cleo.tap('登录')
  await cleo.tap('同意并继续')
  await cleo.sees('系统繁忙，请稍后再试～')
  await stayedOut(cleo)
  await cleo.tap('手机号一键登录')
  await cleo.tap('其他手机号登录')
  await cleo.button('获取验证码').waitFor()
  await stayedOut(cleo)

  await cleo.setHost('carrierFailure', '')
  const signIn = async (phone: Phone) => {
    // The page below the carrier's sheet has such a line too.
    await phone.sees('认证服务由运营商提供')
    await phone.page.getByText('阅读并同意').last().click()
    await phone.tap('登录')
    await phone.sees('登录成功~')
  }
  await cleo.tap('本机手机号一键登录')
  await cleo.tap('手机号一键登录')
  await signIn(cleo)
  await cleo.startBook()

  const newPhone = await world.phone('new')
  await newPhone.setHost('simNumber', simNumber)
  await newPhone.agreeToPrivacy()
  await newPhone.tap('手机号登录')
  await newPhone.answer('同意')
  await signIn(newPhone)
  await newPhone.seesHome()
  await cleo.sees('其他设备登录，请重新登录')
})
