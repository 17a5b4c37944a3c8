import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays } from '../../../shared/dates'
import { today } from '../../core/moments'
import { aBill, startTestServer, type TestServer } from '../../testing'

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
