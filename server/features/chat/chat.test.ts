import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Duplex } from 'node:stream'
import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { ChatLine, ChatReadState, SentChatMessage } from '../../../shared/records/chat'
import { TMMessageBodyType } from '../../../shared/records/message'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { endPair } from '../match/store'
import { sayCard, sayText } from './say'
import * as store from './store'
import { groupIdOf, writeMessage } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const pairOf = async (person: Person) => {
  const { data } = await person.send<{ match: { id: number } }>('GET', '/api/user/profile')
  return data.match.id
}
const say = (pairId: number, text: string) =>
  server.api.change((change, tell) => sayText(change, tell, pairId, text))
const write = (pairId: number, { id: senderId }: Person, text: string) =>
  server.api.change((change, tell) => writeMessage(change, tell, { pairId, senderId, body: { text } }))

/** A phone in the chat, with what the service has told it. */
async function aPhone(person: Person, query = '') {
  const { lines, credential, close } = await person.openChat(query)
  const next = async <Key extends string>(key: Key) => {
    for (;;) {
      const { value, done } = await lines.next()
      if (done) throw new Error(`the connection has ended without "${key}"`)
      if (key in value) return (value as Extract<ChatLine, Record<Key, unknown>>)[key]
    }
  }
  const call = <Data>(method: string, path: string, body?: object) =>
    server.call(method, path, { token: credential, body }) as Promise<{ code: number; data: Data }>
  const page = async (group: string, before = '') =>
    (await call<SentChatMessage[]>('GET', `/im/messages?group=${group}${before && `&before=${before}`}`)).data
  return { next, call, page, credential, close }
}
const textOf = ({ body }: SentChatMessage) => (body.type === 'text' ? body.text : body.params.msg_type)

test('an account comes once, and its token belongs to one sign-in', async () => {
  const person = await server.aPerson()
  const profile = async (who = person) =>
    (await who.send<{ me: Record<string, string> }>('GET', '/api/user/profile')).data.me
  expect(await profile()).not.toHaveProperty('im_token')
  const { data: first } = await person.send('POST', '/api/user/im/register')
  expect((await person.send('POST', '/api/user/im/register')).data).toEqual(first)
  expect(await profile()).toMatchObject({ im_name: first.im_name, im_token: first.im_token })
  expect(first.im_name).toMatch(/^(?!keeper)[a-z]/)

  const again = await server.aPerson(person.phone)
  expect(await profile(again)).toMatchObject({ im_name: first.im_name })
  expect((await profile(again)).im_token).not.toBe(first.im_token)
})

test('after a new sign-in the older phone gets a last word and is told why, also when it comes again', async () => {
  const first = await server.aPerson()
  const phone = await aPhone(first)
  await server.aPerson(first.phone)
  expect([await phone.next('text'), await phone.next('refusal')]).toEqual(['{"type":1}', 'kicked'])
  const stream = (credential: string) =>
    fetch(`${server.address}/live`, { headers: { Authorization: `Bearer ${credential}` } })
  expect(await (await stream(phone.credential)).text()).toContain('{"refusal":"kicked"}')
  expect(await (await stream('nobody:nothing')).text()).toContain('{"refusal":"signedOut"}')
  expect((await phone.call('GET', '/im/messages?group=1')).code).toBe(401)
})

test('a phone that was off misses neither a message nor a change, and pages through the history', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  const group = groupIdOf({ id: pairId })
  for (let number = 1; number <= 60; number += 1) await write(pairId, anna, `第${number}句`)
  const annas = await aPhone(anna)
  const known = await annas.next('chatFrom')
  const newest = await annas.page(group)
  expect([newest.length, newest.map(textOf).slice(0, 2)]).toEqual([50, ['第60句', '第59句']])
  expect((await annas.page(group, String(newest.at(-1)?.id))).map(textOf).at(-1)).toBe('第1句')

  await annas.call('POST', '/im/recall', { id: newest[1]?.id })
  await say(pairId, '你好')
  annas.close()
  const again = await aPhone(ben, `?chatAfter=${known}`)
  const missed = await again.next('messages')
  expect(missed.map(textOf)).toEqual(['', '你好'])
  expect(missed[0]).toMatchObject({ id: newest[1]?.id, attributes: { revoke: true } })
  expect(missed[1]?.from).toMatch(/^keeper/)
  again.close()
})

test('after a backup was brought back no number is given out twice, and phones hear that they know too much', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pocket-chat-'))
  const copy = join(folder, 'copy')
  mkdirSync(copy)
  const first = await startTestServer({ dataFolder: folder })
  const { anna, ben } = await first.aPair()
  const { data } = await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')
  const writeTo = ({ api }: TestServer, text: string) =>
    api.change((change, tell) => sayText(change, tell, data.match.id, text))
  const kept = await writeTo(first, '早饭5')
  await sql`vacuum into ${join(copy, 'book.db')}`.execute(first.services.db)
  const lost = await writeTo(first, '水果6')
  await first.stop()

  const second = await startTestServer({ dataFolder: copy })
  const isLost = async ({ phone }: Person, known: number) => {
    const { lines, close } = await (await second.aPerson(phone)).openChat(`?chatAfter=${known}`)
    const { value } = await lines.next()
    close()
    return value?.isLost
  }
  expect([await isLost(anna, kept), await isLost(ben, lost)]).toEqual([false, true])
  expect(await writeTo(second, '面条9')).toBeGreaterThan(lost)
  await second.stop()
  rmSync(folder, { recursive: true })
})

