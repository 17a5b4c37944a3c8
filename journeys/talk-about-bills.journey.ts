import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { copyFirstBill } from './copyBills'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
})

const detail = (phone: Phone) => phone.screen('账单详情')

/** The emoji under a bill, with those who chose it. */
const chip = (place: Locator, name: string) => place.getByRole('button', { name, exact: true })

async function openBill(phone: Phone, text: string) {
  await phone.bill(text).click()
  await detail(phone).getByText('来源').waitFor()
}

async function writeComment(phone: Phone, text: string) {
  await detail(phone).getByRole('button', { name: '写评论' }).click()
  const field = phone.page.getByRole('textbox', { name: '说点什么吧' })
  await field.fill(text)
  // Twice, as an impatient person does. It is sent once.
  await field.press('Enter')
  await phone.page.keyboard.press('Enter')
}

test('a comment shows at once on the other phone, as news until the bill is opened', async () => {
  await anna.addBill({ category: '餐饮', amount: '12.5', remark: '早饭' })
  await openBill(ben, '早饭')
  await writeComment(ben, '油条真香')
  await detail(ben).getByText('（共1条）').waitFor()

  const home = anna.screen('首页')
  await home.getByText('油条真香').waitFor()
  await anna.bill('早饭').getByText('新评论').waitFor()
  await openBill(anna, '早饭')
  await detail(anna).getByText('油条真香').waitFor()
  await writeComment(anna, '明天再买')
  await detail(ben).getByText('明天再买').waitFor()
  await anna.tap('返回')
  await anna.bill('早饭').getByText('新评论').waitFor({ state: 'detached' })
  await ben.tap('返回')
})

test('partners share an emoji; it goes when both have left it', async () => {
  const [annas, bens] = [anna.screen('首页'), ben.screen('首页')]
  await ben.hold(ben.bill('早饭'))
  await ben.tap('笑哭')
  await chip(annas, '😂 小本').click()
  for (const home of [annas, bens]) await chip(home, '😂 小本、安娜').waitFor()
  await chip(bens, '😂 小本、安娜').click()
  await chip(annas, '😂 安娜').click()
  for (const home of [annas, bens]) await chip(home, '添加表情').waitFor({ state: 'detached' })
})

test('the same emoji from both at the same moment stands there once', async () => {
  for (const phone of [anna, ben]) await phone.hold(phone.bill('早饭'))
  await Promise.all([anna, ben].map((phone) => phone.tap('赞')))
  for (const phone of [anna, ben]) {
    const chips = phone.screen('首页').getByRole('button', { name: /^👍/ })
    await chips.and(phone.page.getByRole('button', { name: /安娜、小本|小本、安娜/ })).waitFor()
    expect(await chips.count()).toBe(1)
  }
})

test('an open bill follows an edit, and closes with a word when it was deleted', async () => {
  await openBill(ben, '早饭')
  await openBill(anna, '早饭')
  await anna.tap('更多操作')
  await anna.tap('编辑')
  await anna.button('保存').waitFor()
  await anna.button('清空').click()
  for (const key of '20') await anna.button(key).click()
  await anna.tap('保存')
  for (const phone of [anna, ben]) await detail(phone).getByText('¥20.00').waitFor()

  await anna.tap('更多操作')
  await anna.tap('删除')
  await anna.sees('确定要删除该条流水吗？')
  await anna.page.waitForTimeout(300)
  await anna.tap('确定完成')
  await anna.sees('本月还没有账单哦~')
  await ben.sees('账单不存在!')
  await ben.sees('本月还没有账单哦~')
})

interface Reply {
  code: number
  data: unknown
}

/** The server, asked by somebody who knows how the app talks to it. */
async function ask(method: string, path: string, body?: object, token = ''): Promise<Reply> {
  const reply = await fetch(`http://127.0.0.1:${world.port}${path}`, {
    method,
    headers: { Authorization: `Bearer ${token}` },
    body: body ? JSON.stringify(body) : null,
  })
  return reply.json()
}

test('a stranger changes nothing of what the two keep', async () => {
  await anna.addBill({ category: '餐饮', amount: '5', remark: '晚饭' })
  await openBill(ben, '晚饭')
  await writeComment(ben, '好吃')
  await detail(ben).getByRole('button', { name: '赞' }).click()
  await chip(detail(ben), '👍 小本').waitFor()

  const number = '+8613800000003'
  const { data: code } = await ask('POST', '/sms/login/send', { to: number })
  const { data } = await ask('POST', '/login/phone', { Phone: number, PhoneCode: code })
  const [{ Token }] = data as [{ Token: string }]
  const bill = new URL(ben.page.url()).searchParams.get('id')
  const id = Number(bill)
  const values = { amount: 1, amount_type: '餐饮', flow_type: 'expense', date: '2026-12-05' }
  const calls: [string, string, object?][] = [
    ['GET', `/api/flows/${bill}`],
    ['PUT', `/api/flows/${bill}`, { ...values, flow_time: '2026-12-05 08:00' }],
    ['DELETE', `/api/flows/${bill}`],
    ['DELETE', `/api/plan/record/${bill}`],
    ['POST', '/api/flows/comment', { id, text: '好' }],
    ['DELETE', `/api/flows/comment/${bill}/3`],
    ['POST', '/api/flows/reaction', { id, emoji: '👍' }],
    ['PUT', `/api/flows/reaction/${bill}/3/flow_list`],
  ]
  for (const [method, path, body] of calls) {
    const { code } = await ask(method, path, body, Token)
    expect(code, `${method} ${path}`).toBeGreaterThanOrEqual(400)
  }
  await ben.tap('返回')
  await ben.bill('晚饭').filter({ hasText: '-¥5.00' }).waitFor()
  const home = ben.screen('首页')
  await home.getByText('好吃').waitFor()
  await chip(home, '👍 小本').waitFor()
})

test('who reads further down keeps the place when the partner adds a bill', async () => {
  const names = Array.from({ length: 40 }, (_, index) => `旧账${index}`)
  await copyFirstBill(
    world.folder,
    names.map((remark) => ({ remark })),
  )
  await anna.open()
  await anna.bill('旧账39').waitFor()
  const row = anna.bill('旧账20')
  await anna.scrollTo(row)
  await anna.page.waitForTimeout(500)
  const spent = await anna.figure('支出')
  const place = await row.boundingBox()
  await ben.addBill({ category: '餐饮', amount: '8', remark: '新账' })
  await soon(async () => expect(await anna.figure('支出')).not.toBe(spent))
  await expect.poll(() => row.boundingBox()).toEqual(place)
})

test('a keyboard types a bill, and only what lies on top hears it', async () => {
  await anna.startBill()
  await anna.tap('餐饮')
  const { keyboard } = anna.page
  await keyboard.type('12+3.5')
  await anna.page.getByRole('button', { name: /^\d{4}-\d\d-\d\d/ }).click()
  await anna.page.getByRole('dialog').waitFor()
  await keyboard.type('9')
  await keyboard.press('Escape')
  // Once it has left the date has the focus again, until something is typed.
  await anna.page.locator('[role="dialog"]').waitFor({ state: 'detached' })
  await keyboard.type('+2')
  await keyboard.press('Enter')
  await ben.bill('-¥17.50').waitFor()
})
