import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let cleo: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna } = await world.pair())
  cleo = await world.phone('cleo')
  await cleo.signUp('13800000003', '小克')
})

const matching = '/home/match_with_friend'
const entries = {
  个人信息: '/mine/userinfo',
  搭子的信息: '/mine/friendinfo',
  懒人记账: '/home/multiple',
  自动记账: '/bill/auto_record_setting',
  类目管理: '/bill/bill_category_setting_page',
  预算管理: '/bill/month_budget',
  福利中心: '/welfare_center',
  小组件: '/mine/appwidget/detail',
  定时记账: '/timer_bill',
  资产管理: '/asset',
  币种设置: '/mine/currency',
  年账单: '/bill/annual',
  账单导入: '/import',
  账单导出: '/export',
  账单清除: '/bill/clear',
  历史数据: '/history',
  通知设置: '/mine/notify_set/notifySet',
  账号管理: '/mine/safe',
  关于我们: '/mine/about',
  意见反馈: '/sop_home',
}
const forAll = ['个人信息', '福利中心', '历史数据', '账号管理', '关于我们']

async function expectToOpen(phone: Phone, entry: string, location: string): Promise<void> {
  await phone.tap(entry)
  await phone.page.waitForURL(phone.address + location)
  // The back key does nothing while a cover lies over a page that loads.
  await soon(async () => {
    await phone.tellApp({ type: 'systemBack' })
    await phone.page.waitForURL(`${phone.address}/home`, { timeout: 2000 })
  }, 30_000)
}

test('every entry of the mine tab opens its page', async () => {
  await anna.tap('我的')
  for (const [entry, location] of Object.entries(entries)) await expectToOpen(anna, entry, location)
  await anna.tap('每月起始日')
  await anna.sees('设置每月起始日')
  await anna.page.reload()
})

test('without a partner most of them lead to matching, until the mascot keeps company', async () => {
  await cleo.tap('我的')
  const { 搭子的信息: _, ...others } = entries
  for (const [entry, location] of Object.entries({ ...others, 邀请搭子: matching, 每月起始日: matching }))
    await expectToOpen(cleo, entry, forAll.includes(entry) ? location : matching)
  await cleo.page.getByRole('button', { name: /单人使用/ }).click()
  await cleo.sees(/和 小啾朵 一起记账/)
  await expectToOpen(cleo, '资产管理', '/asset')
})

function offer(version: string, pop_windows = 'optional'): void {
  const file = `${world.folder}/settings.json`
  const upgrade = { version, pop_windows, content: '报表更快了', android_link: 'http://pocket.test/app' }
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), upgrade }))
}

test('a new version is offered once by itself and always on the about page, until it is installed', async () => {
  const prompt = anna.page.getByRole('region', { name: '发现新版本' })
  const start = async () => {
    const answered = anna.page.waitForResponse(/api.strategies/)
    await anna.open()
    await answered
  }
  const restart = async () => {
    await start()
    await anna.seesHome()
  }
  const checkAgain = async () => {
    await anna.tap('我的')
    await anna.tap('关于我们')
    await anna.answer('检查更新')
  }
  offer('9.1')
  await start()
  await anna.answer('以后再说')
  await restart()
  await checkAgain()
  await Promise.all([anna.sees(/下载中 \d+%/), anna.answer('立即更新')])
  await Promise.all([anna.page.waitForEvent('load'), anna.answer('打开新版本')])
  await anna.seesHome()
  await checkAgain()
  await anna.sees('当前已是最新版本')
  await anna.page.getByText('当前已是最新版本').waitFor({ state: 'detached' })
  await world.killServer()
  await anna.answer('检查更新')
  await anna.sees('请检查网络连接~')
  expect(await anna.page.getByText('当前已是最新版本').count()).toBe(0)

  await world.startServer()
  offer('9.2', 'force')
  await start()
  await prompt.waitFor()
  expect(await anna.button('以后再说').count()).toBe(0)
  await anna.tellApp({ type: 'systemBack' })
  expect(await prompt.count()).toBe(1)
})