test('a connection ends whose sign-in has ended while it was being opened', async () => {
  const ended = await new Promise((signOut) => {
    const nothing = async () => {}
    const person = { userId: 1, tokenHash: 'gone', socket: new Duplex() }
    const connection = { ...person, sendNew: nothing, fail: nothing, end: nothing }
    void server.services.connections.add({ ...connection, signOut: () => signOut(true) })
  })
  expect(ended).toBe(true)
})

test('a long backlog comes in pages, whole and in order', async () => {
  const { anna } = await server.aPair()
  const pairId = await pairOf(anna)
  const texts = Array.from({ length: 250 }, (_, index) => `${index}`)
  await server.api.change(async (change, tell) => {
    for (const text of texts) await sayText(change, tell, pairId, text)
  })
  const { next, close } = await aPhone(anna, '?after=0&chatAfter=0')
  const pages = []
  while (pages.length < 10) pages.push(await next('messages'))
  expect(pages.map(({ length }) => length)).toEqual(Array(10).fill(25))
  expect(pages.flat().map(textOf)).toEqual(texts)
  close()
})

test('of a million changes that it has missed an app hears the last ones, and looks at the profile', async () => {
  const { id: user_id, openChat } = await server.aPerson()
  const rows = Array.from({ length: 2100 }, (_, number) => ({ user_id, text: `${number}`, at: Date.now() }))
  await server.services.db.insertInto('live_message').values(rows).execute()
  const { lines, close } = await openChat('?after=0')
  const texts = []
  for await (const { text } of lines) {
    if (text !== undefined) texts.push(text)
    if (text === '2099') break
  }
  expect(texts[0]).toBe(JSON.stringify({ type: TMMessageBodyType.state.number }))
  // Of each kind the newest are enough.
  expect(texts.slice(-3)).toEqual(['2097', '2098', '2099'])
  expect(texts.length).toBeLessThan(50)
  close()
})

test('however often somebody changes something, the partner’s app is told little, and of the last change', async () => {
  const { anna, ben } = await server.aPair()
  // All within one moment, however long the machine takes.
  vi.useFakeTimers({ toFake: ['performance'] })
  const { lines, close } = await anna.openChat()
  for (let change = 0; change < 100; change += 1)
    await ben.send('PUT', '/api/settings/start-day', { start_day: 1 + (change % 28) })
  vi.advanceTimersByTime(2000)
  const { last } = await server.services.db
    .selectFrom('live_message')
    .select(({ fn }) => fn.max('id').as('last'))
    .where('user_id', '=', anna.id)
    .executeTakeFirstOrThrow()
  let count = 0
  for await (const { id, text } of lines) {
    if (text) count += 1
    if (id === last) break
  }
  expect(count).toBeLessThan(30)
  vi.useRealTimers()
  close()
})

test('both hear how far the other one has read; only the author takes a message back', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  const group = groupIdOf({ id: pairId })
  const id = await write(pairId, anna, '在吗')
  const [annas, bens] = [await aPhone(anna), await aPhone(ben)]
  expect(await bens.next('readState')).toMatchObject({
    group,
    unread: 1,
    read: 0,
  } satisfies Partial<ChatReadState>)
  expect(await annas.next('readState')).toMatchObject({ unread: 0, readByOthers: 0 })
  await bens.call('POST', '/im/read', { group, id })
  expect(await bens.next('readState')).toMatchObject({ unread: 0, read: id })
  expect(await annas.next('readState')).toMatchObject({ readByOthers: id })

  expect((await bens.call('POST', '/im/recall', { id })).code).toBe(403)
  await bens.call('POST', '/im/clear', { group })
  expect([await bens.page(group), (await annas.page(group)).map(textOf)]).toEqual([[], ['在吗']])
  // What a phone knew of the group may have been on its way when that ended.
  await server.api.change((change) => endPair(change, pairId))
  for (const { next } of [annas, bens]) await vi.waitUntil(async () => (await next('readState')) === null)
  annas.close()
  bens.close()
})

test('nobody else reads, clears or marks a group, or learns who is in it', async () => {
  const { anna, ben } = await server.aPair()
  const group = groupIdOf({ id: await pairOf(anna) })
  const stranger = await aPhone(await server.aPerson())
  const annas = await aPhone(anna)
  const bensName = (await ben.send<{ im_name: string }>('POST', '/api/user/im/register')).data.im_name
  const face = [{ userId: bensName, nickname: expect.any(String), avatarUrl: expect.any(String) }]
  expect((await annas.call('GET', `/im/users?names=keeper_1,${bensName}`)).data).toEqual(face)
  expect((await stranger.call('GET', `/im/users?names=${bensName}`)).data).toEqual([])
  annas.close()
  const calls = [
    stranger.call('GET', `/im/messages?group=${group}`),
    stranger.call('POST', '/im/read', { group, id: 1 }),
    stranger.call('POST', '/im/clear', { group }),
  ]
  expect((await Promise.all(calls)).map(({ code }) => code)).toEqual([403, 403, 403])
  stranger.close()
})

