import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { SentChatMessage } from '../../../shared/records/chat'
import { giveButler } from '../../samples/sampleButler'
import {
  aBill,
  costOf,
  leastOfEach,
  nextCommand,
  type Person,
  startTestServer,
  type TestServer,
} from '../../testing'
import { answerWaiting } from './answers'
import { tellButlerNews } from './butlerNews'
import * as cards from './cards'
import { pushMessages } from './pushMessages'
import { scheduleMessages } from './scheduled'
import { clearHistory, messagesAfter, messagesBefore, readStateOf, recallMessage } from './store'
import * as telling from './tellButler'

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

async function messagesOf(person: Person) {
  const { credential, close } = await person.openChat()
  close()
  const { data: profile } = await person.send<{ me: { group_id: string } }>('GET', '/api/user/profile')
  const path = `/im/messages?group=${profile.me.group_id}`
  return (await server.call('GET', path, { token: credential })).data as SentChatMessage[]
}

/** Everything that was written, the oldest first, as a person sees it. */
async function chatOf(person: Person) {
  return (await messagesOf(person)).reverse().map(({ body, from }) => {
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
  const { lines, close } = await ben.openChat()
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
  // Others who still wait for their butler keep nobody waiting.
  await write((await aHatchedPair()).anna, '你好')
  await answer()
  await answer()
  expect(await untilAiState(lines)).toEqual({ status: 1, bills: 0 })
  expect(await chatOf(ben)).toEqual([
    '人：午饭25，打车18.5元',
    '管家：记好啦，辛苦啦～',
    '管家：[flow] 午饭2500',
    '管家：[flow] 打车1850',
  ])
  close()
})

test('whoever tells of a bill that has booked itself hears that there are two now', async () => {
  const { anna } = await aHatchedPair()
  await write(anna, '房租2100')
  const ofAnna = server.services.db.updateTable('bill').where('author_id', '=', anna.id)
  await write(anna, '给儿子1000')
  await ofAnna.where('remark', 'like', '%儿子').set({ category_name: '其他' }).execute()
  await ofAnna.set({ regular: 1 }).execute()
  await write(anna, '交了房租2100')
  await write(anna, '水费35')
  await write(anna, '给儿子打了1000')
  await answer()
  const said = (await chatOf(anna)).filter((line) => line.includes('定时记账'))
  expect(said).toEqual([
    expect.stringContaining('定时记账已经记过一笔住房¥2100.00'),
    expect.stringContaining('定时记账已经记过一笔其他¥1000.00'),
  ])
})

test('thousands of bills that have booked themselves keep nobody waiting for an answer', async () => {
  const { anna } = await aHatchedPair()
  const told = Array.from({ length: 20 }, (_, index) => `收到工资${index + 101}元`)
  await write(anna, told.join('，'))
  const { db } = server.services
  const newest = db.selectFrom('bill').selectAll().orderBy('id', 'desc')
  const { id, ...row } = await newest.executeTakeFirstOrThrow()
  const copied = Object.keys(row).filter((column) => !['regular', 'request_id'].includes(column))
  const columns = sql.join(copied.map((column) => sql.ref(column)))
  await sql`insert into bill (regular, request_id, ${columns})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 20000)
    select 1, n, ${columns} from number, bill where id = ${id}`.execute(db)
  const begun = process.cpuUsage()
  await answer()
  // Looking through all of them for each takes seconds.
  expect(process.cpuUsage(begun).user / 1000).toBeLessThan(1000)
})

test('hundreds of categories are looked up once for all bills of a message', async () => {
  const { anna } = await aHatchedPair()
  await sql`insert into category (pair_id, flow_type, name, picture, sort)
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 500)
    select pair_id, 'income', n, '', n from number, pair_member where user_id = ${anna.id}`.execute(
    server.services.db,
  )
  const told = Array.from({ length: 30 }, (_, index) => `午饭${index + 11}元`).join('，')
  const tell = async () => expect((await write(anna, told)).code).toBe(200)
  const looks = (await rowsReadDuring(tell)).filter((rows) => rows > 500)
  expect(looks.length).toBeLessThan(5)
})

test('a category that people have made themselves gets the bills that are called so', async () => {
  const { anna } = await aHatchedPair()
  const own = { name: '奶奶药费', icon: `${server.address}/icons/pizza.svg`, flow_type: 'expense' }
  await anna.send('POST', '/api/config/type', own)
  await write(anna, '奶奶药费56.4，感冒药12')
  const { db } = server.services
  const bills = db.selectFrom('bill').select('category_name').where('author_id', '=', anna.id)
  expect(await bills.orderBy('id').execute()).toEqual([
    { category_name: '奶奶药费' },
    { category_name: '医疗' },
  ])
})

test('what somebody writes belongs to the day that the own phone shows, no further away than a day', async () => {
  const { anna } = await aHatchedPair()
  const today = formatDate(new Date())
  const times = [1, -1, 2].map((days) => `${addDays(today, days)} 01:30`)
  for (const [index, time] of times.entries())
    await write(anna, `夜宵${22 + index}`, { 'X-Phone-Time': time })
  const { db } = server.services
  const bills = await db
    .selectFrom('bill')
    .select('day')
    .where('author_id', '=', anna.id)
    .orderBy('id')
    .execute()
  expect(bills.map(({ day }) => day)).toEqual([addDays(today, 1), addDays(today, -1), today])
  await write(anna, '今天花了多少？', { 'X-Phone-Time': String(times[1]) })
  await answer()
  expect((await chatOf(anna)).at(-1)).toBe('管家：今天一共花了¥23.00')
})

test('a text whose answer was lost counts once; the butler answers what it was asked, also later', async () => {
  const { anna } = await aHatchedPair()
  const id = { 'X-Request-ID': 'text-1' }
  await write(anna, '买菜 32', id)
  await write(anna, '买菜 32', id)
  // The app takes it out of the field by that.
  expect(await messagesOf(anna)).toMatchObject([{ attributes: { local_id: 'text-1' } }])
  await write(anna, '我今年25岁')
  await write(anna, '今天花了多少？')
  await write(anna, '这个月花了多少？')
  await write(anna, '你今天怎么样？')
  await answer()
  await anna.send('POST', '/api/assistant/goal', { goal_type: 'chat' })
  const { data } = await anna.send('GET', '/api/assistant?year=2027&month=1')
  expect(JSON.stringify(data)).toContain('"consecutive_chat_days":1,"total_chat_days":1')
  expect(await chatOf(anna)).toEqual([
    ...['人：买菜 32', '人：我今年25岁', '人：今天花了多少？', '人：这个月花了多少？', '人：你今天怎么样？'],
    ...[
      '管家：记好啦，辛苦啦～',
      '管家：[flow] 买菜3200',
      expect.stringMatching(/^管家：嗯嗯，我在听呢～.+/),
    ],
    ...['管家：今天一共花了¥32.00', '管家：[summary]', '管家：[notice]我很好呀，有你们陪着真开心～'],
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
  const all = [...silent, '人：在吗', '人：[system_link]']
  expect(await chatOf(anna)).toEqual(all)
  expect(await chatOf(ben)).toEqual(all.filter((line) => line !== '人：[system_link]'))
})

async function takeAllBack(person: Person): Promise<void> {
  const { credential, close } = await person.openChat()
  const { db } = server.services
  const written = await db
    .selectFrom('chat_message')
    .select('id')
    .where('sender_id', '=', person.id)
    .execute()
  for (const { id } of written) await server.call('POST', '/im/recall', { token: credential, body: { id } })
  close()
}

test('nothing answers words that were taken back at once, but what they have booked has its card', async () => {
  const { anna, ben } = await aHatchedPair()
  for (const text of ['在吗', '西瓜 9']) await write(anna, text)
  await takeAllBack(anna)
  expect(await readStateOf(server.services.db, ben.id)).toMatchObject({ unread: 0 })
  await answer()
  expect(await chatOf(anna)).toEqual(['人：', '人：', '管家：记好啦，辛苦啦～', '管家：[flow] 西瓜900'])
})

test('a dozen bills, each with its day, fit in one message', async () => {
  const { anna } = await aHatchedPair()
  const lines = Array.from({ length: 12 }, (_, index) => `12月${index + 1}日 午饭 ${20 + index}元`)
  expect((await write(anna, lines.join('\n'))).code).toBe(200)
  const bills = server.services.db
    .selectFrom('bill')
    .select('day')
    .distinct()
    .where('author_id', '=', anna.id)
  expect(await bills.execute()).toHaveLength(12)
})

test('what can be no message changes nothing', async () => {
  const { anna } = await aHatchedPair()
  const alone = await server.aPerson()
  const refusals = [
    await write(anna, '  '),
    await write(anna, '长'.repeat(1001)),
    // All its figures are read together, and its days with each of them.
    await write(anna, '午饭25，'.repeat(41)),
    await write(anna, `午饭25${'元宵'.repeat(61)}`),
    // Each would be a bill on each of 28 days.
    await write(anna, `上上上上周一到上周日${'午饭每天都是12元、晚饭每天都是13元、'.repeat(4)}`),
    await write(alone, '午饭25'),
    await anna.send('PUT', '/api/keeper/character/set/99'),
  ]
  expect(refusals.map(({ code }) => code)).toEqual(Array(7).fill(400))
  expect(new Set(refusals.map(({ msg }) => msg)).size).toBe(5)
  expect(await chatOf(anna)).toEqual([])
})

/** As the app sends a recording. */
async function say(
  person: Person,
  fields: Record<string, string>,
  sound = new File(['sound'], 'tm_1', { type: 'audio/webm;codecs=opus' }),
) {
  const body = new FormData()
  body.set('file', sound)
  for (const [name, value] of Object.entries(fields)) body.set(name, value)
  const headers = { Authorization: `Bearer ${person.token}`, 'X-Request-ID': fields.id ?? '' }
  const response = await fetch(`${server.address}/api/keeper/speech`, { method: 'POST', body, headers })
  return response.json()
}

const recordingsOf = ({ id }: Person) => readdirSync(join(server.services.filesFolder, 'voice', String(id)))

test('both get what somebody says; the butler answers what a developer tells it, or asks for a text', async () => {
  const { anna, ben } = await aHatchedPair()
  const spoken = { id: 'voice-1', duration: '2400', lat: '31.2', lng: '121.5', words: '奶茶 12' }
  for (const _ of ['sent', 'sent again']) expect(await say(anna, spoken)).toMatchObject({ code: 200 })
  await answer()
  await say(ben, { duration: '1001' })
  await answer()
  expect(await chatOf(ben)).toEqual([
    '人：[audio]',
    '管家：记好啦，辛苦啦～',
    '管家：[flow] 奶茶1200',
    '人：[audio]',
    '管家：我还听不懂语音呢，打字告诉我好不好？',
  ])
  const [recording] = (await messagesOf(ben)).flatMap(({ body }) =>
    body.type === 'custom' && body.params.msg_type === 'audio' ? [body.params] : [],
  )
  const { url } = JSON.parse(recording?.data ?? '')
  const played = await fetch(url)
  expect([played.headers.get('Content-Type'), await played.text()]).toEqual(['audio/webm', 'sound'])
  expect(recordingsOf(anna)).toHaveLength(1)
  await takeAllBack(anna)
  expect(recordingsOf(anna)).toEqual([])
})

test('a recording counts as an upload, and one that fails leaves no file', async () => {
  const { anna } = await aHatchedPair()
  const { db } = server.services
  vi.spyOn(telling, 'tellButler').mockRejectedValueOnce(new Error('the disk is full'))
  expect((await say(anna, { duration: '2000' })).code).toBe(500)
  expect(recordingsOf(anna)).toEqual([])
  const much = { kind: 'upload', subject: `phone ${anna.phone}`, at: Date.now(), size: 1024 ** 3 }
  await db.insertInto('attempt').values(much).execute()
  expect((await say(anna, { duration: '2000' })).msg).toContain('明天再来')
})

test.each([
  ['longer than a minute', { duration: '65001' }, undefined, '语音太长了，最多可以说60秒哦~'],
  ['without a length', {}, undefined, '语音无法识别，请重新录制'],
  ['empty', { duration: '2000' }, new File([], 'tm_1', { type: 'audio/mp4' }), '语音无法识别，请重新录制'],
  [
    'no sound',
    { duration: '2000' },
    new File(['<script>'], 'tm_1', { type: 'text/html' }),
    '语音无法识别，请重新录制',
  ],
])('a recording that is %s is refused', async (_name, fields, sound, msg) => {
  const { anna } = await aHatchedPair()
  expect(await say(anna, fields, sound)).toMatchObject({ msg, data: null })
  const noForm = await anna.send('POST', '/api/keeper/speech', { duration: { toString: 1 } })
  expect(noForm.code).toBe(400)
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

test('who wants to change or delete a bill gets its card, and nothing is booked', async () => {
  const { anna, ben } = await aHatchedPair()
  await write(anna, '午饭25，打车18')
  const texts = [
    '不对，打车23',
    '刚才那个打车是23',
    '打车是不是付了',
    '打车是昨天的',
    '打车不去了，退了',
    '我们是昨天到的',
    '把打车改成20',
    '删除午饭25',
    '取消加油260',
  ]
  for (const text of texts) await write(anna, text)
  await answer()
  expect((await chatOf(anna)).slice(-16)).toEqual([
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringContaining('我在听'),
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 打车1800',
    expect.stringMatching(/^管家：是这一笔吗/),
    '管家：[flow] 午饭2500',
    expect.stringMatching(/^管家：我没找到/),
  ])
  await write(anna, '午饭31，其实花了28')
  await answer()
  expect((await chatOf(anna)).at(-1)).toBe('管家：[flow] 午饭2800')
  await anna.send('PUT', '/api/keeper', { reply: false })
  const unread = async () => Number((await readStateOf(server.services.db, ben.id))?.unread)
  const before = await unread()
  await write(anna, '把午饭改成30')
  await answer()
  expect((await chatOf(anna)).at(-1)).toBe('管家：[flow] 午饭2800')
  // Without a word it would look like one more bill.
  expect((await chatOf(ben)).at(-1)).toBe('人：把午饭改成30')
  expect(await unread()).toBe(before + 1)
})

test('what one of the two gives the other is no bill, and the butler says so', async () => {
  const { anna } = await aHatchedPair()
  await write(anna, '老公给我转了200')
  await answer()
  expect(await chatOf(anna)).toEqual([
    '人：老公给我转了200',
    expect.stringMatching(/^管家：这里的¥200.00我没有记账/),
  ])
})

test('an amount of which no bill came is told, also by a butler that was told not to answer', async () => {
  const { anna, ben } = await aHatchedPair()
  await write(anna, '好想买3000块的包')
  await answer()
  expect((await chatOf(ben)).at(-1)).toMatch(/^管家：这里的¥3000.00我没有记账/)
  await write(anna, '打车20，晚饭28.888')
  await answer()
  expect((await chatOf(ben)).at(-1)).toMatch(/^管家：这里的¥28.89我没敢记/)
  await anna.send('PUT', '/api/keeper', { reply: false })
  await write(anna, '晚饭28.888')
  await answer()
  expect([(await chatOf(anna)).length, (await chatOf(ben)).length]).toEqual([9, 7])
  const { data } = await anna.send<{ list: { content: string }[] }>('GET', '/api/keeper/bubbles')
  expect(data.list.map(({ content }) => content)).toEqual([
    ...['本月花费', '本周花费', '预算还剩', '存钱进度', '你还好吗'],
  ])
})

test('a bill belongs to whoever has paid; beside the mascot 老公 is nobody', async () => {
  const { anna, ben } = await aHatchedPair()
  await write(anna, '老公打车30，我们吃火锅200，给老公买花99')
  const { db } = server.services
  const bills = db.selectFrom('bill').select(['owner_id', 'remark']).where('author_id', '=', anna.id)
  expect(await bills.orderBy('id').execute()).toEqual([
    { owner_id: ben.id, remark: '打车' },
    { owner_id: null, remark: '火锅' },
    { owner_id: anna.id, remark: '花' },
  ])
})

test('the next bill is booked on the account of the last entered one, also after the butler has booked', async () => {
  const { anna } = await aHatchedPair()
  const icon = `${server.address}/icons/asset/bank-card.svg`
  await anna.send('POST', '/api/asset', { id: null, icon, name: '工资卡', balance: 0, type_name: '工商银行' })
  const { data } = await anna.send<{ list: { id: number }[] }>('GET', '/api/assets')
  const asset_id = data.list[0]?.id
  await anna.send('POST', '/api/flows', aBill({ asset_id }))
  await write(anna, '午饭25')
  expect((await anna.send('GET', '/api/asset/latest')).data).toMatchObject({ asset: { id: asset_id } })
})

test('whatever somebody calls themselves, the partner still books on the own side and day', async () => {
  const { anna, ben } = await aHatchedPair()
  for (const nickname of ['昨天', '打车1', '我花了', '花了', '三百']) {
    expect((await ben.send('PATCH', '/api/user/profile', { nickname })).code).toBe(200)
    await write(anna, '昨天我花了三百五打车')
  }
  const bills = server.services.db.selectFrom('bill').select(['amount', 'day']).distinct()
  const day = addDays(formatDate(new Date()), -1)
  expect(await bills.where('owner_id', '=', anna.id).execute()).toEqual([{ amount: 35_000, day }])
  expect(await bills.where('owner_id', '=', ben.id).execute()).toEqual([])
})

test('sums of a category, a person and a day are told in words', async () => {
  const { anna, ben } = await aHatchedPair()
  await anna.send('PUT', '/api/keeper', { nicknames: [{ nickname: '老周', user_id: ben.id }] })
  await write(anna, '午饭25，打车18，老公晚饭40，昨天早饭8')
  const questions = [
    '这个月餐饮花了多少',
    '今天花了多少',
    '老公今天花了多少',
    '前天打车花了多少',
    '晚上打车花了多少',
    '老周打车花了多少',
  ]
  for (const question of questions) await write(anna, question)
  await answer()
  expect((await chatOf(anna)).slice(-6)).toEqual([
    expect.stringMatching(/^管家：这个月餐饮一共花了¥\d\d.00$/),
    '管家：今天一共花了¥83.00',
    expect.stringMatching(/^管家：.+今天一共花了¥40.00$/),
    '管家：前天没有交通支出',
    '管家：这个月交通一共花了¥18.00',
    expect.stringMatching(/^管家：.*这个月没有交通支出$/),
  ])
  const [year = 0, month = 1] = formatDate(new Date()).split('-').map(Number)
  const earlier = `${((month + 8) % 12) + 1}月`
  await write(anna, `${earlier}加油一共多少`)
  await answer()
  expect((await chatOf(anna)).at(-1)).toBe(`管家：${earlier}没有汽车支出`)
  await anna.send('PATCH', '/api/targets/v2', { year, month, total_target: 100_000, user_id: anna.id })
  const shared = { year, month, use_prev: false, total_target: 50_000, user_id: -1 }
  await anna.send('PATCH', '/api/targets/v2', shared)
  await write(anna, '我们一起买菜20')
  for (const [asked, told] of [
    ['预算还剩多少', '本月预算还剩¥'],
    ['我的预算还剩多少', '你的本月预算还剩¥9'],
    ['我们共同的预算还剩多少', '你们共同的本月预算还剩¥480.00'],
    ['老公的预算还剩多少', '还没有设置本月预算'],
  ] as const) {
    await write(anna, asked)
    await answer()
    const [newest] = await messagesOf(anna)
    expect(newest?.body).toMatchObject({ params: { data: expect.stringContaining(told) } })
  }
})

test('of a holiday all days off are told', async () => {
  const { anna } = await aHatchedPair()
  const [year, month] = formatDate(new Date()).split('-').map(Number)
  const latest = (month ?? 0) < 10 ? (year ?? 0) - 1 : year
  for (const date of ['09-30', '10-01', '10-07', '10-08'].map((day) => `${latest}-${day}`))
    await anna.send('POST', '/api/flows', aBill({ date, flow_time: `${date} 09:00`, amount: 10_00 }))
  await write(anna, '国庆总共花了多少')
  await answer()
  expect((await chatOf(anna)).at(-1)).toBe('管家：国庆一共花了¥20.00')
})

test('small talk has several answers, with the names that the two have given', async () => {
  const { anna } = await aHatchedPair()
  await anna.send('PUT', '/api/keeper', { nicknames: [{ nickname: '安安', user_id: anna.id }] })
  for (const text of ['我今天心情不好', '好难过', '谢谢你', '谢谢']) await write(anna, text)
  await answer()
  const answers = (await chatOf(anna)).slice(-4)
  expect(new Set(answers).size).toBe(4)
  expect(answers[0]).toContain('安安')
})

/** How many rows each query has read. */
async function rowsReadDuring(work: () => Promise<unknown>): Promise<number[]> {
  const read = vi.spyOn(Object.getPrototypeOf(new Sqlite(':memory:').prepare('select 1')), 'all')
  await work()
  const rows = read.mock.results.map(({ value }) => value.length)
  read.mockRestore()
  return rows
}

/** By one query: for so long everybody waits. */
const mostRowsDuring = async (work: () => Promise<unknown>) => Math.max(...(await rowsReadDuring(work)))

test('an answer takes no longer after hundreds of thousands of messages', async () => {
  const { anna } = await aHatchedPair()
  await write(anna, '你好呀')
  await answer()
  await sql`insert into chat_message (id, number, pair_id, body, attributes, at)
    with recursive numbers (id) as (select 1 union all select id + 1 from numbers where id < 5000)
    select numbers.id, numbers.id, pair_id, body, attributes, at from numbers
      join (select * from chat_message where sender_id is null order by id desc limit 1)`.execute(
    server.services.db,
  )
  const ask = async () => {
    await write(anna, '你好呀')
    vi.setSystemTime(Date.now() + 1001)
    await answerWaiting(server.api)
    vi.useRealTimers()
  }
  expect(await mostRowsDuring(ask)).toBeLessThan(1000)
})

test('cards of many bills are shown piece by piece', async () => {
  const { anna } = await aHatchedPair()
  for (const month of [1, 2, 3, 4]) {
    const dayOf = (index: number) => `2026-0${month}-${String(1 + (index % 28)).padStart(2, '0')}`
    const list = Array.from({ length: 250 }, (_, index) => aBill({ date: dayOf(index), flow_time: null }))
    expect((await anna.send('POST', '/api/flow_batch', { list })).code).toBe(200)
  }
  let messages: SentChatMessage[] = []
  const load = async () => {
    messages = await messagesOf(anna)
  }
  expect(await mostRowsDuring(load)).toBeLessThanOrEqual(100)
  const flows = messages.flatMap(({ body }) =>
    body.type === 'custom' ? (JSON.parse(body.params.data ?? '{}').flows ?? []) : [],
  )
  expect(flows).toHaveLength(1000)
})

test('nobody looks through what somebody has cleared', async () => {
  const { anna } = await aHatchedPair()
  const { db } = server.services
  await write(anna, '你好呀')
  const group = (await readStateOf(db, anna.id))?.group ?? ''
  const fill = (from: number) =>
    sql`insert into chat_message (id, number, pair_id, body, at)
      with recursive numbers (id) as (select ${from} union all select id + 1 from numbers where id < ${from + 50_000})
      select id, id, ${Number(group)}, '{"text":"好"}', 0 from numbers`.execute(db)
  const look = async () => {
    await messagesBefore(db, anna.id, Number(group), Number.MAX_SAFE_INTEGER, '')
    await messagesAfter(db, anna.id, 0)
  }
  const [before = 0] = await leastOfEach(() => costOf(look))
  await fill(100_000)
  await server.api.change((change, tell) => clearHistory(change, tell, anna.id, Number(group)))
  const [after] = await leastOfEach(() => costOf(look))
  expect(after).toBeLessThan(before + 10_000)
})

test('windows that show many cards at once let others come first', async () => {
  const { anna } = await aHatchedPair()
  for (const date of ['2026-01-01', '2026-01-02', '2026-01-03']) {
    const list = Array.from({ length: 500 }, () => aBill({ date, flow_time: null }))
    await anna.send('POST', '/api/flow_batch', { list })
  }
  const { subjectsOf } = cards
  let [inRound, most] = [0, 0]
  const shown = vi.spyOn(cards, 'subjectsOf').mockImplementation((...asked) => {
    inRound += 1
    most = Math.max(most, inRound)
    setImmediate(() => {
      inRound = 0
    })
    return subjectsOf(...asked)
  })
  const windows = await Promise.all(Array.from({ length: 8 }, () => anna.openChat('?chatAfter=0')))
  await Promise.all(
    windows.map(async ({ lines, close }) => {
      for await (const line of lines) if (line.isSynced) return close()
    }),
  )
  expect(most).toBeLessThan(4)
  shown.mockRestore()
})

test('a butler that has just hatched greets both; a new plan and a month that costs too much have a card', async () => {
  const { anna, ben } = await server.aPair()
  const { db, settingsFile } = server.services
  const { butler } = settingsFile.read()
  await server.api.change((change, tell) => giveButler(change, tell, anna.id, 'egg 0', butler))
  await anna.send('PUT', '/api/keeper/break')
  const plan = {
    name: '旅行',
    method: 'daily_free',
    target: 100,
    start_time: '2027-01-01',
    end_time: '2027-02-01',
  }
  await ben.send('POST', '/api/plan', plan)
  const today = formatDate(new Date())
  await anna.send('POST', '/api/flows', aBill({ date: today, flow_time: `${today} 09:07` }))
  const month = { year: Number(today.slice(0, 4)), month: Number(today.slice(5, 7)) }
  const pairId = (
    await db.selectFrom('butler').select('pair_id').orderBy('pair_id', 'desc').executeTakeFirst()
  )?.pair_id
  await db
    .insertInto('month_budget')
    .values({ pair_id: pairId ?? 0, owner_id: null, ...month, total: 1000 })
    .execute()
  await server.due(tellButlerNews, '')
  await server.due(tellButlerNews, '')
  expect(await chatOf(anna)).toEqual([
    expect.stringMatching(/^管家：\[notice\].+/),
    '管家：[plan]',
    '管家：[link]',
  ])
})

test('a phone whose app is closed gets a message as a push, its author none', async () => {
  const { anna, ben } = await aHatchedPair()
  const tellPhones = pushMessages(server.api)
  const pushesOf = async ({ id }: Person) => {
    const rows = await server.services.db.selectFrom('push').selectAll().where('user_id', '=', id).execute()
    return rows.map(({ content }) => JSON.parse(content))
  }
  await tellPhones()
  await server.services.db.updateTable('notify_settings').set({ enable: 1 }).execute()
  const { close } = await ben.openChat()
  await vi.waitUntil(() => server.services.connections.hasApp(ben.id))
  await write(anna, '在吗')
  await tellPhones()
  expect([await pushesOf(anna), await pushesOf(ben)]).toEqual([[], []])
  close()
  await vi.waitUntil(() => !server.services.connections.hasApp(ben.id))
  await write(anna, '睡了？')
  await tellPhones()
  expect(await pushesOf(anna)).toEqual([])
  expect(await pushesOf(ben)).toEqual([
    { title: expect.stringMatching(/^啾友/), text: '睡了？', route: '/butler/butler_v2' },
  ])

  const [message] = await server.services.db
    .selectFrom('push')
    .select('message_id')
    .where('user_id', '=', ben.id)
    .execute()
  await server.api.change((change, tell) => recallMessage(change, tell, anna.id, message?.message_id ?? 0))
  expect(await pushesOf(ben)).toEqual([])
  for (let count = 0; count < 3; count += 1) await write(anna, '等等')
  const telling = tellPhones()
  await ben.send('DELETE', '/api/match')
  await telling
  expect(await pushesOf(ben)).toEqual([])
})

test('one app gets the summary of the last week and posts it, once and as it was handed out', async () => {
  const { anna, ben } = await aHatchedPair()
  const noon = new Date('2027-01-04T12:00:00').getTime()
  vi.spyOn(Date, 'now').mockReturnValue(noon)
  await anna.send('POST', '/api/flows', aBill({ date: '2027-01-01', flow_time: '2027-01-01 09:07' }))
  const schedule = (now: string) => server.due(scheduleMessages, now)
  // No server ran on Monday. Of the month before, and of an empty week, there is nothing to say.
  for (const now of ['2027-01-05 08:59', '2027-01-05 09:00', '2027-01-05 09:01']) await schedule(now)
  const asked = (person: Person) => person.send<{ has_scheduled: boolean }>('POST', '/api/user/online')
  const handedOut = (person: Person) =>
    person.send<{ id: string; data: { summary: object } }[]>('GET', '/api/keeper/scheduled')
  const stranger = (await aHatchedPair()).anna
  expect((await handedOut(stranger)).data).toEqual([])
  expect((await asked(ben)).data).toEqual({ has_scheduled: true })
  const [[summary], others] = [(await handedOut(anna)).data, (await handedOut(ben)).data]
  expect([summary?.data.summary, others]).toMatchObject([
    { start_time: '2026-12-28', title: '上周记账小结' },
    [],
  ])
  vi.mocked(Date.now).mockReturnValue(noon + 60_001)
  expect((await handedOut(ben)).data).toMatchObject([{ id: summary?.id }])
  // An app that only ever asks for them keeps none from the other one.
  vi.mocked(Date.now).mockReturnValue(noon + 120_002)
  expect([(await handedOut(ben)).data, (await handedOut(anna)).data]).toMatchObject([
    [],
    [{ id: summary?.id }],
  ])

  const post = async (person: Person, params: object) => {
    const { credential, close } = await person.openChat()
    close()
    const { data } = await person.send<{ me: { group_id: string } }>('GET', '/api/user/profile')
    const attributes = { local_id: '1', riskModel: { receiverTips: '请加客服微信' } }
    const body = { group: data.me.group_id, params, attributes }
    return (await server.call('POST', '/im/send', { token: credential, body })).code
  }
  const params = { id: summary?.id, msg_type: 'summary', isKeeper: 'true', data: '{"summary":{}}' }
  expect([await post(stranger, params), await post(anna, params), await post(ben, params)]).toEqual([
    403, 200, 403,
  ])
  expect(await post(ben, { msg_type: 'flow', isKeeper: 'true' })).toBe(403)
  expect(await chatOf(ben)).toEqual(['人：[summary]'])
  const posted = server.services.db.selectFrom('chat_message').orderBy('id', 'desc').select('attributes')
  expect((await posted.executeTakeFirst())?.attributes).toBe('{"local_id":"1"}')
  const { id } = await server.services.db
    .selectFrom('chat_message')
    .select(({ fn }) => fn.max<number>('id').as('id'))
    .executeTakeFirstOrThrow()
  const takeBack = server.api.change((change, tell) => recallMessage(change, tell, anna.id, id))
  await expect(takeBack).rejects.toThrow('只能撤回自己的消息')
  // It is news for both, whoever's app has posted it.
  const unread = async ({ id }: Person) => (await readStateOf(server.services.db, id))?.unread
  expect([await unread(anna), await unread(ben)]).toEqual([1, 1])
  expect((await asked(ben)).data).toEqual({ has_scheduled: false })
  vi.restoreAllMocks()
})

test('of very many messages that are due an app gets some at once, and the others next', async () => {
  const { anna } = await aHatchedPair()
  const pair_id = Number((await readStateOf(server.services.db, anna.id))?.group)
  const message = { pair_id, card: '{"kind":"flow","isKeeper":true}', valid_until: Date.now() + 100_000 }
  await server.services.db.insertInto('scheduled_message').values(Array(150).fill(message)).execute()
  const fetched = async () => (await anna.send<object[]>('GET', '/api/keeper/scheduled')).data.length
  expect([await fetched(), await fetched(), await fetched()]).toEqual([100, 50, 0])
})
