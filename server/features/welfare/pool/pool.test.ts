import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../../testing'
import { sharesOf } from './rules'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
/** Only the clock of the server: calls still travel. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  pass(1000 * day)
})
afterEach(() => void vi.useRealTimers())

const second = 1000
const day = 86_400 * second
const pass = (ms: number) => void vi.setSystemTime(Date.now() + ms)

interface Home {
  cash: number
  total_cash: number
  cash_pool?: Record<string, unknown> & {
    id: number
    total: number
    ranks: { rank: number; amount: number }[]
  }
}
const homeOf = async (person: Person) => (await person.send<Home>('GET', '/api/reward/v2/homepage')).data
const poolOf = async (person: Person) => (await homeOf(person)).cash_pool
const task = (person: Person, poolId = 0, headers = {}) =>
  person.send('POST', `/api/reward/v2/task/${poolId}`, {}, headers)
const earned = async (person: Person, poolId = 0) =>
  (await person.send<{ amount: number }>('GET', `/api/reward/v2/cash/earning/${poolId}`)).data.amount
const history = async (person: Person) =>
  (await person.send<{ list: Record<string, unknown>[] }>('GET', '/api/reward/v2/cash/records')).data.list

/** Each counts so many tasks, one after the other. */
async function doTasks(poolId: number, ...done: [Person, number][]) {
  for (const [person, count] of done)
    for (let at = 0; at < count; at++) {
      pass(4 * second)
      expect((await task(person, poolId)).code).toBe(200)
    }
}

test.each([
  [0, 3, [0, 0, 0]],
  [100, 0, []],
  [1, 1, [1]],
  [600, 3, [300, 200, 100]],
  [1000, 3, [501, 333, 166]],
])('a pool of %i cents for %i people is given away to the last cent: %j', (total, people, shares) => {
  expect(sharesOf(total, people)).toEqual(shares)
})

test('a period ends by the clock, pays each share once, and is told of once', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const { id = 0, total = 0 } = (await poolOf(anna)) ?? {}
  expect(await poolOf(anna)).toMatchObject({ self_rank: 0, view_count: 0, countdown: 6 * 86_400, ranks: [] })
  await doTasks(id, [ben, 1], [anna, 2], [carl, 1])
  expect(await poolOf(carl)).toMatchObject({
    total: total + 20,
    view_count: 1,
    self_rank: 3,
    ranks: [
      { rank: 1, user_id: 0, nickname: expect.stringMatching(/^啾\*{4}\d$/), is_self: false },
      { rank: 2, user_id: 0 },
      { rank: 3, user_id: carl.id, is_self: true },
    ],
  })
  const estimates = (await poolOf(anna))?.ranks.map(({ amount }) => amount) ?? []

  expect(await earned(anna, id)).toBe(0)
  pass(6 * day)
  expect((await anna.send('GET', '/api/reward/homepage')).data).toMatchObject({ cash: estimates[0] })
  expect((await task(anna, id)).code).not.toBe(200)
  const [annas, bens, carls] = await Promise.all([anna, ben, carl].map(homeOf))
  expect(annas).not.toHaveProperty('cash_pool')
  expect([annas, bens, carls].map((home) => home?.cash)).toEqual(estimates)
  expect(estimates.reduce((sum, share) => sum + share)).toBe(total + 20)
  const ask = { 'X-Request-ID': 'the answer gets lost' }
  const earning = `/api/reward/v2/cash/earning/${id}`
  for (const _ of [1, 2])
    expect((await anna.send('GET', earning, undefined, ask)).data).toMatchObject({ amount: estimates[0] })
  expect([await earned(anna, id), await earned(ben, id)]).toEqual([0, estimates[1]])
  expect(await history(ben)).toMatchObject([
    { pool_id: id, total_cash: total + 20, most_cash: estimates[0], self_cash: estimates[1] },
  ])

  pass(day)
  expect(await poolOf(anna)).toMatchObject({ id: id + 1, total, view_count: 0 })
  expect((await homeOf(anna)).total_cash).toBe(estimates[0])
})

test('people do so many tasks a day, and no video pays twice', async () => {
  const anna = await server.aPerson()
  const { id = 0 } = (await poolOf(anna)) ?? {}
  await doTasks(id, [anna, 1])
  expect((await anna.send('PUT', '/api/reward/task/1')).msg).toBe('操作太快啦，请稍后再试~')
  await doTasks(id, [anna, 9])
  pass(4 * second)
  expect((await task(anna, id)).msg).toBe('今天的任务已经完成啦，明天再来吧~')
  expect((await anna.send('PUT', '/api/reward/task/1')).code).toBe(200)
  pass(day)
  await doTasks(id, [anna, 1])
})

test('what is no task of the running period changes nothing', async () => {
  const anna = await server.aPerson()
  const { id = 0, total = 0 } = (await poolOf(anna)) ?? {}
  const sent = { 'X-Request-ID': 'sent twice' }
  for (const _ of [1, 2]) expect((await task(anna, id, sent)).code).toBe(200)
  pass(2 * second)
  expect((await task(anna, id)).code).not.toBe(200)
  pass(2 * second)
  for (const other of [0, id - 1, id + 1]) expect((await task(anna, other)).code).not.toBe(200)
  expect(await poolOf(anna)).toMatchObject({ total: total + 5, view_count: 1 })
})

test('the next step is whatever gains more; the first three and both neighbours show', async () => {
  const people = await Promise.all(Array.from({ length: 8 }, () => server.aPerson()))
  const [first] = people as [Person]
  pass(20 * day)
  const { id = 0 } = (await poolOf(first)) ?? {}
  await doTasks(id, ...people.map((person, index): [Person, number] => [person, index < 4 ? 6 : 1]))
  const placesOf = async (person?: Person) =>
    (person && (await poolOf(person)))?.ranks.map(({ rank }) => rank)
  expect(await placesOf(people[0])).toEqual([1, 2, 3])
  expect(await placesOf(people[6])).toEqual([1, 2, 3, 6, 7, 8])
  expect(await placesOf(people[7])).toEqual([1, 2, 3, 7, 8])
  expect(await placesOf(await server.aPerson())).toEqual([1, 2, 3])
  // Three tasks lead past the three others with one task, but not to those with six.
  expect(await poolOf(people[7] as Person)).toMatchObject({ next_type: 'task' })
  expect(await poolOf(people[4] as Person)).toMatchObject({ next_type: 'rank' })
})

test('a closed account leaves the running period with what it has added; the sums of those that are over stay', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  pass(40 * day)
  const { id = 0, total = 0 } = (await poolOf(anna)) ?? {}
  await doTasks(id, [anna, 1], [ben, 1])
  pass(7 * day)
  await doTasks(id + 1, [anna, 3], [ben, 1])
  const before = await history(ben)
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  expect(await history(ben)).toEqual(before)
  expect(await poolOf(ben)).toMatchObject({ total: total + 5, self_rank: 1, ranks: [{ user_id: ben.id }] })
})
