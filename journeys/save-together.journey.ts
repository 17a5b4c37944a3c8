import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.samplePair())
})

const byHand = '记录其他账户存入'
const today = formatDate(new Date(), 'yyyy.MM.dd')

async function openPlan(phone: Phone, name: string): Promise<void> {
  await phone.openPlans()
  await phone.plan(name).click()
  await phone.page.getByRole('region', { name: '存钱进度' }).waitFor()
}

/** The present period, which lies far below. */
const present = (phone: Phone, state: string, label = today) =>
  phone.page.getByRole('button', { name: label }).filter({ hasText: state })

const saved = (phone: Phone) => phone.bill('海边旅行攒钱计划').filter({ hasText: '安娜' })

async function goHome(phone: Phone): Promise<void> {
  await phone.tap('返回')
  await phone.tap('首页')
}

/** Signed by both, with the stamp of what is done. */
async function seesDoneBook(phone: Phone, name: string): Promise<void> {
  const book = phone.page.getByRole('region', { name: '计划书' }).filter({ hasText: name })
  await phone.page.getByRole('main', { name: '心愿计划' }).getByAltText('已完成').waitFor()
  await book.getByAltText('已签名').nth(1).waitFor()
}

test('a deposit turns a card on both phones and stands in both homes; taken back there, the period is open', async () => {
  for (const phone of [anna, ben]) {
    await openPlan(phone, '海边旅行')
    await phone.tap('回到本期')
  }
  await present(anna, '待存入').click()
  await anna.tap(byHand)
  for (const phone of [anna, ben]) await present(phone, '已存入').waitFor()
  await present(anna, '已存入').click()
  await anna.tap('取消存入')
  await present(ben, '待Ta存入').waitFor()

  // Ben does it for her, and then undoes it among the month's bills.
  await present(ben, '待Ta存入').click()
  await ben.tap('帮Ta记录')
  await ben.tap(byHand)
  await present(anna, '已存入').waitFor()
  await goHome(ben)
  await ben.showBillsOf('对方')
  await ben.scrollTo(saved(ben))
  await saved(ben).waitFor()
  await ben.swipeToDelete('海边旅行攒钱计划', '取消存入')
  await ben.answer('确定完成')
  await saved(ben).waitFor({ state: 'detached' })
  await present(anna, '待存入').waitFor()
})

test('what both save at the same moment is one deposit', async () => {
  await openPlan(ben, '海边旅行')
  await ben.tap('回到本期')
  await present(anna, '待存入').click()
  await present(ben, '待Ta存入').click()
  await ben.tap('帮Ta记录')
  for (const phone of [anna, ben]) await phone.button(byHand).waitFor()
  await Promise.all([anna.answer(byHand), ben.answer(byHand)])
  for (const phone of [anna, ben]) {
    await present(phone, '¥200.00').filter({ hasText: '已存入' }).waitFor()
    await goHome(phone)
    // Soon after midnight it stands below what the sample has saved today.
    await phone.scrollTo(saved(phone))
    await saved(phone).waitFor()
    expect(await saved(phone).count()).toBe(1)
  }
})

test('the last deposit ends a plan on both phones', async () => {
  for (const phone of [anna, ben]) await openPlan(phone, '宠物基金')
  await anna.tap('回到本期')
  await present(anna, '待存入').click()
  await anna.tap(byHand)
  for (const phone of [anna, ben]) {
    await seesDoneBook(phone, '宠物基金')
    await phone.tap('回到首页')
    await phone.plan('宠物基金').getByAltText('已完成').waitFor()
    await phone.openPond()
    await phone.page.getByRole('tab', { name: '已完成' }).click()
    await phone.wish('宠物基金').waitFor()
    await phone.tap('收起心愿池')
  }
})

test('a free plan at its target goes on until somebody ends it', async () => {
  await openPlan(anna, '应急金')
  await anna.tap('回到本期')
  const save = async (amount: string) => {
    await present(anna, '待存入', '第一百').first().click()
    await anna.answer('金额')
    for (const key of amount) await anna.button(key).click()
    await anna.button('确认').click()
    await anna.tap(byHand)
    await anna.sees('是否继续此存钱计划')
  }
  await save('10')
  await anna.answer('继续')
  await save('0.5')
  await anna.answer('结束')
  await seesDoneBook(anna, '应急金')
  await anna.tap('回到首页')
})

test('the tenth saved period makes a bigger coin, and all coins roll', async () => {
  await openPlan(anna, '新相机')
  const coins = anna.page.getByRole('img', { name: /硬币/ })
  const ownCoins = (text: string) => anna.page.getByRole('img', { name: `我：${text}；` }).waitFor()
  await ownCoins('9枚1期硬币')
  const open = anna.page.getByRole('button', { name: /^\d{4}\./ }).filter({ hasText: '待存入' })
  await anna.scrollTo(open)
  const day = (await open.first().textContent())?.slice(0, 10) ?? ''
  await open.first().click()
  await anna.tap(byHand)
  await ownCoins('1枚10期硬币')
  await present(anna, '待Ta存入', day).click()
  await anna.tap('取消存入')
  await ownCoins('9枚1期硬币')

  const picture = () => coins.evaluate((canvas) => (canvas as HTMLCanvasElement).toDataURL())
  const before = await picture()
  await anna.setHost('playedTilt', '1 0')
  await expect.poll(async () => (await picture()) === before).toBe(false)
  await anna.tap('返回')
})

test('a plan is shared as a poster with both faces', async () => {
  const database = await world.database()
  const faces: string[] = []
  for (const [phone, nickname] of [
    [anna, '安娜'],
    [ben, '小本'],
  ] as const) {
    const avatar = new URL(await phone.upload('face.png', 1000)).pathname
    faces.push(avatar)
    await database.updateTable('user').set({ avatar }).where('nickname', '=', nickname).execute()
  }
  await anna.open()
  await anna.seesHome()
  // Its profile comes a moment later.
  await anna.page.waitForFunction((faces) => {
    const stored = JSON.stringify(localStorage)
    return faces.every((face) => stored.includes(face))
  }, faces)
  await anna.openPlans()
  await anna.plan('宠物基金').click()
  await anna.tap('分享')
  await anna.tap('下载图片')
  const [download] = await Promise.all([anna.page.waitForEvent('download'), anna.answer('下一步')])
  const colors = await anna.page.evaluate(
    async (picture) => {
      const image = new Image()
      image.src = `data:image/png;base64,${picture}`
      await image.decode()
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d')
      context?.drawImage(image, 0, 0)
      return [90, 234].map((x) => [...(context?.getImageData(x, 90, 1, 1).data ?? [])])
    },
    readFileSync(await download.path()).toString('base64'),
  )
  // What was uploaded is red.
  for (const [red = 0, green = 0] of colors) expect(red - green).toBeGreaterThan(90)
})
