import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import { phonePhoto } from './photo'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone
inOneWorld(async (started) => {
  world = started
  const pair = await world.pair()
  anna = pair.anna
  ben = pair.ben
  for (const phone of [anna, ben]) await phone.tap('攒钱')
})

/** Another app lies over this one until it is answered. */
async function answerAlipay(phone: Phone, answer: '确认' | '取消' | '返回啾朵口袋') {
  const alipay = phone.screen('支付宝')
  await alipay.getByRole('button', { name: answer }).click()
  await alipay.waitFor({ state: 'detached' })
}

async function askForVault() {
  await anna.tap('立即开启')
  await anna.answer('确认')
}

const vaultIn = (phone: Phone, name: string) => phone.page.getByRole('article').filter({ hasText: name })

/** Types an amount behind one of the two buttons of the vault's page. */
async function moveMoney(way: '手动攒钱' | '手动取钱', amount: string) {
  await anna.tap(way)
  const keypad = anna.page.getByRole('region', { name: /^小金库手动/ })
  for (const key of amount) await keypad.getByRole('button', { name: key, exact: true }).click()
  await keypad.getByRole('button', { name: '确认' }).click()
}

const balance = (phone: Phone, amount: string) =>
  phone.screen('小金库').locator('strong').first().filter({ hasText: amount })

test('a vault opens once Alipay has confirmed it, also late; else the person is told that it did not', async () => {
  await anna.tap('新建小金库')
  await askForVault()
  await answerAlipay(anna, '取消')
  await anna.sees('已在支付宝中取消')

  await anna.setHost('alipayInstalled', false)
  await askForVault()
  await anna.sees('创建失败，请重试')
  await anna.setHost('alipayInstalled', true)

  await anna.field('金库名称').click()
  await anna.page.getByRole('textbox', { name: '请输入' }).fill('迟到金库')
  await anna.tap('确定')
  await askForVault()
  await answerAlipay(anna, '返回啾朵口袋')
  await anna.sees('轮询超时，结束')
  expect(await vaultIn(ben, '金库').count()).toBe(0)
  await anna.tellApp({ type: 'openAlipayAgain' })
  await answerAlipay(anna, '确认')
  await vaultIn(ben, '迟到金库').waitFor()
  await balance(anna, '¥1.00').waitFor()

  await anna.tap('返回')
  await anna.tap('新建小金库')
  await askForVault()
  await answerAlipay(anna, '确认')
  await balance(anna, '¥1.00').waitFor()
})

test('money moves once Alipay has confirmed it, and the partner only looks on', async () => {
  await vaultIn(ben, '啾朵口袋小金库').click()
  await balance(ben, '¥1.00').waitFor()
  await moveMoney('手动攒钱', '20000.01')
  await anna.sees('单日攒入金额最多2万元')
  await moveMoney('手动攒钱', '12.34')
  await answerAlipay(anna, '确认')
  await balance(anna, '¥13.34').waitFor()
  await moveMoney('手动取钱', '13.35')
  await anna.sees('小金库里没有这么多钱哦~')
  await moveMoney('手动取钱', '2.34')
  await answerAlipay(anna, '确认')
  await balance(anna, '¥11.00').waitFor()
  await anna.screen('小金库').getByText('-¥2.34').waitFor()
  await anna.screen('小金库').getByText('全部明细 >').click()
  await anna.screen('支付宝').getByText('手动攒入 +¥12.34').waitFor()
  await anna.screen('支付宝').getByRole('button', { name: '返回啾朵口袋' }).click()

  for (const name of ['手动攒钱', '手动取钱', '更多', '新建攒钱计划'])
    expect(await ben.button(name).count()).toBe(0)

  // The way back stays while the page moves below it.
  await anna.page.setViewportSize({ width: 375, height: 500 })
  await anna.screen('小金库').evaluate((page) => page.scrollTo(0, page.scrollHeight))
  expect((await anna.button('返回').boundingBox())?.y).toBeGreaterThan(0)
  await anna.page.setViewportSize({ width: 375, height: 812 })
})

test('an automatic plan makes its savings once each; when it has ended it can be begun again', async () => {
  await anna.tap('新建攒钱计划')
  await anna.page.getByRole('textbox', { name: '自动攒钱计划名称' }).fill('咖啡钱')
  await anna.field('每次攒入金额').click()
  for (const key of '30000') await anna.button(key).click()
  await anna.sees('单日攒入金额最多2万元')
  for (const _ of '30000') await anna.button('删除').click()
  for (const key of '25') await anna.button(key).click()
  await anna.tap('确认')
  await anna.sees('七次后大约可得')
  await anna.tap('开启自动攒钱计划')
  await answerAlipay(anna, '确认')
  await anna.screen('小金库').getByText('咖啡钱').first().waitFor()

  for (const _ of [1, 2]) world.runCommand('bookRules', addDays(formatDate(new Date()), 10))
  await anna.screen('小金库').getByText('¥175.00').waitFor()
  await anna.screen('小金库').getByText('已结束').waitFor()
  await anna.tap('返回')
  await anna.sees('「咖啡钱」计划已完成')
  await anna.tap('重启计划')
  await anna.sees('每天攒25.00元，一周后大约可得175.00元')
  expect(await anna.page.getByRole('textbox', { name: '自动攒钱计划名称' }).inputValue()).toBe('咖啡钱')
  await anna.tap('返回')
  await balance(anna, '¥196.00').waitFor()
})

test('a vault with a cover of its own gets another name, and is closed for both', async () => {
  await anna.tap('更多')
  await anna.answer('编辑')
  await anna.field('金库封面').click()
  await anna.tap('上传图片')
  await anna.chooseFiles(() => anna.answer('下一步'), await phonePhoto(anna.page))
  await anna.tap('完成')
  await anna.tap('保存')
  await anna.sees('小金库更新成功')

  const cover = () => anna.screen('小金库').locator('img[src*="/files/"]').first().getAttribute('src')
  const uploaded = await cover()
  await anna.tap('更多')
  await anna.answer('编辑')
  await anna.field('金库名称').click()
  await anna.page.getByRole('textbox', { name: '请输入' }).fill('去海边')
  await anna.tap('确定')
  await anna.tap('保存')
  await anna.screen('小金库').getByRole('heading', { name: '去海边' }).waitFor()
  expect(await cover()).toBe(uploaded)
  await ben.screen('小金库').getByRole('heading', { name: '去海边' }).waitFor()

  await anna.tap('更多')
  await anna.answer('注销')
  await anna.answer('确定')
  await answerAlipay(anna, '确认')
  await anna.sees('删除成功')
  await anna.tap('攒钱')
  for (const phone of [anna, ben]) {
    await vaultIn(phone, '迟到金库').waitFor()
    await vaultIn(phone, '去海边').waitFor({ state: 'detached' })
  }
})
