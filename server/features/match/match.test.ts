import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { recordAttempt } from '../../core/attempts'
import { up as renewCodes } from '../../core/migrations/0090-match-codes-end'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { push } from '../notice/push'
import { tellTermEnds } from './termEnds'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
beforeEach(() => void vi.useRealTimers())
afterAll(() => server.stop())

const codeOf = async (person: Person) =>
  (await person.send<{ code: string }>('GET', '/api/match/code')).data.code
const matchWith = async (person: Person, other: Person) =>
  person.send('POST', '/api/match', { code: await codeOf(other) })

type Profile = Record<'me' | 'ta' | 'match', Record<string, unknown> | undefined>
const profileOf = async (person: Person) => (await person.send<Profile>('GET', '/api/user/profile')).data

const spend = (person: Person, amount: number, more = {}) =>
  person.send('POST', '/api/flows', aBill({ amount, ...more }))
const spentBy = async (person: Person, month = 12) =>
  (await person.send<{ total_expense: number }>('GET', `/api/flows?year=2026&month=${month}`)).data
    .total_expense

/** The kinds of the messages that somebody was sent so far. */
async function toldTo({ id }: Person): Promise<number[]> {
  const rows = await server.services.db
    .selectFrom('live_message')
    .select('text')
    .where('user_id', '=', id)
    .execute()
  return rows.map(({ text }) => JSON.parse(text).type)
}

test('two people match by code, and what each had entered alone is in their book', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await spend(anna, 100)
  await spend(ben, 20)
  const code = await codeOf(ben)
  expect(code).toMatch(/^\d{1,8}$/)

  const face = await anna.send('GET', `/api/user/profile/${code}`)
  expect(face.data).toEqual({ avatar: '', gender: 0, nickname: expect.any(String) })
  expect((await anna.send('POST', '/api/match', { code })).code).toBe(200)
  expect([await spentBy(anna), await spentBy(ben)]).toEqual([120, 120])
})

test('whoever comes from another book is shown the way to its bills', async () => {
  const { anna, ben } = await server.aPair()
  const carl = await server.aPerson()
  await spend(anna, 500)
  await anna.send('DELETE', '/api/match')
  await matchWith(await server.aPerson(), ben)
  await matchWith(carl, anna)
  const notices = server.services.db
    .selectFrom('notice')
    .select(['user_id', 'route', 'is_read'])
    .where('user_id', 'in', [anna.id, ben.id, carl.id])
    .orderBy('user_id')
  const notice = { user_id: anna.id, route: '/history', is_read: 0 }
  const bens = { ...notice, user_id: ben.id }
  // Ben also hears that Anna has ended it.
  expect(await notices.execute()).toEqual([notice, bens, bens])
  await anna.send('GET', '/api/flows/history')
  expect(await notices.execute()).toEqual([{ ...notice, is_read: 1 }, bens, bens])
  // Another match says it anew, in its place.
  await anna.send('DELETE', '/api/match')
  await matchWith(carl, anna)
  expect(await notices.where('user_id', '!=', carl.id).execute()).toEqual([notice, bens, bens])
  // So does a new book with the mascot.
  await anna.send('GET', '/api/flows/history')
  await anna.send('DELETE', '/api/match')
  await anna.send('POST', '/api/match/virtual')
  expect(await notices.where('user_id', '=', anna.id).execute()).toEqual([notice])
})

test('a butler that stays with the mascot is named beside the bills, in a few characters', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual')
  await spend(anna, 500)
  const { db } = server.services
  const { pair_id } = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', anna.id)
    .executeTakeFirstOrThrow()
  const figures = { hatches_at: 0, character_id: 1, relationship_id: 1, mood: 60, satiety: 60, meters_at: 0 }
  await db
    .insertInto('butler')
    .values({ pair_id, name: '豆豆，有一整句话', ...figures })
    .execute()
  await matchWith(ben, anna)
  const notice = db.selectFrom('notice').select('content').where('user_id', '=', anna.id)
  expect((await notice.executeTakeFirstOrThrow()).content).toContain('小管家豆豆，有一整留在那里')
})

test('own, unknown and taken codes are refused, and guessing ends', async () => {
  const { ben } = await server.aPair()
  const anna = await server.aPerson()
  const refusal = async (code: string) => (await anna.send('POST', '/api/match', { code })).msg
  expect(await refusal(await codeOf(anna))).toBe('不能和自己匹配哦~')
  expect(await refusal(await codeOf(ben))).toBe('对方已经有搭子啦~')
  for (let count = 0; count < 10; count += 1) expect(await refusal('1')).toBe('匹配码不存在，请检查后重试')
  expect(await refusal('1')).toBe('匹配码错误次数过多，请10分钟后再试')
})