test('a card follows its bill, also when the bill is gone', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  const { data: bill } = await anna.send('POST', '/api/flows', aBill({ remark: '午饭' }))
  await server.api.change((change, tell) =>
    sayCard(change, tell, pairId, { kind: 'flow', bills: [Number(bill.id)] }),
  )
  const bens = await aPhone(ben)
  const [card] = await bens.page(groupIdOf({ id: pairId }))
  const flowOf = (message: SentChatMessage | undefined) =>
    message?.body.type === 'custom' && JSON.parse(message.body.params.data ?? '').flows[0]
  expect(flowOf(card)).toMatchObject({ id: bill.id, amount: 1250, remark: '午饭' })

  await anna.send('PUT', `/api/flows/${bill.id}`, aBill({ remark: '午饭', amount: 990 }))
  expect(flowOf((await bens.next('messages'))[0])).toMatchObject({ id: bill.id, amount: 990 })
  await ben.send('DELETE', `/api/flows/${bill.id}`)
  const gone = (await bens.next('messages'))[0]
  expect(flowOf(gone)).toMatchObject({ id: bill.id, amount: 990, remark: '午饭', msg_status: 1 })
  expect(gone?.id).toBe(card?.id)
  bens.close()
})

test('cards of a plan follow what the two save by it, and its end', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  const date = formatDate(new Date())
  const terms = { method: 'daily', target: 10_000, unit: 1000, start_time: date, end_time: addDays(date, 9) }
  const { data: plan } = await anna.send('POST', '/api/plan', { name: '看海', cover: '', ...terms })
  const plans = [Number(plan.id)]
  await server.api.change(async (change, tell) => {
    await sayCard(change, tell, pairId, { kind: 'plan', plans })
    await sayCard(change, tell, pairId, { kind: 'save', plans, data: { date } })
  })
  const phone = await aPhone(anna)
  const shown = async () => {
    const page = await phone.page(groupIdOf({ id: pairId }))
    const data = page.map(({ body }) => body.type === 'custom' && JSON.parse(body.params.data ?? ''))
    return { plan: data[1].plan.confirm_status, saved: data[0].saves?.[0].record.map(Object.values) }
  }
  expect(await shown()).toEqual({
    plan: 1,
    saved: [
      [anna.id, false, 500],
      [ben.id, false, 500],
    ],
  })

  await ben.send('PUT', `/api/plan/confirm/${plan.id}`)
  await phone.next('messages')
  await ben.send('POST', '/api/plan/record', { plan_id: plan.id, self: true, date, amount: 500 })
  expect((await phone.next('messages')).length).toBeGreaterThan(0)
  expect(await shown()).toEqual({
    plan: 2,
    saved: [
      [anna.id, false, 500],
      [ben.id, true, 500],
    ],
  })

  await ben.send('DELETE', `/api/plan/${plan.id}`)
  expect((await phone.next('messages')).length).toBeGreaterThan(0)
  expect(await shown()).toEqual({ plan: -1 })
  phone.close()
})

test('of a plan with a reminder for each day the newest follow, and all of them at once', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  const today = formatDate(new Date())
  const terms = { method: 'daily', target: 100_000, start_time: addDays(today, -99), end_time: today }
  const { data: plan } = await anna.send('POST', '/api/plan', { name: '看海', cover: '', ...terms })
  await ben.send('PUT', `/api/plan/confirm/${plan.id}`)
  const plans = [Number(plan.id)]
  const cards: number[] = []
  await server.api.change(async (change, tell) => {
    cards.push(await sayCard(change, tell, pairId, { kind: 'plan', plans }))
    for (let ago = 99; ago >= 0; ago -= 1)
      cards.push(
        await sayCard(change, tell, pairId, { kind: 'save', plans, data: { date: addDays(today, -ago) } }),
      )
  })
  const phone = await aPhone(ben)
  await phone.next('isSynced')
  await anna.send('POST', '/api/plan/record', { plan_id: plan.id, self: true, date: today, amount: 500 })
  expect((await phone.next('messages')).map(({ id }) => id)).toEqual([cards[0], ...cards.slice(-50)])
  phone.close()
})

test('what somebody hasn’t read yet is counted when something is new, and not with each look of a window', async () => {
  const { anna, ben } = await server.aPair()
  const pairId = await pairOf(anna)
  await write(pairId, ben, '在吗')
  const { next, close } = await aPhone(anna)
  expect(await next('readState')).toMatchObject({ unread: 1 })
  const counted = vi.spyOn(store, 'readStateOf')
  for (let look = 0; look < 30; look += 1) await server.services.connections.deliver([anna.id])
  expect(counted).not.toHaveBeenCalled()
  await write(pairId, ben, '在哪儿呢')
  expect(await next('readState')).toMatchObject({ unread: 2 })
  expect(counted).toHaveBeenCalled()
  counted.mockRestore()
  close()
})
