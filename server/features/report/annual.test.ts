import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ScopeAmountsModel } from '../../../shared/records/billLists'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const yearOf = async (person: Person, year: number) =>
  (await person.send<ScopeAmountsModel>('GET', `/api/flows/annual?year=${year}`)).data

test('a year has the twelve months of the calendar, on whatever day those of the book begin, from the side of the caller', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('PUT', '/api/settings/start-day', { start_day: 28 })
  for (const bill of [
    { date: '2023-12-31', amount: 1 },
    { date: '2024-01-01', amount: 20, amount_user: anna.id },
    { date: '2024-02-01', amount: 300, amount_user: ben.id },
    { date: '2024-12-31', amount: 4000, flow_type: 'income', amount_type: '工资' },
    { date: '2025-01-01', amount: 50_000 },
  ])
    await anna.send('POST', '/api/flows', aBill(bill))
  const year = await yearOf(ben, 2024)
  expect(year.all).toMatchObject({ expense: 320, income: 4000, store: 0, remain: 3680 })
  expect(year.all.list?.map(({ month }) => month)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12])
  expect(year.all.list?.map(({ remain }) => remain)).toEqual([-20, -300, 0, 0, 0, 0, 0, 0, 0, 0, 0, 4000])
  expect([year.self.expense, year.other.expense, year.both.income]).toEqual([300, 20, 4000])
  expect((await yearOf(anna, 2024)).self).toEqual(year.other)

  const stranger = await server.aPerson()
  expect((await yearOf(stranger, 2024)).all).toMatchObject({ expense: 0, list: { length: 12 } })
  expect((await anna.send('GET', '/api/flows/annual?year=soon')).code).toBe(400)
})