test('an address has so many wrong codes a day; whoever typed few of them is still heard', async () => {
  const behindProxy = await startTestServer({ isBehindProxy: true })
  const from = (address: string) => ({ 'X-Forwarded-For': address })
  const [stranger, anna] = [await behindProxy.aPerson(), await behindProxy.aPerson()]
  const tryCode = async (person: Person, address: string, code = '1') =>
    (await person.send('POST', '/api/match', { code }, from(address))).msg
  const wrong = '匹配码不存在，请检查后重试'
  for (const _ of [1, 2, 3]) expect(await tryCode(stranger, '2001:db8:7:1::1')).toBe(wrong)
  await recordAttempt(behindProxy.services.db, 'wrong-match-code-from-address', '2001:db8:7::/48', 27)
  // One customer may have thousands of networks beside each other.
  expect(await tryCode(stranger, '2001:db8:7:2::1')).toBe('匹配码错误次数过多，请明天再试')
  expect(await tryCode(stranger, '8.8.8.8')).toBe(wrong)
  expect(await tryCode(anna, '2001:db8:7:2::1')).toBe(wrong)
  expect(await tryCode(anna, '2001:db8:7:2::1', await codeOf(stranger))).toBe('')
  await behindProxy.stop()
})

test('all together have so many wrong codes a day; after that each may still mistype a few', async () => {
  await recordAttempt(server.services.db, 'wrong-match-code-of-all', '', 500)
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const tryCode = async (code: string) => (await anna.send('GET', `/api/user/profile/${code}`)).msg
  for (let count = 0; count < 2; count += 1) expect(await tryCode('1')).toBe('匹配码不存在，请检查后重试')
  expect(await tryCode(await codeOf(ben))).toBe('')
  expect(await tryCode('1')).toBe('匹配码不存在，请检查后重试')
  expect(await tryCode('1')).toBe('匹配码错误次数过多，请明天再试')
  // Nor does whoever signs up again and again get more.
  await anna.send('DELETE', '/api/user')
  const again = await server.aPerson(anna.phone)
  expect(again.id).not.toBe(anna.id)
  expect((await again.send('GET', '/api/user/profile/1')).msg).toBe('匹配码错误次数过多，请明天再试')
  await server.services.db.deleteFrom('attempt').where('kind', '=', 'wrong-match-code-of-all').execute()
})

test('a pairing ends for both; its bills leave the book and stay with the faces of the two', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('PATCH', '/api/user/profile', { nickname: '安娜', gender: 2 })
  await spend(ben, 500)
  const pairId = (await profileOf(anna)).match?.id as number

  expect((await anna.send('DELETE', '/api/match')).code).toBe(200)
  await anna.send('PATCH', '/api/user/profile', { nickname: '小安' })
  for (const person of [anna, ben]) {
    expect(Object.keys(await profileOf(person))).toEqual(['me'])
    expect(await spentBy(person)).toBe(0)
  }
  expect(await toldTo(anna)).not.toContain(2)
  expect((await toldTo(ben)).at(-1)).toBe(2)
  expect((await ben.send('GET', '/api/notifications')).data).toMatchObject({
    system_message: { notifications: [{ title: '你们的匹配已解除' }] },
  })
  const { db } = server.services
  expect(await db.selectFrom('bill').select('amount').where('pair_id', '=', pairId).execute()).toEqual([
    { amount: 500 },
  ])
  const members = await db.selectFrom('pair_member').selectAll().where('pair_id', '=', pairId).execute()
  expect(members[0]).toMatchObject({ user_id: anna.id, nickname: '安娜', gender: 2 })
  expect(await anna.send('DELETE', '/api/match')).toMatchObject({ code: 400, msg: '你还没有搭子哦~' })
})

