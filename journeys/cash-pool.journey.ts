import { expect, test } from 'vitest'
import { openDatabase } from '../server/core/database'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

async function signIn(name: string, number: string): Promise<Phone> {
  const phone = await world.phone(name)
  await phone.agreeToPrivacy()
  await phone.enterCode(await phone.askForCode(number))
  await phone.cardGuide.click()
  return phone
}

inOneWorld(async (started) => {
  world = started
  world.runCommand('sample')
  anna = await signIn('anna', '13800000001')
  ben = await signIn('ben', '13800000002')
})

const pool = (phone: Phone) => phone.page.getByRole('region', { name: '当期已累计奖池' })
const poolShows = (phone: Phone, amount: string) => pool(phone).getByText(amount).waitFor()
const tasksDone = (phone: Phone, count: number) => phone.sees(`我的任务完成次数：${count}`)
const video = (phone: Phone) => phone.page.getByRole('main', { name: '激励视频' })

async function openCentre(phone: Phone): Promise<void> {
  await phone.openLocation('/welfare_center')
  await phone.button('看广告 完成任务').waitFor()
}

async function watchVideo(phone: Phone): Promise<void> {
  await phone.tap('看广告 完成任务')
  await video(phone).getByText('已获得奖励').waitFor()
  await phone.tap('关闭广告')
  await phone.sees('任务完成+1')
}

/** "¥12.34" in cents */
const centsOf = (text: string | null) => Number(text?.replace(/\D/g, ''))

test('a video that was watched to the end moves the place, and the pool grows for everybody', async () => {
  await anna.tap('福利中心')
  await poolShows(anna, '¥202.90')
  await tasksDone(anna, 4)
  await anna.sees('No.9')
  await watchVideo(anna)
  await tasksDone(anna, 5)
  await anna.sees('No.6')
  await poolShows(anna, '¥202.95')
  await ben.tap('我的')
  await ben.tap('福利中心')
  await poolShows(ben, '¥202.95')
  await ben.sees('No.——')
})

test('a video that was closed early or never came counts nothing, and the next one plays once', async () => {
  await anna.closeVideoEarly(() => anna.tap('看广告 完成任务'))
  await anna.sees('取消广告观看')
  await anna.setHost('rewardedAdLoadEnd', 'failure')
  await anna.tap('看广告 完成任务')
  await anna.sees('视频获取失败')
  await tasksDone(anna, 5)
  await anna.setHost('rewardedAdLoadEnd', 'ad')
  await watchVideo(anna)
  await tasksDone(anna, 6)

  const db = await openDatabase(world.folder)
  await soon(async () => {
    const reports = await db.selectFrom('phone_report').select('content').execute()
    const told = (action: string) => reports.filter(({ content }) => content.includes(action)).length
    expect(['开始播放广告', '完成播放广告'].map(told)).toEqual([3, 2])
  })
  await db.destroy()
})

test('a period ends before the eyes of who looks, and what it brought is told once', async () => {
  await anna.tap('返回')
  world.runCommand('cashPool', 'end', '20')
  await openCentre(anna)
  await anna.sees(/瓜分倒计时 {2}0天00:00:/)
  const payout = anna.page.getByRole('region', { name: '获得奖励' })
  await payout.getByText('第3期瓜分现金成功！').waitFor({ timeout: 60_000 })
  const share = (await payout.getByText(/¥/).textContent()) ?? ''
  await anna.answer('好的')
  await anna.sees('活动已结束')
  await anna.button(/历史瓜分记录/).click()
  const period = anna.page.getByRole('region', { name: /^第三期/ })
  await period.getByText(share.replace('+', '')).first().waitFor()
  for (const _page of ['history', 'centre']) await anna.tap('返回')

  world.runCommand('cashPool', 'start')
  await openCentre(anna)
  // It counts up once nothing is left to be told.
  await poolShows(anna, '¥200.00')
})

test('what two people alone have earned adds up to the whole pool', async () => {
  await ben.tap('返回')
  await openCentre(ben)
  for (const phone of [anna, ben]) await watchVideo(phone)
  world.runCommand('cashPool', 'end', '0')
  const shares = []
  for (const phone of [anna, ben]) {
    await phone.openLocation('/welfare_center/divided_bonus_history')
    const period = phone.page.getByRole('region', { name: /^第四期/ })
    await period.getByText('最终奖池现金¥200.10').waitFor()
    shares.push(centsOf(await period.getByText(/^我的瓜分/).textContent()))
  }
  expect(shares).toEqual([13_340, 6670])
})
