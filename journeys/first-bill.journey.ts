import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  anna = await world.phone('anna')
  ben = await world.phone('ben')
})

test('consent is asked until it is given, and then no more', async () => {
  await anna.tap('不同意')
  await anna.sees('啾朵口袋已退出')
  await anna.open()
  await anna.agreeToPrivacy()
  await anna.button('获取验证码').waitFor()
  await anna.open()
  await anna.button('获取验证码').waitFor()
})

test('a wrong code is refused and the number stays; the right one signs in and lasts', async () => {
  const code = await anna.askForCode('13800000001')
  await anna.enterCode(code === '000000' ? '111111' : '000000')
  await anna.sees('验证码错误或已过期')
  expect(await anna.page.getByLabel('手机号').inputValue()).toBe('138 0000 0001')
  await anna.enterCode(code)
  await anna.startBook('安娜')
  await anna.open()
  await anna.seesHome()
})

test('two people match by code; the other phone plays the match by itself', async () => {
  await ben.signUp('13800000002', '小本')
  const bensCode = await ben.openMatching()
  const annasCode = await anna.openMatching()
  await anna.typePartnerCode(annasCode)
  await anna.sees('不能和自己匹配哦~')
  await anna.typePartnerCode('1')
  await anna.sees('匹配码不存在，请检查后重试')
  await anna.typePartnerCode(bensCode)
  await anna.tap('确认匹配')
  for (const phone of [anna, ben]) await phone.cardGuide.click()
})

test('each sees the bills of the other appear, under the right owner and in the sums', async () => {
  await anna.addBill({ category: '餐饮', amount: '12.5+3', remark: '早饭' })
  await ben.bill('-¥15.50').waitFor()
  await ben.addBill({ category: '购物', amount: '19.99', owner: '共同', remark: '纸巾' })
  await ben.addBill({ category: '交通', amount: '2', owner: '对方', remark: '地铁' })
  await anna.bill('地铁').waitFor()

  await expect.poll(() => anna.figure('支出')).toBe('¥37.49')
  // The list pulled by the mouse: the bill under it stays closed.
  const row = anna.bill('地铁')
  await row.hover()
  // To point at a row that the tab bar touches, the list has moved; it is pulled at its top.
  await row.evaluate((element) => {
    for (let list = element.parentElement; list; list = list.parentElement) list.scrollTop = 0
  })
  const { x = 0, y = 0 } = (await row.boundingBox()) ?? {}
  const { mouse } = anna.page
  await mouse.move(x + 150, y + 5)
  await mouse.down()
  await mouse.move(x + 150, y + 50, { steps: 3 })
  await mouse.up()
  await anna.showBillsOf('自己')
  await anna.bill('早饭').waitFor()
  await anna.bill('地铁').filter({ hasText: '安娜 支出 (帮)' }).waitFor()
  await anna.bill('纸巾').waitFor({ state: 'detached' })
  await anna.showBillsOf('共同')
  await anna.bill('纸巾').filter({ hasText: '-¥19.99' }).waitFor()
  await anna.showBillsOf('所有')
})

test('whoever corrects a shared bill sees that it is shared', async () => {
  await ben.bill('纸巾').click()
  await ben.tap('更多操作')
  await ben.tap('编辑')
  const places = [ben.button('共同'), ben.button(/^资产账户/)].map((button) => button.boundingBox())
  const [shared, account] = await Promise.all(places)
  expect((shared?.x ?? 0) + (shared?.width ?? 0)).toBeLessThan(account?.x ?? 0)
  await ben.openLocation('/home')
  await ben.seesHome()
})

test('"再记" makes a bill each time, "保存" tapped twice makes one', async () => {
  await anna.startBill()
  await anna.fillBill({ category: '零食', amount: '1' })
  await anna.tap('再记')
  await anna.sees('添加成功')
  await anna.tap('2')
  await anna.tap('再记')
  await soon(async () => expect(await anna.page.getByLabel('金额').textContent()).toBe('¥0.00'))
  await anna.tap('3')
  await anna.button('保存').dblclick()
  await anna.seesHome()
  for (const phone of [anna, ben]) await soon(async () => expect(await phone.figure('支出')).toBe('¥43.49'))
  await expect.poll(() => ben.bill('零食').count()).toBe(3)
})

test('a deletion asks first, and then goes for both', async () => {
  await anna.swipeToDelete('早饭')
  await anna.sees('确定要删除该条流水吗？')
  await anna.page.waitForTimeout(300)
  await anna.tap('取消')
  await anna.bill('早饭').waitFor()
  await anna.swipeToDelete('早饭')
  await anna.page.waitForTimeout(300)
  await anna.tap('确定完成')
  for (const phone of [anna, ben]) await phone.bill('早饭').waitFor({ state: 'detached' })
})

test('a save without the server keeps the editor; after a restart the same tap makes one bill', async () => {
  await anna.startBill()
  await anna.fillBill({ category: '水果', amount: '8', remark: '苹果' })
  await world.killServer()
  await anna.tap('保存')
  await anna.sees('请检查网络连接~')
  expect(await anna.page.getByLabel('金额').textContent()).toBe('¥8')
  await world.startServer()
  await anna.tap('保存')
  await anna.bill('苹果').waitFor()
  await ben.bill('苹果').waitFor()
  expect(await ben.bill('苹果').count()).toBe(1)
  await expect.poll(() => ben.figure('支出')).toBe('¥35.99')
})

test('a sign-in on a third phone signs the first one out without a tap there', async () => {
  const third = await world.phone('third')
  await third.agreeToPrivacy()
  await third.enterCode(await third.askForCode('13800000001'))
  await third.bill('苹果').waitFor()
  await anna.sees('其他设备登录，请重新登录')
  await anna.answer('确认')
  await anna.button('获取验证码').waitFor()
})
