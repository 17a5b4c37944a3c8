import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { JsonObject } from '../../../shared/json'
import { bookMonthOfDay } from '../../../shared/months'
import { MonthSummaryModel } from '../../../shared/records/bill'
import { aBill, nextCommand, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

interface Shown {
  id: number
  amount: number
}

test('a month sums by owner, and by day with the newest first', async () => {
  const { anna, ben } = await server.aPair()
  const bills = [
    { amount: 1250, amount_user: anna.id },
    { amount: 300, amount_user: ben.id, date: '2026-12-06' },
    { amount: 1000, amount_user: 0, date: '2026-12-06', flow_time: '2026-12-06 20:00' },
    { amount: 5000, amount_user: anna.id, flow_type: 'income', amount_type: '工资' },
    { amount: 7777, date: '2026-11-30' },
  ]
  for (const bill of bills) expect((await anna.send('POST', '/api/flows', aBill(bill))).code).toBe(200)

  const { data } = await ben.send<JsonObject>('GET', '/api/flows?year=2026&month=12&os=web')
  expect(MonthSummaryModel.fromJson(data)).toMatchObject({
    total_expense: 2550,
    total_income: 5000,
    remain: 2450,
    self_expense: 300,
    self_remain: -300,
    ta_expense: 1250,
    ta_income: 5000,
    ta_remain: 3750,
    list: [
      {
        date: '2026-12-06',
        expense: 1300,
        income: 0,
        list: [{ amount: 1000, amount_user: null }, { amount: 300 }],
      },
      { date: '2026-12-05', expense: 1250, income: 5000 },
    ],
  })
  expect((await ben.send('GET', '/api/flows/count')).data).toEqual({ count: 5 })
})

test('the home page opens the month of the newest bill, but of none that is entered ahead', async () => {
  const { anna, ben } = await server.aPair()
  const today = formatDate(new Date())
  const opened = async (newBill: string) => {
    await anna.send('POST', '/api/flows', aBill({ date: newBill }))
    return (await ben.send('GET', '/api/flows/latest')).data
  }
  const [ahead, past] = [addDays(today, 366), addDays(today, -40)]
  expect(await opened(ahead)).toEqual(bookMonthOfDay(today, 1))
  expect(await opened(past)).toEqual(bookMonthOfDay(past, 1))
  expect(await opened(today)).toEqual(bookMonthOfDay(today, 1))
})

test('a repeated call makes one bill; changes and deletions reach the partner', async () => {
  const { anna, ben } = await server.aPair()
  const { lines, close } = await ben.openChat()

  const id = { 'X-Request-ID': 'draft-1' }
  const picture = `${server.address}/files/b.png`
  const images = [picture, '/tmp/x', 'http://', 'https://elsewhere.test/files/b.png']
  const first = await anna.send<Shown>('POST', '/api/flows', aBill({ images, auto: true }), id)
  expect(first.data).toMatchObject({ action_uid: anna.id, images: [picture], comments: [] })
  expect(await nextCommand(lines)).toMatchObject({ type: 4, data: { flow_id: first.data.id } })
  // The answer was lost, and the amount corrected before the next tap.
  const again = await anna.send<Shown>('POST', '/api/flows', aBill({ amount: 20_000, auto: true }), id)
  expect(again.data).toMatchObject({ id: first.data.id, amount: 20_000 })
  expect(await nextCommand(lines)).toMatchObject({ type: 4, data: { flow_id: first.data.id } })

  const path = `/api/flows/${first.data.id}`
  await ben.send('PUT', path, aBill({ amount: 1, amount_user: ben.id }))
  const { data } = await anna.send<{ list: { list: Shown[] }[] }>('GET', '/api/flows?year=2026&month=12')
  // Who corrects a bill hasn't recorded it.
  expect(data.list[0]?.list).toMatchObject([{ amount: 1, action_uid: anna.id, auto: true }])

  await anna.send('DELETE', path)
  expect(await nextCommand(lines)).toMatchObject({ type: 4, data: { flow_id: first.data.id } })
  expect(await anna.send('DELETE', path)).toEqual({ code: 404, data: null, msg: '账单不存在!' })
  close()
})

test('whoever hasn’t heard that a bill was saved can ask', async () => {
  const { anna, ben } = await server.aPair()
  const { data } = await anna.send<Shown>('POST', '/api/flows', aBill(), { 'X-Request-ID': 'first' })
  const saved = async (person: Person, id: string) =>
    (await person.send('GET', `/api/flows/saved?request_id=${id}`)).data
  expect(await saved(anna, 'first')).toMatchObject({ is_saved: true, bill: { id: data.id, amount: 1250 } })
  for (const [person, id] of [
    [anna, 'firs'],
    [ben, 'first'],
  ] as const)
    expect(await saved(person, id)).toEqual({ is_saved: false, bill: null })
  await ben.send('DELETE', `/api/flows/${data.id}`)
  expect(await saved(anna, 'first')).toEqual({ is_saved: true, bill: null })
})

test('a call that comes again does nothing twice and undoes nothing', async () => {
  const { anna, ben } = await server.aPair()
  const month = async () => {
    const { data } = await ben.send<{ list: { list: Shown[] }[] }>('GET', '/api/flows?year=2026&month=12')
    return data.list.flatMap(({ list }) => list.map(({ amount }) => amount))
  }
  const draft = { 'X-Request-ID': 'draft' }
  const { data: bill } = await anna.send<Shown>('POST', '/api/flows', aBill({ amount: 5000 }), draft)
  const path = `/api/flows/${bill.id}`
  await ben.send('PUT', path, aBill({ amount: 500 }))

  const again = await anna.send<Shown>('POST', '/api/flows', aBill({ amount: 5000 }), draft)
  expect(again).toMatchObject({ code: 200, data: { id: bill.id, amount: 500 } })
  const corrected = await anna.send('POST', '/api/flows', aBill({ amount: 5001 }), draft)
  expect(corrected).toMatchObject({ code: 400, msg: '对方刚刚修改了这笔账单，请到账单里查看' })
  expect(await month()).toEqual([500])

  // A browser sends it again by itself, after the partner has changed the bill once more.
  const change = { 'X-Request-ID': 'change' }
  await anna.send('PUT', path, aBill({ amount: 600 }), change)
  await ben.send('PUT', path, aBill({ amount: 700 }))
  expect(await anna.send('PUT', path, aBill({ amount: 600 }), change)).toMatchObject({
    data: { amount: 700 },
  })

  const deletion = { 'X-Request-ID': 'deletion' }
  for (const _ of [1, 2]) expect((await ben.send('DELETE', path, undefined, deletion)).code).toBe(200)
  expect((await anna.send('POST', '/api/flows', aBill({ amount: 5000 }), draft)).code).toBe(404)
  expect(await month()).toEqual([])
})

test('a save changes only what was touched', async () => {
  const { anna, ben } = await server.aPair()
  const { data: bill } = await anna.send<Shown>('POST', '/api/flows', aBill({ remark: '午饭' }))
  const path = `/api/flows/${bill.id}`
  await anna.send('PUT', path, aBill({ amount: 9900, remark: '午饭', changed: ['amount'] }))
  const old = aBill({ amount_user: ben.id, amount: 1250, remark: '午饭', changed: ['amount_user'] })
  expect((await ben.send('PUT', path, old)).data).toMatchObject({ amount: 9900, amount_user: ben.id })
})

test('a call from a former book changes nothing in the new one', async () => {
  const { anna, ben } = await server.aPair()
  const draft = { 'X-Request-ID': 'draft' }
  await anna.send('POST', '/api/flows', aBill(), draft)
  await anna.send('DELETE', '/api/match')
  const { code } = (await server.aPerson().then((next) => next.send('GET', '/api/match/code'))).data
  expect((await anna.send('POST', '/api/match', { code })).code).toBe(200)

  for (const amount of [1250, 9]) {
    expect((await anna.send('POST', '/api/flows', aBill({ amount }), draft)).code).toBe(404)
  }
  expect((await anna.send('GET', '/api/flows?year=2026&month=12')).data).toMatchObject({ list: [] })
  expect((await ben.send('GET', '/api/flows?year=2026&month=12')).data).toMatchObject({ list: [] })
})

test('each phone finds uploaded pictures where it finds the server', async () => {
  const { anna, ben } = await server.aPair()
  const images = [`${server.address}/files/fenmo/a.png`]
  const { data } = await anna.send<Shown>('POST', '/api/flows', aBill({ images }))
  await anna.send('PATCH', '/api/user/profile', { avatar: `${server.address}/fenmo/cover/2.png` })
  const address = `http://localhost:${server.port}`
  const headers = { Authorization: `Bearer ${ben.token}` }
  const seenByBen = async (path: string) => (await fetch(address + path, { headers })).json()
  expect(await seenByBen(`/api/flows/${data.id}`)).toMatchObject({
    data: { images: [`${address}/files/fenmo/a.png`] },
  })
  expect(await seenByBen('/api/user/profile')).toMatchObject({
    data: { ta: { avatar: `${address}/fenmo/cover/2.png` } },
  })
})

test('a picture on another server stays with the bill that has it already', async () => {
  const { anna, ben } = await server.aPair()
  const { data } = await anna.send<Shown>('POST', '/api/flows', aBill())
  const [old, added] = ['https://a.test/old.png', `${server.address}/files/new.png`]
  await server.services.db
    .updateTable('bill')
    .set({ images: JSON.stringify([old]) })
    .where('id', '=', data.id)
    .execute()
  const images = [old, added, 'https://a.test/new.png']
  const saved = await ben.send('PUT', `/api/flows/${data.id}`, aBill({ images }))
  expect(saved.data).toMatchObject({ images: [old, added] })
})

test('a bill keeps the place where it was entered', async () => {
  const { anna, ben } = await server.aPair()
  const { data } = await anna.send<Shown>('POST', '/api/flows', aBill({ lat: 31, lng: 121.5 }))
  await ben.send('PUT', `/api/flows/${data.id}`, aBill({ lat: 1, lng: 2 }))
  const bill = server.services.db.selectFrom('bill').select(['lat', 'lng']).where('id', '=', data.id)
  expect(await bill.execute()).toEqual([{ lat: 31, lng: 121.5 }])
})

test('nobody reaches the bills of another pair', async () => {
  const { anna } = await server.aPair()
  const stranger = await server.aPerson()
  const { data: bill } = await anna.send<Shown>('POST', '/api/flows', aBill())
  const path = `/api/flows/${bill.id}`
  expect((await stranger.send('PUT', path, aBill({ amount: 1 }))).code).toBe(404)
  expect((await stranger.send('DELETE', path)).code).toBe(404)
  expect((await stranger.send('GET', '/api/flows?year=2026&month=12')).data).toMatchObject({ list: [] })
  expect((await anna.send('GET', '/api/flows?year=2026&month=12')).data).toMatchObject({
    total_expense: 1250,
  })
})

test.each([
  [{ amount: -1 }, '金额必须大于等于 0 哦~'],
  [{ amount: 1.5 }, '金额不正确'],
  [{ amount: '12' }, '金额不正确'],
  [{ amount_user: 999_999 }, '账单归属不正确'],
  [{ flow_type: 'gift' }, '账单类型不正确'],
  [{ date: '2026-02-30' }, '账单日期不正确'],
  [{ date: '9999-12-01' }, '账单日期不正确'],
  [{ date: ' 2026-12-05' }, '账单日期不正确'],
  [{ flow_time: `2026-12-05 09:07:00.${'0'.repeat(20)}` }, '账单日期不正确'],
  [{ images: 'x' }, '请求内容不正确'],
  [{ images: [`https://a.test/${'a'.repeat(1000)}`] }, '文字过长'],
  [{ images: Array(21).fill('https://a.test/a.png') }, '图片过多'],
  [{ amount_type: '' }, '请选择类别'],
])('%o is refused', async (change, msg) => {
  const person = await server.aPerson()
  expect(await person.send('POST', '/api/flows', aBill(change))).toEqual({ code: 400, data: null, msg })
})
