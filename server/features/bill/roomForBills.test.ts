import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays } from '../../../shared/dates'
import { bookOf } from '../../core/book'
import { today } from '../../core/moments'
import { aBill, startTestServer, type TestServer } from '../../testing'
import { countWith } from './roomForBills'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

test('a day takes so many bills, in whatever way they come', async () => {
  const { anna, ben } = await server.aPair()
  const date = today()
  const save = (changes = {}) => anna.send<{ id: number }>('POST', '/api/flows', aBill({ date, ...changes }))
  const { data: first } = await save()
  const { data: elsewhere } = await save({ date: addDays(date, -1) })
  const { db } = server.services
  const { id: _, ...row } = await db
    .selectFrom('bill')
    .selectAll()
    .where('id', '=', first.id)
    .executeTakeFirstOrThrow()
  const copies = Array.from({ length: 498 }, (_, index) => ({ ...row, request_id: String(index) }))
  await db.insertInto('bill').values(copies).execute()
  expect((await save()).code).toBe(200)

  const tooMany = { code: 400, msg: expect.stringContaining('500') }
  expect(await save()).toMatchObject(tooMany)
  expect(await anna.send('POST', '/api/flow_batch', { list: [aBill({ date })] })).toMatchObject(tooMany)
  expect(await anna.send('PUT', `/api/flows/${elsewhere.id}`, aBill({ date }))).toMatchObject(tooMany)
  const rule = { method: 'daily', period: 'daily_every', start_time: date, forever: true }
  expect((await anna.send('POST', '/api/regular', { ...aBill(), ...rule })).code).toBe(200)
  const { list } = (await anna.send<{ list: unknown[] }>('GET', `/api/flows/date?date=${date}`)).data
  expect(list).toHaveLength(500)

  expect((await anna.send('PUT', `/api/flows/${first.id}`, aBill({ date, amount: 7 }))).code).toBe(200)
  expect((await save({ date: addDays(date, 1) })).code).toBe(200)

  // She may have filled it on purpose: he still enters what he has spent.
  const few = { list: Array.from({ length: 124 }, () => aBill({ date })) }
  expect((await ben.send('POST', '/api/flow_batch', few)).code).toBe(200)
  expect((await ben.send('POST', '/api/regular', { ...aBill(), ...rule, remark: '房租' })).code).toBe(200)
  expect((await ben.send('GET', `/api/flows/date?date=${date}`)).data).toMatchObject({
    list: expect.arrayContaining([expect.objectContaining({ remark: '房租' })]),
  })
  expect(await ben.send('POST', '/api/flows', aBill({ date }))).toMatchObject(tooMany)
})

test('whoever has filled a day keeps nobody from bringing the own bills into a new match', async () => {
  const { anna, ben } = await server.aPair()
  const { pair } = await bookOf(server.services.db, anna.id)
  const [full, before] = [addDays(today(), -7), addDays(today(), -9)]
  const own = (date: string) => aBill({ date, amount_user: anna.id })
  for (const date of [before, full]) expect((await anna.send('POST', '/api/flows', own(date))).code).toBe(200)
  // Also with as many categories as there may be.
  const names = Array.from({ length: 265 }, (_, index) => `${index}`)
  const category = {
    pair_id: pair?.id ?? 0,
    flow_type: 'expense',
    picture: 'camping.svg',
    sort: 99,
    custom: 1,
  }
  await server.services.db
    .insertInto('category')
    .values(names.map((name) => ({ ...category, name })))
    .execute()
  const bills = [...names, ...names].slice(0, 499).map((amount_type) => ({ ...own(full), amount_type }))
  const spiteful = { list: bills }
  expect((await ben.send('POST', '/api/flow_batch', spiteful)).code).toBe(200)
  expect((await anna.send('POST', '/api/flows', own(full))).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  const { data: code } = await anna.send('GET', '/api/match/code')
  await (await server.aPerson()).send('POST', '/api/match', code)
  for (let name = 0; name < 20; name += 1) {
    const icon = `${server.address}/icons/camping.svg`
    await anna.send('POST', '/api/config/type', { name: `新${name}`, icon, flow_type: 'expense' })
  }
  const old = { match_id: pair?.id, amount_user: anna.id }
  expect(await anna.send('POST', '/api/flows/history', old)).toMatchObject({ data: { count: 502 } })
})

test('what somebody copies from an earlier match takes no room of the new partner', async () => {
  const { anna, ben } = await server.aPair()
  const { pair } = await bookOf(server.services.db, anna.id)
  const date = today()
  const list = Array.from({ length: 500 }, () => aBill({ date }))
  expect((await ben.send('POST', '/api/flow_batch', { list })).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  const carl = await server.aPerson()
  const { data: code } = await carl.send('GET', '/api/match/code')
  await anna.send('POST', '/api/match', code)
  const copied = await anna.send('POST', '/api/flows/history', { match_id: pair?.id })
  expect(copied).toMatchObject({ data: { count: 500 } })
  expect((await carl.send('POST', '/api/flows', aBill({ date }))).code).toBe(200)
})

test('a long book is counted again only where it may have no room', async () => {
  let looks = 0
  const saveIn = (name: string, count: number) =>
    countWith(name, 1, 200_000, async () => {
      looks += 1
      return count
    })
  for (const had of [199_997, 199_998, 199_999]) expect(await saveIn('a long book', had)).toBe(had + 1)
  expect(looks).toBe(1)
  // Most were deleted meanwhile.
  expect(await saveIn('a long book', 100)).toBe(101)
  for (const had of [101, 300]) expect(await saveIn('a long book', had)).toBe(had + 1)
  expect(looks).toBe(4)
})
