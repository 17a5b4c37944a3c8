import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { countPlanPeriods } from '../shared/planPeriods'
import { SaveType } from '../shared/records/plan'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import { phonePhoto, showsPhoto } from './photo'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (begun) => {
  world = begun
  ;({ anna, ben } = await world.samplePair())
  for (const phone of [anna, ben]) await phone.openPond()
})

const bookOf = ({ page }: Phone) => page.getByRole('region', { name: '计划书' })
const line = ({ page }: Phone, text: string) => page.getByRole('button', { name: text })

async function startPlan(phone: Phone, wish: string): Promise<void> {
  await phone.wish(wish).click()
  await phone.answer('一起存钱实现')
}

test('a wish becomes a plan by four answers, the partner signs it, and both see it begin', async () => {
  await anna.writeWish('去潜水', '280')
  await anna.tap('保存')
  await startPlan(anna, '去潜水')
  await anna.tap('下一步')
  await anna.page.locator('[stroke="#e26955"]').waitFor()
  await line(anna, '什么时候开始存钱计划呢？').click()
  await anna.answer('确定')
  await line(anna, '存到什么时候呢？').click()
  await anna.page.getByRole('spinbutton', { name: '月' }).press('ArrowDown')
  await anna.answer('确定')
  await anna.tap('更换图片')
  await anna.tap('上传图片')
  await anna.button('下一步').last().waitFor()
  await anna.page.waitForTimeout(350)
  await anna.chooseFiles(() => anna.button('下一步').last().click(), await phonePhoto(anna.page))
  await anna.tap('完成')

  await anna.tap('下一步')
  await anna.tap('每周存')
  const things = anna.page.getByRole('region', { name: '存入什么' }).getByRole('button')
  await anna.sees('两人共计存入金额')
  await soon(async () => {
    await things.nth(1).click()
    expect(await things.nth(1).getAttribute('aria-pressed')).toBe('true')
  })
  await anna.tap('下一步')
  await anna.tap('开启计划')
  await anna.sees('等待对方确认')

  await ben.savingsDot.waitFor()
  // A card that opens before this phone knows of the plan closes by itself.
  await soon(async () => {
    if (await ben.wish('去潜水').isVisible()) await ben.wish('去潜水').click()
    await bookOf(ben).waitFor({ timeout: 5000 })
  }, 30_000)
  await expect.poll(() => bookOf(ben).textContent()).toMatch(/发起人安娜.*合伙人小本/)
  await ben.tap('开启计划')
  for (const phone of [anna, ben]) {
    await phone.button('开始存钱').waitFor()
    expect(await bookOf(phone).getByAltText('已签名').count()).toBe(2)
  }

  await ben.tap('分享计划书')
  await ben.tap('下载图片')
  const [poster] = await Promise.all([ben.page.waitForEvent('download'), ben.answer('下一步')])
  expect(await showsPhoto(ben.page, readFileSync(await poster.path()))).toBe(true)
  await ben.tap('取消')

  const days = (await bookOf(anna).textContent())?.match(/\d{4}\.\d\d\.\d\d/g) ?? []
  const [start_time = '', end_time = ''] = days.map((day) => day.replaceAll('.', '-'))
  await anna.tap('开始存钱')
  const periods = anna.page.getByRole('button', { name: /^\d{4}\./ }).filter({ hasText: '待存入' })
  await periods.first().waitFor()
  const count = countPlanPeriods({ method: SaveType.weekly, start_time, end_time })
  await expect.poll(() => periods.count()).toBe(count)
  await anna.tap('返回')
  await ben.tap('回到首页')
})

test('a wish of the app is a plan already, and who taps twice on a slow connection makes one', async () => {
  await startPlan(anna, '一起去看海')
  await anna.sees('心愿已开启，请确认你的存钱计划吧～')
  await anna.button('开启计划').waitFor()
  await world.tapImpatiently(anna, '开启计划')
  await anna.sees('等待对方确认')
  await anna.tap('回到列表')
  await ben.openPlans()
  await ben.plan('一起去看海', '去确认').waitFor()
  expect(await ben.plan('一起去看海').count()).toBe(1)
})

test('of two plans that are made for one wish at the same moment, one is', async () => {
  await anna.openPond()
  for (const phone of [anna, ben]) {
    await startPlan(phone, '周末去露营')
    await phone.button('开启计划').waitFor()
  }
  const oneSees = (text: string) => Promise.any([anna, ben].map((phone) => phone.sees(text)))
  await Promise.all([
    ...[anna, ben].map((phone) => phone.tap('开启计划')),
    oneSees('等待对方确认'),
    oneSees('这个心愿已经有存钱计划啦~'),
  ])
})

test('the mascot agrees to everything: its plan opens at once', async () => {
  const cleo = await world.phone('cleo')
  await cleo.signUp('13800000003', '小克')
  await cleo.openLocation('/home/match_with_tm')
  await cleo.tap('绑定小啾朵')
  await cleo.answer('确认匹配')
  await cleo.seesHome()
  await cleo.openPond()
  await startPlan(cleo, '换台大电视')
  await cleo.tap('开启计划')
  await cleo.page.getByRole('region', { name: '存钱进度' }).waitFor()
})
