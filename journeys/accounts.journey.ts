import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair({ isInstalled: true }))
})

/** A button by how its name begins: most tell a value behind it. */
const button = (phone: Phone, name: RegExp) => phone.page.getByRole('button', { name })

async function press(phone: Phone, keys: string): Promise<void> {
  for (const key of keys) await phone.button(key).click()
}

async function addAccount(phone: Phone, kind: string[], name: string, balance: string): Promise<void> {
  await phone.tap('添加账户')
  await button(phone, /^资产账户/).click()
  for (const choice of kind) await phone.answer(choice)
  await phone.page.getByLabel('账户名称').fill(name)
  await phone.field('账户余额').click()
  await press(phone, balance)
  await phone.tap('确认')
  await phone.tap('保存')
  await button(phone, new RegExp(`^${name}`)).waitFor()
}

const back = (phone: Phone) => phone.tap('返回')

/** What lies in an account, as the list of all accounts or a chooser shows it. */
const seesAccount = (phone: Phone, name: string, balance: string) =>
  button(phone, new RegExp(`^${name} ${balance}$`)).waitFor()

/** Of the account that is open. */
const balance = (amount: string) =>
  anna.page.getByLabel('账户余额').and(anna.page.getByText(amount, { exact: true }))

test('a bill moves the account it is booked on, whoever changes it, and the next one is offered the same', async () => {
  await anna.openLocation('/asset')
  await addAccount(anna, ['银行卡', '招商银行'], '工资卡', '1000')
  await back(anna)
  await anna.startBill()
  await button(anna, /^资产账户/).click()
  await button(anna, /^工资卡/).click()
  await anna.tapBeside()
  await button(anna, /^资产账户 工资卡/).waitFor()
  await anna.fillBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await anna.tap('保存')
  await anna.seesHome()

  await anna.openLocation('/asset')
  await seesAccount(anna, '工资卡', '¥987.50')
  await button(anna, /^工资卡/).click()
  await anna.sees('早饭')
  await balance('¥987.50').waitFor()

  await ben.bill('早饭').click()
  await ben.tap('更多操作')
  await ben.answer('编辑')
  await button(ben, /^资产账户 工资卡/).click()
  await ben.sees('还没有资产账户的信息哦~')
  await ben.tapBeside()
  await press(ben, '20')
  await ben.tap('保存')
  await ben.sees('工资卡')
  await balance('¥980.00').waitFor()
  await back(anna)
  await back(anna)
  await anna.startBill()
  await button(anna, /^资产账户 工资卡/).waitFor()
  await back(anna)

  await ben.tap('更多操作')
  await ben.answer('删除')
  await ben.answer('确定完成')
  await anna.openLocation('/asset')
  await seesAccount(anna, '工资卡', '¥1000.00')
})

test('a sum that was left in the keypad is worked out, and the history tells of the new balance', async () => {
  await button(anna, /^工资卡/).click()
  await anna.tap('更多操作')
  await anna.answer('编辑')
  await anna.field('账户余额').click()
  await press(anna, '12-3')
  await anna.tapBeside()
  await button(anna, /^账户余额/)
    .filter({ hasText: '¥9' })
    .waitFor()
  await anna.tap('保存')
  await anna.sees('¥1000 调整至 ¥9')
  await back(anna)
  await seesAccount(anna, '工资卡', '¥9.00')
})

test('an impatient tap on a slow connection transfers nothing twice', async () => {
  await addAccount(anna, ['现金'], '零钱', '0')
  await button(anna, /^工资卡/).click()
  await anna.tap('转账')
  await anna.tap('转入账户')
  await button(anna, /^零钱/).click()
  await anna.field('转账金额').click()
  await press(anna, '100')
  await anna.tap('确认')
  await anna.field('手续费').click()
  await press(anna, '1')
  await anna.tap('确认')
  await world.tapImpatiently(anna, '转账')
  await anna.sees('转账成功')
  await balance('-¥92.00').waitFor()
  for (const entry of [/^资产转账.*¥100\.00$/, /^手续费.*¥1\.00$/]) {
    // Fails too when there are several.
    await button(anna, entry).waitFor()
  }
  await back(anna)
  await button(anna, /^零钱/).click()
  await balance('¥100.00').waitFor()
  await button(anna, /^资产转账/).waitFor()
  await back(anna)
  await back(anna)
})

test('accounts outlive a partnership, and are gone for the next person on the phone, as photos are', async () => {
  await anna.openLocation('/mine/safe')
  await anna.tap('解除匹配')
  await anna.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await anna.tap('确认解除匹配')
  await anna.button('解除匹配').waitFor({ state: 'detached' })
  await back(anna)
  await anna.startBill()
  await button(anna, /^资产账户/).click()
  await seesAccount(anna, '零钱', '¥100.00')
  await anna.tapBeside()
  await back(anna)
  // A page notes only so many.
  await anna.open()
  await anna.upload('a.png', 1000)
  await anna.signOut()
  const loaded = () => performance.getEntriesByType('resource').map(({ name }) => name)
  expect((await anna.page.evaluate(loaded)).filter((address) => address.includes('/files/'))).toEqual([])
  await anna.enterCode(await anna.askForCode('13800000009'))
  await anna.startBook('小新')
  await world.killServer()
  await anna.startBill()
  await button(anna, /^资产账户 未关联/).click()
  await anna.sees('加载失败了')
  expect(await button(anna, /^(工资卡|零钱)/).count()).toBe(0)
})
