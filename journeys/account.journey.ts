import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { formatDate, monthLabelPattern } from '../shared/dates'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone
let cleo: Phone

const [annasNumber, bensNumber, cleosNumber] = ['13800000001', '13800000002', '13800000003']

inOneWorld(
  async (started) => {
    world = started
    anna = await world.phone('anna')
    ben = await world.phone('ben')
    await anna.signUp(annasNumber, '安娜')
    await ben.signUp(bensNumber, '小本')
    await match(anna, ben)
  },
  { isForDevelopers: true },
)

const tab = (phone: Phone, name: '首页' | '我的') =>
  phone.page.getByRole('navigation').getByRole('button', { name }).click()
const row = (phone: Phone, title: string) => phone.page.getByRole('button', { name: new RegExp(`^${title}`) })

async function match(person: Phone, partner: Phone): Promise<void> {
  const code = await partner.openMatching()
  await person.openMatching()
  await person.typePartnerCode(code)
  await person.tap('确认匹配')
  for (const phone of [person, partner]) await phone.cardGuide.click()
}

/** The sample-data command, on the running server's data. */
const changeData = (...args: string[]) => world.runCommand('sample', ...args)

async function chooseAvatar(phone: Phone): Promise<void> {
  const buffer = await phone.page.screenshot()
  const chooser = phone.page.waitForEvent('filechooser')
  await phone.tap('更换头像')
  const explanation = phone.button('下一步')
  await Promise.race([chooser, explanation.waitFor()])
  if (await explanation.isVisible()) await phone.answer('下一步')
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  await phone.button('完成').waitFor()
}

/** What the host panel answers for the content check. */
const setScore = (phone: Phone, score: string) =>
  phone.page.evaluate((score) => localStorage.setItem('host.panel/contentScore', `"${score}"`), score)

test("a changed profile shows on the partner's phone by itself", async () => {
  await tab(ben, '我的')
  await ben.tap('搭子的信息')
  await tab(anna, '我的')
  await anna.tap('个人信息')
  await anna.page.getByLabel('昵称').fill('一二三四五六七')
  await anna.page.getByLabel('昵称').press('Enter')
  await anna.sees('昵称最多6个字符')
  await row(anna, '性别').click()
  await anna.page.getByRole('spinbutton').press('End')
  await anna.tap('确定')
  for (const text of ['一二三四五六', '女']) await ben.page.getByText(text, { exact: true }).last().waitFor()
})

test('an avatar counts once its content is checked', async () => {
  const avatar = anna.button('更换头像').locator('img[src^=http]')
  await setScore(anna, '91')
  await chooseAvatar(anna)
  await anna.tap('完成')
  await anna.sees('头像审核未通过，请修改后再试～')
  expect(await avatar.count()).toBe(0)
  await setScore(anna, '90')
  await chooseAvatar(anna)
  await anna.tap('取消')
  await chooseAvatar(anna)
  await anna.tap('完成')
  await avatar.waitFor()
  const { pathname } = new URL((await avatar.getAttribute('src')) ?? '')
  const faces = ben.page.locator(`img[src="${ben.address}${pathname}"]`)
  // The home page below has it too.
  await faces.filter({ visible: true }).first().waitFor()
  for (const phone of [anna, ben]) await phone.tap('返回')
})

test('another start day moves a bill into the month before, on both phones', async () => {
  for (const phone of [anna, ben]) await tab(phone, '首页')
  await anna.startBill()
  await anna.fillBill({ category: '餐饮', amount: '12', remark: '早饭' })
  await anna.page.getByRole('button', { name: /今天|^20/ }).click()
  await anna.page.getByRole('spinbutton', { name: '日' }).press('Home')
  await anna.tap('确定')
  await anna.tap('保存')
  await ben.bill('早饭').waitFor()

  await tab(anna, '我的')
  await row(anna, '每月起始日').click()
  await anna.page.getByRole('spinbutton').press('ArrowDown')
  await anna.tap('确定')
  await anna.sees('修改成功')
  await tab(anna, '首页')
  const today = new Date()
  const monthBefore = formatDate(new Date(today.getFullYear(), today.getMonth() - 1), monthLabelPattern)
  // The home page stays with the newest bill.
  for (const phone of [anna, ben]) {
    await phone.button(monthBefore).waitFor()
    await phone.bill('早饭').waitFor()
  }
})

test('another currency changes the symbol of every amount, for the partner after a restart', async () => {
  await tab(anna, '我的')
  await row(anna, '币种设置').click()
  await row(anna, '英镑').click()
  await anna.page.getByText('英镑（GBP）£').nth(1).waitFor()
  await anna.tap('返回')
  await tab(anna, '首页')
  await soon(async () => expect(await anna.figure('支出')).toMatch(/^£/))
  await ben.open()
  await soon(async () => expect(await ben.figure('支出')).toMatch(/^£/))
})

