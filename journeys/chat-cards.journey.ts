import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { mondayOf } from '../shared/periods'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

const rule = { id: 2, words: '微.?信', senderTips: '不要留联系方式哦', receiverTips: '小心陌生人' }

inOneWorld(async (started) => {
  world = started
  world.changeSettings((settings) => {
    Object.assign(settings, { chatRules: { riskContent: [{ id: 1, content: '刷单' }], riskWords: [rule] } })
  })
  ;({ anna, ben } = await world.samplePair())
  for (const phone of [anna, ben]) await openChat(phone)
})

const chat = ({ page }: Phone) => page.getByRole('main', { name: '小管家聊天' })

async function openChat(phone: Phone): Promise<void> {
  await phone.openLocation('/butler/butler_v2')
  await chat(phone).getByLabel('消息').waitFor()
  await phone.page.waitForTimeout(350)
}

async function write(phone: Phone, text: string): Promise<void> {
  await chat(phone).getByLabel('消息').fill(text)
  await phone.tap('发送')
}

/** As the host panel does. */
async function butlerSends(phone: Phone, kind: string): Promise<void> {
  await phone.page.evaluate(async (kind) => {
    const login = JSON.parse(localStorage.getItem('host.chat/login') ?? '""')
    const headers = { Authorization: `Bearer ${login}`, 'Content-Type': 'application/json' }
    await fetch('/im/stand-in', { method: 'POST', headers, body: JSON.stringify({ kind }) })
  }, kind)
}

const cards = (phone: Phone, text: string | RegExp) =>
  chat(phone).getByRole('article').filter({ hasText: text })
/** They stand below their card. */
const action = (card: Locator, name: string) => card.locator('..').getByRole('button', { name, exact: true })

async function cardsShow(...texts: RegExp[]): Promise<void> {
  for (const phone of [anna, ben]) for (const text of texts) await cards(phone, text).waitFor()
}

test('what becomes of a bill shows on its card in both windows, also after a time away', async () => {
  await write(anna, '宵夜25，唢呐18.5元，风筝 32')
  await cardsShow(/宵夜.*25\.00/, /唢呐.*18\.50/, /风筝.*32\.00/)

  await action(cards(anna, '宵夜'), '编辑账单').click()
  await anna.button('保存').waitFor()
  await anna.page.waitForTimeout(350)
  for (const key of ['清空', '4', '1']) await anna.button(key).click()
  await anna.tap('保存')
  await action(cards(anna, '唢呐'), '删除账单').click()
  await anna.answer('确定完成')
  await cardsShow(/宵夜.*41\.00/, /账单信息已删除唢呐/)
  expect(await action(cards(anna, '唢呐'), '编辑账单').count()).toBe(0)
  await anna.tap('返回')
  await anna.scrollTo(anna.bill(/宵夜.*41\.00/))
  await anna.bill('唢呐').waitFor({ state: 'detached' })

  await anna.page.goto('about:blank')
  await ben.tap('返回')
  await ben.swipeToDelete('风筝')
  await ben.answer('确定完成')
  await ben.bill('风筝').waitFor({ state: 'detached' })
  await ben.bill(/宵夜.*41\.00/).waitFor()
  await anna.open()
  await anna.seesHome()
  for (const phone of [anna, ben]) await openChat(phone)
  await cardsShow(/宵夜.*41\.00/, /账单信息已删除唢呐/, /账单信息已删除风筝/)
})

test('each card leads to what it shows', async () => {
  const bill = anna.screen('账单详情')
  const plan = anna.page.getByRole('region', { name: '存钱进度' })
  const newest = (name: RegExp) => chat(anna).getByRole('button', { name }).last()
  const ways: [kind: string, button: (newest: Locator) => Locator, there: Locator][] = [
    ['flow', (card) => card.getByRole('button'), bill],
    ['deposit', (card) => action(card, '查看存钱计划'), plan],
    ['plan', (card) => card.getByRole('button', { name: '查看计划' }), plan],
    ['save', () => newest(/待存|已存/), plan],
    ['system_link', () => newest(/去设置 >/), anna.screen('聊天设置')],
    ['link', () => newest(/去看看 >/), anna.screen('报表')],
  ]
  for (const [kind, button, there] of ways) {
    const rows = chat(anna).getByRole('log').locator('[class*="_message_"]')
    const before = await rows.count()
    await butlerSends(anna, kind)
    // Until it has come, the newest card is another one.
    await rows.nth(before).waitFor()
    await button(chat(anna).getByRole('article').last()).click()
    await there.waitFor()
    if (kind === 'link') continue
    await anna.page.waitForTimeout(350)
    await anna.tellApp({ type: 'systemBack' })
    await chat(anna).waitFor()
    await anna.page.waitForTimeout(350)
  }
  await openChat(anna)
})

test('a card that nobody can read says so, and the chat goes on', async () => {
  await butlerSends(anna, 'unreadable')
  await butlerSends(anna, 'text')
  for (const phone of [anna, ben]) {
    await chat(phone).getByText('今天也要好好记账哦～').last().waitFor()
    await chat(phone).getByText('当前版本暂不支持查看此类消息').last().waitFor()
  }
})

test('on a Monday the chat gets one summary of the week, though both apps are open', async () => {
  const monday = addDays(mondayOf(formatDate(new Date())), 7)
  const summaries = (phone: Phone) => cards(phone, '上周记账小结').count()
  const before = await summaries(anna)
  const seeOneMore = async (count: number) => {
    for (const phone of [anna, ben]) await soon(async () => expect(await summaries(phone)).toBe(count))
    await anna.page.waitForTimeout(1500)
    expect([await summaries(anna), await summaries(ben)]).toEqual([count, count])
  }
  for (const _run of [1, 2]) world.runCommand('bookRules', monday)
  await seeOneMore(before + 1)

  // Whoever has posted it doesn't hear so.
  const ends = await Promise.all([anna, ben].map((phone) => phone.loseAnswers('/im/send')))
  world.runCommand('bookRules', addDays(monday, 7))
  await seeOneMore(before + 2)
  for (const end of ends) await end()

  await cards(anna, '上周记账小结').last().getByRole('button').click()
  const week = [0, 6].map((days) => addDays(monday, days).replaceAll('-', '.')).join('-')
  await anna.screen('报表').getByText(week).first().waitFor()
})

test('a text that a rule forbids stays on the phone, one that a rule marks has its tips in both windows', async () => {
  await openChat(anna)
  const appSends = (text: string) => anna.tellApp({ type: 'chatText', text })
  await appSends('刷单吗')
  await anna.sees('发送失败')
  await appSends('加微 信')
  await chat(anna).getByText('不要留联系方式哦').waitFor()
  await chat(ben).getByText('小心陌生人').waitFor()
  expect(await chat(ben).getByText('刷单吗').count()).toBe(0)
  await ben.tap('立即举报')
  await ben.sees('举报成功')
})

test('a text reaches a phone whose app is in the background or closed, and a tap opens the chat', async () => {
  await ben.chooseNotices({ enable: true })
  await ben.tellApp({ type: 'systemBack' })
  await ben.seesHome()
  await ben.setHost('background', true)
  await write(anna, '下班了吗')
  await ben.banner('下班了吗').click()
  await chat(ben).getByText('下班了吗').waitFor()

  await ben.tap('返回')
  await ben.seesHome()
  await ben.leaveApp()
  await ben.sees('啾朵口袋已退出')
  await write(anna, '我到楼下了')
  await ben.banner('我到楼下了').click()
  await chat(ben).getByText('我到楼下了').waitFor()
})
