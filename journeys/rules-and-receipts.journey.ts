import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.newPair())
})

/** So many days from now, where the phones are. */
const dayFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleDateString('sv')

/** What the book has spent from today on, newest day first. */
async function expenses(): Promise<number[]> {
  const path = `/api/flows/expense?begin=${dayFromNow(0)}&end=${dayFromNow(9)}`
  const days = await anna.page.evaluate(async (path) => {
    const token = JSON.parse(localStorage.getItem('mxlogin.store/mxMidLoginToken') ?? '')
    const reply = await fetch(path, { headers: { Authorization: `Bearer ${token}` } })
    return (await reply.json()).data.list
  }, path)
  return days.flatMap(({ list }: { list: { amount: number }[] }) => list.map(({ amount }) => amount))
}

async function typeAmount(key: string): Promise<void> {
  await anna.page.getByRole('button', { name: /^金额/ }).click()
  await anna.tap(key)
  await anna.tap('确认')
  await anna.page.getByRole('region', { name: '数字键盘' }).waitFor({ state: 'detached' })
}

const rule = () =>
  anna.page.getByRole('region', { name: '进行中' }).getByRole('button', { name: /支出-餐饮/ })

test('a daily rule books today at once', async () => {
  await anna.openLocation('/timer_bill')
  await anna.tap('创建定时记账')
  await anna.page.getByRole('button', { name: /^类别/ }).click()
  await anna.tap('餐饮')
  await anna.tap('确定')
  await typeAmount('8')
  await anna.tap('保存')
  await rule().getByText('-¥8.00').waitFor()
  await anna.tap('返回')
  await anna.bill('餐饮').click()
  await anna.sees('定时记账')
  await anna.tap('返回')
})

test('a day prints its receipt', async () => {
  await ben.addBill({ category: '水果', amount: '20', owner: '共同' })
  await anna.bill('水果').waitFor()
  const [, month, day] = dayFromNow(0).split('-').map(Number)
  await anna.tap(`${month}月${day}日小票`)
  const receipt = anna.page.getByRole('article', { name: '小票' })
  const side = (name: string) => receipt.getByRole('region', { name }).innerText()
  await anna.button('分享小票').waitFor()
  expect(await side('我们共同的收支')).toMatch(/水果\s+\*1\s+-¥20.00[\s\S]+支出合计：\s+¥20.00/)
  expect(await side('安娜的收支')).toMatch(/餐饮\s+\*1\s+-¥8.00[\s\S]+当日结余：\s+-¥8.00/)
  await expect.poll(() => receipt.innerText()).toMatch(/今日支出：\s+¥28.00[\s\S]+把钱存下来粗去玩~/)
  await anna.tap('返回')
  await receipt.waitFor({ state: 'detached' })
})

test('the receipt is saved as one picture, and shared where there is an app for it', async () => {
  await anna.openLocation('/bill/receipt')
  await anna.sees('我们共同的收支')
  await anna.tap('保存到相册')
  const [download] = await Promise.all([anna.page.waitForEvent('download'), anna.answer('下一步')])
  const picture = readFileSync(await download.path()).toString('base64')
  const size = await anna.page.evaluate(async (picture) => {
    const image = new Image()
    image.src = `data:image/jpeg;base64,${picture}`
    await image.decode()
    const body = document.querySelector('article [aria-hidden] + div')?.getBoundingClientRect()
    return { height: image.height / 3, heading: image.height / 3 - (body?.height ?? 0) }
  }, picture)
  expect(size.height).toBeGreaterThan(400)
  expect(size.heading).toBeCloseTo(80, 0)

  await anna.setHost('hasWechat', false)
  await anna.tap('分享小票')
  await anna.tap('微信')
  await anna.sees('分享失败,没有找到可供微信分享的应用~~')
  await anna.tap('取消')
  await anna.setHost('capture.nothing', true)
  await anna.tap('分享小票')
  await anna.sees('图片生成失败')
  await anna.tap('返回')
})

test('the new amount of a rule counts from tomorrow, once for each day', async () => {
  await anna.openLocation('/timer_bill')
  await rule().click()
  await anna.page.getByRole('main', { name: '编辑定时记账' }).getByText('¥8.00').waitFor()
  await typeAmount('9')
  await anna.tap('保存')
  await anna.answer('确认')
  await rule().getByText('-¥9.00').waitFor()
  await rule().getByText('每天').waitFor()
  for (let time = 0; time < 2; time += 1) {
    world.runCommand('bookRules', dayFromNow(3))
    expect(await expenses()).toEqual([900, 900, 900, 2000, 800])
  }
  await anna.tap('返回')
})

test('after the first week, the next new bill asks once for a rating', async () => {
  const question = (phone: Phone) => phone.page.getByText('给个好评吧')
  world.runCommand('sample', 'registered', '13800000001', '8')
  world.runCommand('sample', 'registered', '13800000002', '3')
  for (const phone of [anna, ben]) {
    const profile = phone.page.waitForResponse(/user\/profile/)
    await phone.open()
    await profile
    await phone.startBill()
    await phone.fillBill({ category: '咖啡', amount: '3' })
    await phone.tap('保存')
  }
  await ben.seesHome()
  await question(anna).waitFor()
  await anna.tap('等下再说')
  await question(anna).waitFor({ state: 'detached' })
  await anna.addBill({ category: '咖啡', amount: '4' })
  await anna.page.waitForTimeout(1300)
  for (const phone of [anna, ben]) expect(await question(phone).count()).toBe(0)
})
