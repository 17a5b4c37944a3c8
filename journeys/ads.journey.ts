import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

/** As docs/settings.md tells how to turn the ads on. */
const parameters = {
  ad_splash_config: { newUserAdShowGapSeconds: 86_400, hotLaunchAdShowGapSeconds: 40 },
  ad_interstitial_config: { day_limit_count: 2, between_gap_seconds: 300, register_gap_seconds: 0 },
}

inOneWorld(
  async (started) => {
    world = started
    ;({ anna, ben } = await world.pair())
    const file = `${world.folder}/settings.json`
    const settings = JSON.parse(readFileSync(file, 'utf8'))
    Object.assign(settings.onlineParameters, parameters)
    writeFileSync(file, JSON.stringify(settings))
    world.runCommand('sample', 'registered', '13800000001', '2')
    for (const phone of [anna, ben]) {
      await phone.page.clock.install()
      await phone.open()
      await phone.page.waitForFunction(() => localStorage.getItem('app.online.config/ad_splash_config'))
    }
  },
  { isForDevelopers: true },
)

const ad = ({ page }: Phone, name: string) => page.getByRole('main', { name })
const later = ({ page }: Phone, seconds: number) => page.clock.fastForward(seconds * 1000)

async function closeAd(phone: Phone): Promise<void> {
  await ad(phone, '插屏广告').waitFor()
  await phone.tap('关闭广告')
  await ad(phone, '插屏广告').waitFor({ state: 'detached' })
}

/** It would close by itself after 5 s: the phone's clock stands still meanwhile. */
async function skipSplashAd(phone: Phone): Promise<void> {
  const { clock } = phone.page
  await ad(phone, '开屏广告').waitFor()
  // It never goes back, however long this machine takes to tell it. For the ad only one second passes.
  await clock.pauseAt(await phone.page.evaluate(() => Date.now() + 20_000))
  await phone.tap('跳过')
  await clock.resume()
  await ad(phone, '开屏广告').waitFor({ state: 'detached' })
}

test('an ad lies over the start, and another over the return to the app', async () => {
  await anna.open()
  await ad(anna, '开屏广告').waitFor()
  expect(await anna.button('记一笔').count()).toBe(0)
  await skipSplashAd(anna)
  await anna.seesHome()

  await later(anna, 31)
  await anna.setHost('background', true)
  await later(anna, 41)
  await anna.setHost('background', false)
  await skipSplashAd(anna)
  await anna.seesHome()
})

test('a start goes home at once when the ad fails', async () => {
  await anna.setHost('splashAdLoadEnd', 'failure')
  await anna.open()
  await anna.seesHome()
  expect(await ad(anna, '开屏广告').count()).toBe(0)
})

test('a new user starts without an ad, and sees two a day over the reports', async () => {
  const openReports = async () => {
    await ben.tap('首页')
    await ben.tap('报表')
  }
  const seesNone = async () => {
    await openReports()
    await ben.page.waitForTimeout(1500)
    expect(await ad(ben, '插屏广告').count()).toBe(0)
  }
  await ben.open()
  await ben.seesHome()
  await openReports()
  await closeAd(ben)
  await seesNone()
  await later(ben, 301)
  await openReports()
  await closeAd(ben)
  await later(ben, 301)
  await seesNone()
  await ben.open()
  await ben.seesHome()
  await seesNone()
  await later(ben, 24 * 3600)
  await openReports()
  await closeAd(ben)
})

test('the debug page shows an ad over itself and one among other things, and binds a payment account', async () => {
  await later(ben, 301)
  await ben.openLocation('/debug')
  await ben.answer('插屏AD')
  await closeAd(ben)
  await ben.answer('信息流广告')
  const feed = ben.page.getByRole('dialog').filter({ hasText: '信息流广告' })
  await feed.getByRole('region', { name: '信息流广告' }).waitFor()
  await feed.getByRole('button', { name: '返回' }).click()
  await feed.waitFor({ state: 'detached' })
  await ben.answer('支付宝授权测试')
  await ben.answer('13800001234')
  await ben.sees('授权成功')
})

test('a reward task pays for a video that was watched to the end', async () => {
  await anna.openLocation('/debug/ui?group=rewards')
  const task = anna.page.getByRole('region', { name: 'claimWatchTaskReward' })
  await task.getByRole('button', { name: '打开' }).click()
  await ad(anna, '激励视频').getByText('已获得奖励').waitFor()
  await anna.tap('关闭广告')
  await anna.sees('恭喜获得奖励')
  await anna.answer('好的')
  await task.getByText('"amount":500').waitFor()
})