test('with a match its codes end, and what still waits from the former partner', async () => {
  const { anna, ben } = await server.aPair()
  const codes = async () => [await codeOf(anna), await codeOf(ben)]
  const old = await codes()
  const daily = { enable: true, notify_user: ben.id, content: '老公，记账啦' }
  await anna.send('PUT', '/api/settings/notify', { enable: true, self_vault_store: true, daily })
  await ben.send('POST', '/api/plan/push', { message: '推送内容' })
  const own = { title: '', text: '攒入', route: '' }
  await server.api.change((change) => push(change, anna.id, 'self_vault_store', own))
  await anna.send('DELETE', '/api/match')
  const renewed = await codes()
  expect(renewed.map((code, side) => code === old[side])).toEqual([false, false])
  expect((await ben.send('POST', '/api/match', { code: old[0] })).msg).toBe('匹配码不存在，请检查后重试')
  const waiting = server.services.db.selectFrom('push').select('content').where('user_id', '=', anna.id)
  expect((await waiting.execute()).map(({ content }) => JSON.parse(content))).toEqual([own])
  expect((await anna.send('GET', '/api/notifications')).data).toMatchObject({
    user_message: { notifications: [] },
  })
  // What was written for one partner goes to no other.
  expect((await anna.send('GET', '/api/settings/notify')).data).toMatchObject({
    daily: { enable: true, content: null },
  })

  // By a step of the data also for those whose match has ended before codes did.
  await renewCodes(server.services.db)
  expect((await codes()).map((code, side) => code === renewed[side])).toEqual([false, false])
})

test('a repeated match has happened already; a repeated end ends no later partnership', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const codeOf = async (person: Person) => (await person.send('GET', '/api/match/code')).data.code
  const id = { 'X-Request-ID': 'match' }
  const body = { code: await codeOf(ben) }
  for (const _ of [1, 2]) expect((await anna.send('POST', '/api/match', body, id)).code).toBe(200)
  const former = (await profileOf(anna)).match?.id

  for (const _ of [1, 2]) {
    expect((await anna.send('DELETE', '/api/match', undefined, id)).code).toBe(200)
    await anna.send('POST', '/api/match', { code: await codeOf(carl) })
  }
  expect((await profileOf(anna)).ta).toMatchObject({ id: carl.id })

  // Nor does a page that has stayed open since.
  const late = await anna.send('DELETE', `/api/match?match_id=${former}`)
  expect(late).toMatchObject({ code: 404, msg: '你们的匹配已经解除啦~' })
  const present = (await profileOf(anna)).match?.id
  expect(present).toBeGreaterThan(Number(former))
  expect((await anna.send('DELETE', `/api/match?match_id=${present}`)).code).toBe(200)
})

test('the mascot is a partner for some days, and owns bills like any other', async () => {
  const anna = await server.aPerson()
  expect((await profileOf(anna)).me).toMatchObject({ virtual_bound: false })
  expect((await anna.send('POST', '/api/match/virtual')).code).toBe(200)
  const { me, ta, match } = await profileOf(anna)
  expect(me).toMatchObject({ virtual_bound: true })
  expect(ta).toMatchObject({ nickname: '小啾朵', gender: 1, avatar: '', is_virtual: true, is_expired: false })
  expect((await spend(anna, 700, { amount_user: ta?.id })).code).toBe(200)

  // The running term stays as it is, whatever is asked.
  await anna.send('POST', '/api/match/virtual', { days: 30 })
  expect((await profileOf(anna)).ta).toEqual(ta)

  const day = 24 * 60 * 60_000
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * day - 60_000 })
  await tellTermEnds(server.api)
  expect([(await profileOf(anna)).ta?.is_expired, await toldTo(anna)]).toEqual([false, []])
  vi.setSystemTime(Date.now() + 120_000)
  await tellTermEnds(server.api)
  await tellTermEnds(server.api)
  expect([(await profileOf(anna)).ta?.is_expired, await toldTo(anna)]).toEqual([true, [1]])

  await anna.send('POST', '/api/match/virtual', { days: 3 })
  expect(await profileOf(anna)).toMatchObject({ ta: { id: ta?.id, is_expired: false }, match })
  expect(await spentBy(anna)).toBe(700)
})

