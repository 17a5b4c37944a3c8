import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { SentChatMessage } from '../../../shared/records/chat'
import { giveButler } from '../../sampleButler'
import { aBill, nextCommand, type Person, startTestServer, type TestServer } from '../../testing'
import { answerWaiting } from './answers'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/** Two people whose butler has hatched. */
async function aHatchedPair() {
  const pair = await server.aPair()
  const { butler } = server.services.settingsFile.read()
  await server.api.change((change, tell) => giveButler(change, tell, pair.anna.id, 'bear 50 50', butler))
  return pair
}
const write = (person: Person, message: string, headers = {}, place = {}) =>
  person.send('POST', '/api/keeper/chat', { message, ...place }, headers)

async function answer(): Promise<void> {
  const later = Date.now() + 1001
  vi.spyOn(Date, 'now').mockReturnValue(later)
  await answerWaiting(server.api)
  vi.restoreAllMocks()
}

/** How many bills a phone hears of before it hears whether the butler is busy. */
async function untilAiState(lines: Parameters<typeof nextCommand>[0]) {
  for (let bills = 0; ; ) {
    const { type, data } = await nextCommand(lines)
    if (type === 7) return { ...data, bills }
    if (type === 4) bills += 1
  }
}

/** Everything that was written, the oldest first, as a person sees it. */
async function chatOf(person: Person) {
  const { lines, credential } = await person.openChat()
  await lines.return(undefined)
  const { data: profile } = await person.send<{ me: { group_id: string } }>('GET', '/api/user/profile')
  const path = `/im/messages?group=${profile.me.group_id}`
  const { data } = await server.call('GET', path, { token: credential })
  return (data as SentChatMessage[]).reverse().map(({ body, from }) => {
    const who = from.startsWith('keeper') ? '管家' : '人'
    if (body.type === 'text') return `${who}：${body.text}`
    const { msg_type, content = '', data = '{}' } = body.params
    const flows = (JSON.parse(data).flows ?? []) as { remark: string; amount: number }[]
    return [`${who}：[${msg_type}]${content}`, ...flows.map((flow) => `${flow.remark}${flow.amount}`)].join(
      ' ',
    )
  })
}

test('a sentence becomes bills at once, and a card for each in a moment', async () => {
  const { anna, ben } = await aHatchedPair()
  const { lines } = await ben.openChat()
  await write(anna, '午饭25，打车18.5元', {}, { lat: 31.2, lng: 121.5 })
  expect(await untilAiState(lines)).toEqual({ status: 0, bills: 2 })
  const bills = await server.services.db
    .selectFrom('bill')
    .selectAll()
    .where('author_id', '=', anna.id)
    .execute()
  expect(bills).toMatchObject([
    { owner_id: anna.id, amount: 2500, category_name: '餐饮', remark: '午饭', lat: 31.2, lng: 121.5 },
    { owner_id: anna.id, amount: 1850, category_name: '交通', remark: '打车' },
  ])
  await answer()
  await answer()
  expect(await untilAiState(lines)).toEqual({ status: 1, bills: 0 })
  expect(await chatOf(ben)).toEqual([
    '人：午饭25，打车18.5元',
    '管家：记好啦，辛苦啦～',
    '管家：[flow] 午饭2500',
    '管家：[flow] 打车1850',
  ])
  await lines.return(undefined)
})

test('a text whose answer was lost counts once; the butler answers what it was asked, also later', async () => {
  const { anna } = await aHatchedPair()
  const id = { 'X-Request-ID': 'text-1' }
  await write(anna, '买菜 32', id)
  await write(anna, '买菜 32', id)
  await write(anna, '我今年25岁')
  await write(anna, '这个月花了多少？')
  await write(anna, '你今天怎么样？')
  await answer()
  expect(await chatOf(anna)).toEqual([
    ...['人：买菜 32', '人：我今年25岁', '人：这个月花了多少？', '人：你今天怎么样？'],
    ...[
      '管家：记好啦，辛苦啦～',
      '管家：[flow] 买菜3200',
      expect.stringMatching(/^管家：嗯嗯，我在听呢～.+/),
    ],
    ...['管家：[summary]', '管家：[notice]我很好呀，有你们陪着真开心～'],
  ])
})

test('a butler that was told not to answer books, and tells the sender once why it is silent', async () => {
  const { anna, ben } = await aHatchedPair()
  await anna.send('PUT', '/api/keeper', { reply: false })
  await write(anna, '奶茶 12')
  await write(anna, '在吗')
  await answer()
  const silent = ['人：奶茶 12', '人：在吗', '人：[system_link]', '管家：[flow] 奶茶1200']
  expect(await chatOf(anna)).toEqual(silent)
  await anna.send('PUT', '/api/keeper', { reply: true })
  await anna.send('PUT', '/api/keeper', { reply: false })
  await write(anna, '在吗')
  await answer()
  expect((await chatOf(ben)).slice(silent.length)).toEqual(['人：在吗', '人：[system_link]'])
})

test('what can be no message changes nothing', async () => {
  const { anna } = await aHatchedPair()
  const alone = await server.aPerson()
  const refusals = [
    await write(anna, '  '),
    await write(anna, '长'.repeat(1001)),
    await write(alone, '午饭25'),
    await anna.send('PUT', '/api/keeper/character/set/99'),
  ]
  expect(refusals.map(({ code }) => code)).toEqual([400, 400, 400, 400])
  expect(new Set(refusals.map(({ msg }) => msg)).size).toBe(4)
  expect(await chatOf(anna)).toEqual([])
})

test('each question that the app offers has an answer of its own', async () => {
  const { anna } = await aHatchedPair()
  await anna.send('POST', '/api/flows', aBill())
  const { data } = await anna.send<{ list: { chat_text: string }[] }>('GET', '/api/keeper/bubbles')
  for (const { chat_text } of data.list) {
    await write(anna, chat_text)
    await answer()
  }
  const chat = await chatOf(anna)
  expect([chat.length, chat.filter((line) => line.includes('我在听'))]).toEqual([2 * data.list.length, []])
})
