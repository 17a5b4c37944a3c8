import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../../shared/dates'
import type { FlowSearchResultModel } from '../../../../shared/records/bill'
import type { ScheduledBillListReply, ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { everyMinute } from '../../../core/everyMinute'
import { aBill, type Person, startTestServer, type TestServer } from '../../../testing'
import { createPair, endPair } from '../../match/store'
import { bookDueRules } from './booking'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())

function aRule(changes: Record<string, unknown> = {}) {
  const { date: _, flow_time: __, ...values } = aBill({ remark: '豆浆' })
  const rule = { method: 'daily', period: 'daily_every', start_time: today, end_time: '', forever: true }
  return { ...values, ...rule, ...changes }
}

const book = (day: string) => server.due(bookDueRules, day)

/** Day and amount of the bills that were booked. */
async function booked(person: Person) {
  const search = { keyword: '豆浆', page: 1, page_size: 3000 }
  const { data } = await person.send<FlowSearchResultModel>('POST', '/api/flows/search', search)
  return data.list.flatMap(({ list }) => (list ?? []).map((bill) => [bill.datetime, bill.amount, bill.id]))
}

test('a rule books today at once, later days once each, and a change counts from tomorrow', async () => {
  const { anna, ben } = await server.aPair()
  const { data: rule } = await anna.send<ScheduledBillModel>('POST', '/api/regular', aRule())
  const [first] = await booked(ben)
  expect(first).toEqual([today, 1250, expect.any(Number)])
  expect((await ben.send('GET', `/api/flows/${first?.[2]}`)).data).toMatchObject({
    regular: true,
    action_uid: anna.id,
  })

  const path = `/api/regular/${rule.id}`
  const { data: loaded } = await anna.send<ScheduledBillModel>('GET', path)
  expect(loaded).toMatchObject({ forever: true, end_time: '', start_time: today, amount_type: '餐饮' })
  expect((await anna.send('PUT', path, { ...loaded, amount: 300 })).code).toBe(200)
  for (const _ of [1, 2]) await book(addDays(today, 2))
  expect((await booked(ben)).map(([day, amount]) => [day, amount])).toEqual([
    [addDays(today, 2), 300],
    [addDays(today, 1), 300],
    [today, 1250],
  ])

  await anna.send('DELETE', `/api/flows/${first?.[2]}`)
  await book(addDays(today, 2))
  expect(await booked(ben)).toHaveLength(2)
  await anna.send('DELETE', path)
  await book(addDays(today, 9))
  expect(await booked(ben)).toHaveLength(2)
})

test('a rule that is sent again books once, and its correction takes back what it booked', async () => {
  const { anna, ben } = await server.aPair()
  const id = { 'X-Request-ID': 'rule' }
  for (const amount of [800, 800, 900]) {
    expect((await anna.send('POST', '/api/regular', aRule({ amount }), id)).code).toBe(200)
  }
  expect(await booked(ben)).toEqual([[today, 900, expect.any(Number)]])
  const { data } = await anna.send<ScheduledBillListReply>('GET', '/api/regulars?page=1')
  expect(data.in_progress).toMatchObject([{ amount: 900 }])
})

test('what a rule owes when it is changed or deleted is booked as it was', async () => {
  const person = await server.aPerson()
  const { data: rule } = await person.send<ScheduledBillModel>('POST', '/api/regular', aRule())
  const path = `/api/regular/${rule.id}`
  const days = [0, 1, 2].map((count) => addDays(today, count))
  vi.setSystemTime(`${days[1]}T07:00:00`)
  await person.send('PUT', path, { ...rule, amount: 300 })
  vi.setSystemTime(`${days[2]}T07:00:00`)
  await person.send('DELETE', path)
  vi.useRealTimers()
  expect((await booked(person)).map(([, amount]) => amount)).toEqual([300, 1250, 1250])
})

test('a monthly payment that is moved to the next day comes once a month, unless its bill was deleted', async () => {
  const person = await server.aPerson()
  const [dateOfToday, dateOfTomorrow] = [0, 1].map((days) => String(Number(addDays(today, days).slice(8))))
  const paidDays = async () => (await booked(person)).map(([day]) => day)
  for (const isDeleted of [false, true]) {
    const monthly = aRule({ method: 'monthly', period: dateOfToday })
    const { data: rule } = await person.send<ScheduledBillModel>('POST', '/api/regular', monthly)
    const path = `/api/regular/${rule.id}`
    const [first] = await booked(person)
    if (isDeleted) await person.send('DELETE', `/api/flows/${first?.[2]}`)
    await person.send('PUT', path, { ...rule, period: dateOfTomorrow })
    await book(addDays(today, 1))
    expect(await paidDays()).toEqual([addDays(today, Number(isDeleted))])
    await book(addDays(today, 40))
    expect(await paidDays()).toHaveLength(2)
    await person.send('DELETE', path)
    for (const [, , id] of await booked(person)) await person.send('DELETE', `/api/flows/${id}`)
  }
})

