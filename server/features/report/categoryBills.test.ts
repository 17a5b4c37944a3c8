import { afterAll, beforeAll, expect, test } from 'vitest'
import type { FlowPageModel } from '../../../shared/records/billLists'
import { aBill, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

test('the bills behind a figure are those of a category in a bookkeeping month', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('POST', '/api/flows', aBill({ amount: 100, amount_user: anna.id, date: '2026-12-05' }))
  await anna.send('POST', '/api/flows', aBill({ amount: 200, amount_user: ben.id, date: '2026-12-31' }))
  await anna.send('POST', '/api/flows', aBill({ amount: 300, amount_user: null, date: '2027-01-01' }))
  await anna.send('PATCH', '/api/user/profile', { nickname: '安娜' })
  await anna.send('PUT', '/api/settings/start-day', { start_day: 25 })
  const behind = async (owner: string, month = 12) => {
    const query = `year=2026&month=${month}&type_name=${encodeURIComponent('餐饮')}&flow_type=expense${owner}`
    return (await ben.send<FlowPageModel>('GET', `/api/flows/type?${query}`)).data
  }
  expect(await behind('')).toMatchObject({
    next_date: '',
    total_amount: 500,
    total_count: 2,
    list: [
      { date: '2027-01-01', total: 300, list: [{ amount: 300, user_name: '我们共同' }] },
      { date: '2026-12-31', total: 200, list: [{ amount: 200 }] },
    ],
  })
  const [day] = (await behind(`&amount_user=${anna.id}`, 11)).list ?? []
  expect(day?.list).toContainEqual(expect.objectContaining({ amount: 100, user_name: '安娜' }))
  for (const both of [-1, -2])
    expect(await behind(`&amount_user=${both}`)).toMatchObject({ total_amount: 300 })
  expect(await behind('&amount_user=987')).toBeNull()
})

test('the bills of a category in a year come in pages of whole days, those of a week at once', async () => {
  const { anna, ben } = await server.aPair()
  for (const date of ['2024-12-31', '2024-12-30', '2024-06-15', '2024-06-09', '2024-01-01', '2023-12-31'])
    await anna.send('POST', '/api/flows', aBill({ date, amount: 100 }))
  const { db } = server.services
  const busy = db.selectFrom('bill').selectAll().where('day', '=', '2024-12-30').orderBy('id', 'desc')
  const { id: _, ...bill } = await busy.executeTakeFirstOrThrow()
  await db
    .insertInto('bill')
    .values(Array.from({ length: 99 }, (_, index) => ({ ...bill, request_id: String(index) })))
    .execute()
  const page = async (query: string) => {
    const path = `/api/flows/type?type_name=${encodeURIComponent('餐饮')}&flow_type=expense&${query}`
    const { data } = await ben.send<FlowPageModel>('GET', path)
    if (!data) return null
    const days = data.list?.map(({ date, list }) => [date.slice(5), list?.length])
    return [data.total_count, data.total_amount, data.next_date, days]
  }
  const year = [104, 10_400]
  expect(await page('year=2024')).toEqual([
    ...year,
    '2024-06-15',
    [
      ['12-31', 1],
      ['12-30', 100],
    ],
  ])
  expect(await page('year=2024&start_date=2024-06-10&end_date=2024-06-15')).toEqual([
    ...year,
    '2024-06-09',
    [['06-15', 1]],
  ])
  expect(await page('year=2024&start_date=2024-01-01&end_date=2024-01-01')).toEqual([
    ...year,
    '',
    [['01-01', 1]],
  ])
  expect(await page('week_start=2024-06-10&week_end=2024-06-16')).toEqual([1, 100, '', [['06-15', 1]]])
  expect(await page('week_start=2024-06-16&week_end=2024-06-10')).toBeNull()
  expect(await page('year=2024&month=13')).toBeNull()
  expect(await page('year=2024&start_date=2024-06-10&end_date=2024-06-09')).toBeNull()
})
