import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(
  async (started) => {
    world = started
    ;({ anna, ben } = await world.twoPeople())
  },
  { isForDevelopers: true },
)

const match = (phone: Phone) => phone.page.getByRole('region', { name: '匹配搭子' })

async function matchWith(code: string) {
  await anna.openMatching()
  await anna.typePartnerCode(code)
  await anna.tap('确认匹配')
  await match(anna).waitFor({ state: 'detached' })
  await anna.cardGuide.click()
}

async function part() {
  await anna.tap('我的')
  await anna.tap('账号管理')
  await anna.tap('解除匹配')
  await anna.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await anna.tap('确认解除匹配')
  await anna.button('解除匹配').waitFor({ state: 'detached' })
  await anna.open()
}

test('a match made while the other phone is away plays there once: on return, or at the next start', async () => {
  const code = await ben.openMatching()
  await ben.setHost('background', true)
  await matchWith(code)
  expect(await match(ben).count()).toBe(0)
  // It goes by itself.
  await Promise.all([match(ben).waitFor(), ben.setHost('background', false)])
  await match(ben).waitFor({ state: 'detached' })
  await ben.setHost('background', true)
  await ben.setHost('background', false)
  expect(await match(ben).count()).toBe(0)

  await part()
  // A former partner knows the old one.
  const newCode = await ben.openMatching()
  await ben.page.goto('about:blank')
  await matchWith(newCode)
  await Promise.all([match(ben).waitFor(), ben.open()])
  await match(ben).waitFor({ state: 'detached' })
  await ben.open()
  await ben.seesHome()
  expect(await match(ben).count()).toBe(0)
})

test('each start tells the server that the app is in use, and the second one has the banner of the matching', async () => {
  const file = `${world.folder}/settings.json`
  const settings = JSON.parse(readFileSync(file, 'utf8'))
  const picture = `${anna.address}/icons/gift.svg`
  settings.onlineParameters.match_banner = { match_banner: [picture] }
  writeFileSync(file, JSON.stringify(settings))
  await anna.open()
  await anna.page.waitForFunction(() => localStorage.getItem('app.online.config/match_banner'))
  const asked = ['/icons/gift.svg', '/api/user/online'].map((path) =>
    anna.page.waitForResponse((response) => new URL(response.url()).pathname === path && response.ok()),
  )
  await anna.open()
  await Promise.all(asked)
})

test('many windows of one browser all open, and each follows the book once somebody looks at it', async () => {
  const windows = [ben]
  while (windows.length < 7) {
    const next = new Phone(await ben.page.context().newPage(), ben.address)
    windows.push(next)
    await next.open()
    await next.seesHome()
  }
  await anna.addBill({ category: '餐饮', amount: '23' })
  for (const { page } of windows) {
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await page.getByText('-¥23.00').first().waitFor()
  }
  for (const { page } of windows.slice(1)) await page.close()
})

test('the windows of one phone show one book, and nobody stays signed in in one of them', async () => {
  const second = new Phone(await ben.page.context().newPage(), ben.address)
  await second.open()
  await second.cardGuide.click()
  await second.addBill({ category: '餐饮', amount: '19' })
  await ben.sees('-¥19.00')
  await second.signOut()
  await ben.page.waitForURL(/\/login_page$/)
})

test('the announcement of the vaults leads to them, the praise for keeping the book is closed', async () => {
  await anna.openLocation('/debug')
  await anna.answer('每日记账反馈弹窗')
  await anna.sees('哇！你已经坚持记账')
  await anna.answer('好耶')
  await anna.answer('小金库上新弹窗')
  await anna.answer('去看看')
  await anna.page.waitForURL(/\/vault$/)
  await anna.page.goBack()
  await anna.page.getByRole('main', { name: '攒钱' }).waitFor()
})

test('the back key leaves the app only when it is pressed twice', async () => {
  await anna.open()
  await anna.seesHome()
  await anna.tellApp({ type: 'systemBack' })
  await anna.sees('再按一次退出应用')
  await anna.page.waitForTimeout(900)
  await anna.leaveApp()
  await anna.sees('啾朵口袋已退出')
})