test('a payment that is moved, and then made a daily one, comes from the next day on', async () => {
  const person = await server.aPerson()
  const [dateOfToday, dateOfTomorrow] = [0, 1].map((days) => String(Number(addDays(today, days).slice(8))))
  const monthly = aRule({ method: 'monthly', period: dateOfToday })
  const { data: rule } = await person.send<ScheduledBillModel>('POST', '/api/regular', monthly)
  for (const change of [{ period: dateOfTomorrow }, { method: 'daily', period: 'daily_every' }])
    await person.send('PUT', `/api/regular/${rule.id}`, { ...rule, ...change })
  for (const days of [1, 2]) await book(addDays(today, days))
  expect(await booked(person)).toHaveLength(3)
})

test('a machine that has slept over midnight books within a minute', async () => {
  const person = await server.aPerson()
  await person.send('POST', '/api/regular', aRule())
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  await everyMinute(server.api, 'booking', bookDueRules)
  vi.setSystemTime(`${addDays(today, 1)}T07:00:00`)
  vi.advanceTimersByTime(60_000)
  await vi.waitFor(async () => expect(await booked(person)).toHaveLength(2))
  vi.useRealTimers()
})

test('however many rules are due on the same day, each is looked at', async () => {
  const person = await server.aPerson()
  await person.send('POST', '/api/regular', aRule({ method: 'monthly', period: 'monthly_end' }))
  const { db } = server.services
  const ofPerson = db.selectFrom('regular_rule').selectAll().where('author_id', '=', person.id)
  const { id: _, ...rule } = await ofPerson.executeTakeFirstOrThrow()
  const others = Array.from({ length: 1100 }, () => ({ ...rule, end_day: null, next_day: today }))
  for (const some of [others.slice(0, 550), others.slice(550)])
    await db.insertInto('regular_rule').values(some).execute()
  await book(today)
  const next = await ofPerson.clearSelect().select('next_day').distinct().execute()
  expect(next).toEqual([{ next_day: addDays(today, 1) }])
})

test('no id that a caller chooses keeps a rule from booking', async () => {
  const stranger = await server.aPerson()
  const { data: rule } = await stranger.send<ScheduledBillModel>('POST', '/api/regular', aRule())
  const headers = { 'X-Request-ID': `regular ${rule.id} ${addDays(today, 1)}` }
  await stranger.send('POST', '/api/flows', aBill(), headers)
  await book(addDays(today, 1))
  expect(await booked(stranger)).toHaveLength(2)
})

test('a rule catches up from its first day to its last, and then counts as finished', async () => {
  const person = await server.aPerson()
  const ended = aRule({ start_time: addDays(today, -5), end_time: addDays(today, -3), forever: false })
  await person.send('POST', '/api/regular', ended)
  await person.send('POST', '/api/regular', aRule({ start_time: addDays(today, 1) }))
  expect((await booked(person)).map(([day]) => day)).toEqual([-3, -4, -5].map((days) => addDays(today, days)))
  const pages = [1, 2].map((page) =>
    person.send<ScheduledBillListReply>('GET', `/api/regulars?page=${page}&page_size=1`),
  )
  const [first, second] = await Promise.all(pages)
  expect(first?.data).toMatchObject({ in_progress: [{ forever: true }], finished: [], has_next: true })
  expect(second?.data).toMatchObject({ in_progress: [], finished: [{ forever: false }], has_next: false })
})

test('a rule from before a match joins its book and goes on alone after it; one that was made there ends', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/regular', aRule())
  const pair = await server.api.change((change) => createPair(change, anna.id, ben.id))
  await book(addDays(today, 1))
  expect(await booked(ben)).toHaveLength(2)
  await anna.send('POST', '/api/regular', aRule({ start_time: addDays(today, 2) }))
  await server.api.change((change) => endPair(change, pair))
  await book(addDays(today, 2))
  expect(await booked(anna)).toEqual([[addDays(today, 2), 1250, expect.any(Number)]])
})

test('a rule belongs to whoever made it, the partner can not touch it', async () => {
  const { anna, ben } = await server.aPair()
  const { data: rule } = await anna.send<ScheduledBillModel>('POST', '/api/regular', aRule())
  const path = `/api/regular/${rule.id}`
  for (const [method, body] of [['GET'], ['PUT', aRule({ amount: 1 })], ['DELETE']] as const) {
    expect(await ben.send(method, path, body)).toMatchObject({ code: 404, msg: '定时记账不存在!' })
  }
  expect((await ben.send<ScheduledBillListReply>('GET', '/api/regulars?page=1')).data.in_progress).toEqual([])
  expect((await anna.send('GET', path)).data).toEqual(rule)
})

test.each([
  [{ method: 'yearly' }, '重复方式不正确'],
  [{ method: 'monthly', period: '32' }, '重复周期不正确'],
  [{ amount: '12' }, '金额不正确'],
  [{ amount_user: 999_999 }, '账单归属不正确'],
  [{ start_time: '2026-02-30' }, '日期不正确'],
  [{ start_time: '1990-01-01' }, '开始日期不正确'],
  [{ forever: false }, '定期结束需要选择结束时间哦～'],
])('a rule with %o is refused', async (change, msg) => {
  const person = await server.aPerson()
  expect(await person.send('POST', '/api/regular', aRule(change))).toEqual({ code: 400, data: null, msg })
})