test('a person takes the place of the mascot, which comes back afterwards if it has days left', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual', { days: 3 })
  await anna.send('PUT', '/api/settings/start-day', { start_day: 2 })
  await spend(anna, 700)
  expect((await matchWith(ben, anna)).code).toBe(200)
  expect([await spentBy(anna), await spentBy(ben)]).toEqual([0, 0])
  expect((await anna.send('GET', '/api/settings/start-day')).data).toEqual({ start_day: 2 })
  expect((await anna.send('POST', '/api/match/virtual')).msg).toBe('你已经有搭子啦~')

  // Repeated, it tells her nothing more.
  for (const _ of [1, 2, 3]) await ben.send('DELETE', '/api/match', undefined, { 'X-Request-ID': 'end' })
  expect((await profileOf(anna)).ta).toMatchObject({ is_virtual: true, is_expired: false })
  expect(await spentBy(anna)).toBe(700)
  expect((await anna.send('GET', '/api/settings/start-day')).data).toEqual({ start_day: 2 })
  // Whoever was about to end it as well doesn't end the mascot's.
  expect((await anna.send('DELETE', '/api/match')).msg).toBe('你还没有搭子哦~')
  expect(await spentBy(anna)).toBe(700)
  await vi.waitFor(async () => expect(await toldTo(anna)).toEqual([16, 2, 16, 16, 2, 14]))
  // Of each call of his own, whose answer may get lost.
  expect(await toldTo(ben)).toEqual([1, 1])

  await matchWith(ben, anna)
  await ben.send('DELETE', '/api/match')
  expect(await spentBy(anna)).toBe(700)

  // Once they are over she has to ask for it, and finds all as it was.
  await matchWith(ben, anna)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 4 * 24 * 60 * 60_000 })
  await ben.send('DELETE', '/api/match')
  expect([(await profileOf(anna)).ta, await spentBy(anna)]).toEqual([undefined, 0])
  await anna.send('POST', '/api/match/virtual')
  expect(await spentBy(anna)).toBe(700)

  // Whoever had gone on without it has the same book after a match of some days.
  vi.setSystemTime(Date.now() + 4 * 24 * 60 * 60_000)
  await matchWith(ben, anna)
  await ben.send('DELETE', '/api/match')
  expect((await profileOf(anna)).ta).toMatchObject({ is_virtual: true, is_expired: true })
  expect(await spentBy(anna)).toBe(700)
})

test('nobody matches without end, whoever of the two begins it', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await recordAttempt(server.services.db, 'match', String(anna.id), 20)
  for (const [one, other] of [
    [anna, ben],
    [ben, anna],
  ] as const)
    expect((await matchWith(one, other)).msg).toBe('今天匹配的次数太多了，请明天再试')
  expect((await matchWith(ben, carl)).code).toBe(200)
})

test('a start day moves the bills of both at once; a currency is one of the list', async () => {
  const { anna, ben } = await server.aPair()
  await spend(anna, 10, { date: '2026-12-10' })
  await spend(anna, 1000, { date: '2026-12-20' })
  expect((await anna.send('PUT', '/api/settings/start-day', { start_day: 15 })).code).toBe(200)
  expect([await spentBy(ben, 11), await spentBy(ben, 12)]).toEqual([10, 1000])
  expect((await toldTo(ben)).at(-1)).toBe(16)

  const { data } = await anna.send<Record<string, string>[]>('GET', '/api/settings/currencies')
  expect(data.length).toBeGreaterThanOrEqual(8)
  expect(data[0]).toMatchObject({ currency_code: '人民币（CNY）', currency_symbol: '¥' })
  for (const { national_flag = '' } of data) {
    expect((await fetch(national_flag)).headers.get('Content-Type')).toContain('svg')
  }
  expect((await anna.send('PUT', '/api/settings/currency', data[2])).code).toBe(200)
  expect((await ben.send('GET', '/api/settings/currency')).data).toEqual(data[2])

  const alone = await server.aPerson()
  const dollars = { currency_code: '美元（USD）', currency_symbol: '$' }
  for (const [person, path, body] of [
    [anna, 'start-day', { start_day: 29 }],
    [anna, 'start-day', { start_day: 0 }],
    [anna, 'start-day', { start_day: 1.5 }],
    [anna, 'start-day', {}],
    [anna, 'currency', { ...dollars, currency_symbol: '¥' }],
    [anna, 'currency', { ...dollars, currency_code: '金币' }],
    [alone, 'start-day', { start_day: 2 }],
    [alone, 'currency', dollars],
  ] as const) {
    const reply = await person.send('PUT', `/api/settings/${path}`, body)
    expect(reply, JSON.stringify(body)).toEqual({
      code: 400,
      data: null,
      msg: expect.stringMatching(/[一-龥]/),
    })
  }
  expect((await ben.send('GET', '/api/settings/start-day')).data).toEqual({ start_day: 15 })
  expect((await ben.send('GET', '/api/settings/currency')).data).toEqual(data[2])
})
