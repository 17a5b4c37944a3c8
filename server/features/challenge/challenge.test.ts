import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { addDays, parseDate } from '../../../shared/dates'
import type { BillFlowModel } from '../../../shared/records/bill'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { remind } from '../notice/reminders'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
const firstDay = '2026-05-10'
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

/** Noon of a day of the challenge. */
const dayIs = (number: number) =>
  vi.setSystemTime(parseDate(`${addDays(firstDay, number - 1)} 12`, 'yyyy-MM-dd HH') ?? 0)
const later = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)

interface Shown {
  id: number
  check_in_times: number
  current_number: number
  end_date: string
  make_up_times: number
  remain_days: number
  check_in_records: { status: number; viewed_count: number }[]
  tasks: { status: number }[]
}

/** Somebody whose challenge begins on the first day. */
async function aChallenger(person?: Person) {
  dayIs(1)
  const anna = person ?? (await server.aPerson())
  const load = async () => (await anna.send<Shown>('GET', '/api/user/member/challenge/yearly')).data
  const { id } = await load()
  const path = `/api/user/member/challenge/${id}`
  const codeOf = async (method: string, path: string, body?: unknown) =>
    (await anna.send(method, path, body)).code
  const enterBill = async () => (await anna.send<BillFlowModel>('POST', '/api/flows', aBill())).data.id
  const checkIn = () => codeOf('PUT', `${path}/task/check_in`)
  return {
    anna,
    path,
    load,
    checkIn,
    enterBill,
    completeDay: async () => {
      await checkIn()
      await enterBill()
    },
    watch: (number: unknown) => codeOf('PUT', `${path}/video/${number}`),
    makeUp: (number: unknown) => codeOf('PUT', `${path}/number/${number}`),
    receive: (...numbers: unknown[]) =>
      codeOf('POST', '/api/user/member/challenge/receive', { challenge_id: id, numbers }),
    statuses: async (...numbers: number[]) => {
      const { check_in_records } = await load()
      return numbers.map((number) => check_in_records[number - 1]?.status)
    },
  }
}

test('a day is done by a check-in and a bill of that day, and stays done', async () => {
  const { anna, path, load, checkIn, enterBill, receive, statuses } = await aChallenger()
  expect(await load()).toMatchObject({
    check_in_times: 0,
    current_number: 1,
    end_date: '2027-05-09',
    remain_days: 364,
    tasks: [{ status: 0 }, { status: 0 }],
  })
  expect((await anna.send('PUT', `${path}/task/account`)).code).toBe(400)
  expect([await checkIn(), await receive(1)]).toEqual([200, 400])
  const bill = await enterBill()
  await anna.send('DELETE', `/api/flows/${bill}`)
  expect(await load()).toMatchObject({ check_in_times: 1, tasks: [{ status: 1 }, { status: 1 }] })
  expect(await statuses(1)).toEqual([1])

  dayIs(2)
  expect([await receive(1, 2), await statuses(1, 2)]).toEqual([400, [1, 0]])
  expect([await receive(1), await receive(1), await statuses(1, 2)]).toEqual([200, 200, [2, 0]])
  expect(await load()).toMatchObject({ check_in_times: 1, current_number: 2 })
})

test('a bill counts for the first day also when it was entered before the challenge, one of a rule never', async () => {
  dayIs(1)
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/flows', aBill())
  const rule = { ...aBill(), method: 'daily', period: 'daily_every', start_time: firstDay, forever: true }
  expect((await ben.send('POST', '/api/regular', rule)).code).toBe(200)
  const tasksOf = async (person: Person) =>
    (await (await aChallenger(person)).load()).tasks.map(({ status }) => status)
  expect([await tasksOf(anna), await tasksOf(ben)]).toEqual([
    [0, 1],
    [0, 0],
  ])
})

test('a missed day is made up by a video of its own, and each call counts once', async () => {
  const { load, completeDay, watch, makeUp, statuses } = await aChallenger()
  dayIs(4)
  await completeDay()
  expect(await makeUp(1)).toBe(400)
  expect([await watch(1), await watch(1), await watch(2)]).toEqual([200, 200, 400])
  expect([await makeUp(2), await makeUp(1), await makeUp(1), await watch(1)]).toEqual([400, 200, 200, 200])
  expect(await load()).toMatchObject({ make_up_times: 1, check_in_times: 2 })
  later(3)
  expect(await watch(2)).toBe(200)
  expect((await load()).check_in_records[1]).toEqual({ status: 0, viewed_count: 1 })
  for (const number of [0, 4, 5, 366, 'x'])
    expect([await watch(number), await makeUp(number)]).toEqual([400, 400])
  expect(await statuses(1, 2, 3, 4)).toEqual([1, 0, 0, 1])
})

test('after a year nothing new counts, and what was done can still be collected', async () => {
  const { load, checkIn, completeDay, watch, makeUp, receive, statuses } = await aChallenger()
  dayIs(365)
  expect(await load()).toMatchObject({ current_number: 365, remain_days: 0 })
  await completeDay()
  await watch(364)
  dayIs(366)
  expect(await load()).toMatchObject({ current_number: 366, remain_days: 0, tasks: [{}, {}] })
  expect([await checkIn(), await watch(1), await receive(366)]).toEqual([400, 400, 400])
  expect([await makeUp(364), await receive(364, 365)]).toEqual([200, 200])
  expect(await statuses(1, 364, 365)).toEqual([0, 2, 2])
})

test("nobody touches another person's challenge, and it goes with the account", async () => {
  const [anna, ben] = [await aChallenger(), await aChallenger()]
  await anna.completeDay()
  dayIs(3)
  for (const call of ['task/check_in', 'video/2', 'number/2'])
    expect((await ben.anna.send('PUT', `${anna.path}/${call}`)).code).toBe(404)
  const receipt = { challenge_id: (await anna.load()).id, numbers: [1] }
  expect((await ben.anna.send('POST', '/api/user/member/challenge/receive', receipt)).code).toBe(404)
  expect(await anna.statuses(1, 2, 3)).toEqual([1, 0, 0])

  await anna.anna.send('DELETE', '/api/user')
  for (const table of ['habit_challenge', 'challenge_day'] as const) {
    const rows = server.services.db.selectFrom(table).selectAll().where('user_id', '=', anna.anna.id)
    expect(await rows.execute()).toEqual([])
  }
})

test('the reminder of an open day comes once, at eight, to whoever wants it while the challenge runs', async () => {
  const [anna, ben, cleo] = [await aChallenger(), await aChallenger(), await aChallenger()]
  const wish = { enable: true, check_in_challenge: true }
  for (const { anna: person } of [anna, cleo]) await person.send('PUT', '/api/settings/notify', wish)
  await ben.anna.send('PUT', '/api/settings/notify', { enable: true })
  await cleo.completeDay()
  const remindedAt = async (number: number, time: string) => {
    const now = `${addDays(firstDay, number - 1)} ${time}`
    await server.due(remind, now)
    const pushes = await server.services.db.deleteFrom('push').returning('user_id').execute()
    return pushes.map(({ user_id }) => user_id)
  }
  expect([await remindedAt(1, '19:59'), await remindedAt(1, '20:00'), await remindedAt(1, '20:01')]).toEqual([
    [],
    [anna.anna.id],
    [],
  ])
  expect(await remindedAt(365, '20:00')).toEqual([anna.anna.id, cleo.anna.id])
  expect(await remindedAt(366, '20:00')).toEqual([])
})
