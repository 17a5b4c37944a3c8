import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.samplePair())
  await onBoth(openChat)
  await onBoth((phone) => said(phone, '嗯嗯，我在听呢～').last().waitFor())
})

async function openChat(phone: Phone): Promise<void> {
  await phone.openLocation('/butler/butler_v2')
  await field(phone).waitFor()
}
const chat = ({ page }: Phone) => page.getByRole('log', { name: '聊天记录' })
const field = ({ page }: Phone) => page.getByRole('textbox', { name: '消息' })
const said = (phone: Phone, text: string | RegExp) => chat(phone).getByText(text, { exact: true })
const card = (phone: Phone, text: string) =>
  chat(phone).getByRole('article', { name: '账单卡片' }).filter({ hasText: text })
const entry = ({ page }: Phone) =>
  page.getByRole('navigation', { name: '快捷功能' }).getByRole('button', { name: /^AI记账/ })
const answering = '小管家正在回复'
const busy = ({ page }: Phone) => page.getByRole('status', { name: answering })
const onBoth = (look: (phone: Phone) => Promise<unknown>) => Promise.all([anna, ben].map(look))

async function write(phone: Phone, text: string): Promise<void> {
  await field(phone).fill(text)
  await phone.tap('发送')
}

/** In cents; the sample data has none with these remarks. */
async function billsOf(remark: string): Promise<number[]> {
  const bills = (await world.database()).selectFrom('bill').select('amount').where('remark', '=', remark)
  return (await bills.execute()).map(({ amount }) => amount)
}

test('a sentence becomes bills on both phones, and one without a price none', async () => {
  await write(anna, '盒饭25，缆车18.5元')
  await onBoth(async (phone) => {
    await phone.hears(answering)
    await said(phone, '盒饭25，缆车18.5元').waitFor()
    await card(phone, '盒饭').getByText('-¥25.00').waitFor()
    await card(phone, '缆车').getByText('-¥18.50').waitFor()
    await busy(phone).waitFor({ state: 'detached' })
  })
  await soon(async () => expect(await field(anna).inputValue()).toBe(''))
  await write(anna, '我今年25岁')
  await said(ben, /^嗯嗯，我在听呢～今天/).waitFor()
  await onBoth(async (phone) => {
    await phone.tap('返回')
    await phone.scrollTo(phone.bill('盒饭'))
    await phone.bill('盒饭').getByText('-¥25.00').waitFor()
    await phone.bill('缆车').getByText('-¥18.50').waitFor()
    await openChat(phone)
  })
})

test('what stands in the chat waits in the field no more, though its answer got lost or the server went down', async () => {
  const listenAgain = await anna.loseAnswers('/api/keeper/chat')
  await write(anna, '草莓 32')
  await anna.sees('请检查网络连接~')
  await soon(async () => expect(await field(anna).inputValue()).toBe(''))
  await listenAgain()
  await card(ben, '草莓').waitFor()
  await busy(ben).waitFor({ state: 'detached' })

  await write(ben, '榴莲 88')
  await ben.hears(answering)
  await world.killServer()
  await world.startServer()
  await onBoth(async (phone) => {
    await card(phone, '榴莲').waitFor()
    await busy(phone).waitFor({ state: 'detached' })
  })
  expect([await billsOf('草莓'), await billsOf('榴莲')]).toEqual([[3200], [8800]])
})

test('after a backup was brought back both see what it has, and go on writing', async () => {
  const bringBack = await world.backUp()
  await write(anna, '栗子 5')
  await onBoth((phone) => card(phone, '栗子').waitFor())
  await bringBack()
  await onBoth((phone) => card(phone, '栗子').waitFor({ state: 'detached' }))
  await onBoth((phone) => card(phone, '榴莲').waitFor())
  await write(ben, '面条 9')
  await onBoth((phone) => card(phone, '面条').waitFor())
  expect([await billsOf('栗子'), await billsOf('面条')]).toEqual([[], [900]])
})

test('what waits shows on the home page; once it was seen the author knows, and can still take it back', async () => {
  await ben.tap('返回')
  await write(anna, '在哪儿呢')
  await entry(ben).getByText('2', { exact: true }).waitFor()
  const readByBen = () =>
    anna.page.evaluate(() =>
      Number(localStorage.getItem('host.panel/chat.readState')?.match(/(\d+)\."$/)?.[1]),
    )
  const before = await readByBen()
  await entry(ben).click()
  await said(ben, '在哪儿呢').waitFor()
  await soon(async () => expect(await readByBen()).toBeGreaterThan(before))
  await anna.hold(said(anna, '在哪儿呢'))
  await anna.answer('撤回')
  await onBoth((phone) => said(phone, '在哪儿呢').waitFor({ state: 'detached' }))
  await ben.open()
  await ben.seesHome()
  await openChat(ben)
  await said(ben, /^嗯嗯，我在听呢～今天/)
    .last()
    .waitFor()
  expect(await said(ben, '在哪儿呢').count()).toBe(0)
})

test('a month of messages comes page by page, also after a page that failed', async () => {
  await ben.setHost('chat.nextHistoryFails', true)
  const month = formatDate(new Date(`${addDays(formatDate(new Date()), -30)} 08:01`), 'MM-dd HH:mm')
  await chat(ben).hover()
  await soon(async () => {
    await ben.page.mouse.wheel(0, -6000)
    await said(ben, month).waitFor({ timeout: 500 })
  }, 60_000)
  expect(await ben.page.evaluate(() => localStorage.getItem('host.panel/chat.nextHistoryFails'))).toBe(
    'false',
  )
  await ben.tap('回到最新')
  await soon(async () => expect(await chat(ben).evaluate(({ scrollTop }) => scrollTop)).toBe(0))
})

test('a butler that was told to be silent still books; who clears the chat does so alone', async () => {
  await anna.tap('聊天设置')
  const reply = anna.page.getByRole('switch', { name: 'AI聊天消息回复' })
  await reply.click()
  await anna.page.getByRole('switch', { name: 'AI聊天消息回复', checked: false }).waitFor()
  await anna.tap('返回')
  await write(anna, '椰子水 12')
  await onBoth((phone) => card(phone, '椰子水').waitFor())
  await said(anna, /^小管家现在不会回复消息/).waitFor()
  expect(await said(ben, /^小管家现在不会回复消息/).count()).toBe(0)

  await anna.tap('聊天设置')
  const clear = async () => {
    await anna.tap('清空聊天记录')
    await anna.answer('确认')
  }
  await world.killServer()
  await clear()
  await anna.sees('清除失败，请稍后再试')
  await world.startServer()
  await clear()
  await anna.sees('清除成功')
  await anna.tap('返回')
  await card(anna, '椰子水').waitFor({ state: 'detached' })
  await card(ben, '椰子水').waitFor()
})

test('what nobody has read counts no more when the partnership is over', async () => {
  world.runCommand('sample', 'remove-vaults', '13800000001')
  await ben.tap('返回')
  await write(anna, '梨子 5')
  const count = entry(ben).getByText(/^\d+$/)
  await count.waitFor()
  await anna.openLocation('/mine/safe')
  await anna.tap('解除匹配')
  await anna.page.getByLabel('声明').fill('我已阅读上文并确认解除匹配')
  await anna.tap('确认解除匹配')
  await ben.button('邀请搭子').waitFor()
  await count.waitFor({ state: 'detached' })
  await ben.open()
  await ben.seesHome()
  // The phone has read what it keeps of the chat by then.
  await ben.page.waitForTimeout(2000)
  expect(await count.count()).toBe(0)
})