test('a partnership ends by a typed statement, and for both', async () => {
  await tab(anna, '我的')
  await anna.tap('账号管理')
  const confirm = async (statement: string) => {
    await anna.page.getByLabel('声明').fill(statement)
    // The keyboard's done key.
    await anna.page.keyboard.press('Enter')
    await anna.tap('确认解除匹配')
  }
  await anna.tap('解除匹配')
  await confirm('我已阅读上文并确认解除匹配 ')
  await anna.sees('声明输入有误，请重新输入')
  await world.killServer()
  await confirm('我已阅读上文并确认解除匹配')
  await anna.sees('操作失败、请重试')
  await world.startServer()
  await anna.tap('解除匹配')
  await confirm('我已阅读上文并确认解除匹配')
  await anna.sees('解除匹配成功')
  await anna.button('解除匹配').waitFor({ state: 'detached' })
  await anna.tap('返回')
  await tab(anna, '首页')
  for (const phone of [anna, ben]) {
    await phone.button('邀请搭子').waitFor()
    await soon(async () => expect(await phone.figure('支出')).toBe('¥0.00'))
  }
})

async function bindMascot(phone: Phone): Promise<void> {
  await phone.openLocation('/home/match_with_tm')
  await phone.tap('绑定小啾朵')
  await phone.answer('确认匹配')
}

test('the page of the mascot closes once it is bound', async () => {
  cleo = await world.phone('cleo')
  await cleo.signUp(cleosNumber, '小克')
  await bindMascot(cleo)
  await cleo.button('绑定小啾朵').waitFor({ state: 'detached' })
})

test('the mascot keeps company for its term, makes room for a person, and comes back', async () => {
  await anna.tap('邀请搭子')
  await anna.tap('跳过匹配，我想单人使用')
  await anna.sees('绑定小啾朵成功')
  await anna.addBill({ category: '餐饮', amount: '7', remark: '面包' })
  changeData('end-mascot', annasNumber)
  await anna.open()
  await anna.bill('面包').waitFor()
  await tab(anna, '我的')
  await row(anna, '暂时无法').click()
  await row(anna, '暂时无法').waitFor({ state: 'detached' })

  await tab(anna, '首页')
  await match(ben, anna)
  await soon(async () => expect(await anna.figure('支出')).toBe('£0.00'))
  await tab(ben, '我的')
  await ben.tap('账号管理')
  await ben.tap('解除匹配')
  await ben.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await ben.tap('确认解除匹配')
  await anna.bill('面包').waitFor()
})

test('an invite link tells the code, and the older sheet takes it', async () => {
  const settings = `${world.folder}/settings.json`
  const json = JSON.parse(readFileSync(settings, 'utf8'))
  json.onlineParameters.use_new_match_screen = 0
  writeFileSync(settings, JSON.stringify(json))
  await anna.tap('邀请搭子')
  await anna.tap('分享给微信好友')
  const link = await anna.page.getByRole('link', { name: /mxredirect/ }).getAttribute('href')
  const site = await cleo.page.context().newPage()
  await site.goto(link ?? '')
  const code = await site.locator('#code').textContent()
  await site.close()

  await cleo.open()
  await cleo.page.waitForFunction(
    () => localStorage.getItem('app.online.config/use_new_match_screen') === '0',
  )
  await cleo.tap('邀请搭子')
  await cleo.tap('点击输入对方匹配码')
  const field = cleo.page.getByRole('textbox', { name: '输入对方的匹配码' })
  await field.fill('1')
  await cleo.tap('确定')
  await cleo.sees('匹配码不存在，请检查后重试')
  expect(await field.inputValue()).toBe('1')
  await field.fill(`我的匹配码：${code}`)
  await cleo.tap('确定')
  await cleo.tap('确认匹配')
  await cleo.button('邀请搭子').waitFor({ state: 'detached' })
  await bindMascot(cleo)
  await cleo.sees('你已经有搭子啦~')
  await cleo.button('绑定小啾朵').waitFor()
})

test('an account closes once partner and vaults are gone, and its number signs up anew', async () => {
  changeData('add-vault', bensNumber)
  const cancel = async () => {
    await ben.tap('注销账号')
    await ben.page.getByText('我已阅读上文并确认注销账号').click()
    await ben.tap('确认注销账号')
  }
  await cancel()
  await ben.sees('请先注销账号下的所有小金库')
  await ben.tap('返回')
  changeData('remove-vaults', bensNumber)
  await cancel()
  await ben.sees('注销成功')
  await ben.enterCode(await ben.askForCode(bensNumber))
  await ben.button('好的').waitFor()
})
