import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
})

const challenge = ({ page }: Phone) => page.getByRole('main', { name: '习惯养成挑战' })
const day = (phone: Phone, number: number, state = '') =>
  challenge(phone).getByLabel(`第${number}天${state}`, { exact: true })
const collected = (phone: Phone, number: number) => day(phone, number, ' 已打卡').waitFor()
const video = ({ page }: Phone) => page.getByRole('main', { name: '激励视频' })

/** The challenge as it is on a day. */
async function openOnDay(number: number): Promise<void> {
  world.runCommand('sample', 'challenge', '13800000001', String(number))
  await anna.openLocation('/home')
  await anna.seesHome()
  await anna.openLocation('/habit_challenge')
  await challenge(anna).getByText('已坚持').waitFor()
}

test('a check-in and a bill make the first day, which collects itself and stays', async () => {
  await anna.tap('习惯养成挑战')
  await anna.sees(/^已坚持0天$/)
  await anna.sees('挑战进度0%')
  await anna.answer('去签到')
  await anna.sees('今日挑战任务 1/2')
  await anna.tap('去记账')
  await anna.button('保存').waitFor()
  await anna.page.waitForTimeout(350)
  await anna.fillBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await anna.tap('保存')
  await anna.sees('签到成功')
  await anna.sees(/^已坚持1天$/)
  await anna.sees('挑战进度1%')
  await collected(anna, 1)

  await anna.tap('返回')
  await anna.swipeToDelete('早饭')
  await anna.answer('确定完成')
  await anna.bill('早饭').waitFor({ state: 'detached' })
  await anna.tap('习惯养成挑战')
  await anna.sees(/^已坚持1天$/)
  await collected(anna, 1)
})

test('finished days are collected on opening, and a missed one is made up by one video', async () => {
  await openOnDay(40)
  await anna.sees('阶段二')
  for (const number of [38, 39]) await collected(anna, number)
  await day(anna, 37, ' 补签').click()
  await anna.sees('（0/1）')
  await anna.closeVideoEarly(() => anna.answer('补签'))
  await anna.sees('取消广告观看')
  await anna.sees('（0/1）')

  await anna.tap('补签')
  await video(anna).getByText('已获得奖励').waitFor()
  await world.killServer()
  await anna.tap('关闭广告')
  await anna.sees('请检查网络连接~')
  expect(await anna.page.getByText('补签成功').count()).toBe(0)
  await world.startServer()
  await anna.tap('补签')
  await anna.sees('补签成功')
  expect(await video(anna).count()).toBe(0)
  await collected(anna, 37)
  await anna.sees('已补签次数：2次')
})

test('the last check-in of the year brings the reward; a year with gaps has failed', async () => {
  await openOnDay(365)
  await anna.answer('去签到')
  await anna.sees('挑战已完成！')
  await anna.tap('联系客服 >')
  await anna.page.frameLocator('iframe[title="网页"]').getByText('写邮件').waitFor()

  await openOnDay(366)
  await anna.sees('很遗憾，打卡挑战失败！')
  await day(anna, 363, ' 补签').click()
  await anna.sees('挑战已结束')
})

test('whoever wants it is reminded of an open day, once', async () => {
  for (const phone of [anna, ben]) await phone.openLocation('/habit_challenge')
  await openOnDay(2)
  await anna.chooseNotices({ enable: true, check_in_challenge: true })
  await ben.chooseNotices({ enable: true })
  for (const phone of [anna, ben]) await phone.setHost('background', true)
  const tomorrow = addDays(formatDate(new Date()), 1)
  for (const time of ['20:00', '20:01']) world.runCommand('bookRules', tomorrow, time)
  await anna.banner('今天的挑战还没有完成').waitFor()
  expect(await anna.banner('今天的挑战还没有完成').count()).toBe(1)
  expect(await ben.banner('今天的挑战还没有完成').count()).toBe(0)
  await anna.banner('今天的挑战还没有完成').click()
  await challenge(anna).waitFor()
})
