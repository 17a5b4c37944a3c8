import { afterAll, beforeAll, expect, test } from 'vitest'
import { aBill, startTestServer, type TestServer } from '../../testing'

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

  const { data } = await ben.send('GET', '/api/flows?year=2026&month=12&os=web')
  expect(data).toMatchObject({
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
  expect((await ben.send('GET', '/api/flows/latest')).data).toEqual({ year: 2026, month: 12 })
})

test('a repeated call makes one bill; changes and deletions reach the partner', async () => {
  const { anna, ben } = await server.aPair()
  const live = await fetch(`${server.address}/live`, { headers: { Authorization: `Bearer ${ben.token}` } })
  const reader = live.body?.pipeThrough(new TextDecoderStream()).getReader()
  const nextType = async () => JSON.parse(JSON.parse((await reader?.read())?.value ?? '').text)
  expect(JSON.parse((await reader?.read())?.value ?? '')).toMatchObject({ newest: 0 })

  const id = { 'X-Request-ID': 'draft-1' }
  const first = await anna.send<Shown>(
    'POST',
    '/api/flows',
    aBill({ images: ['https://a/b.png', '/tmp/x', 'http://'] }),
    id,
  )
  expect(first.data).toMatchObject({ action_uid: anna.id, images: ['https://a/b.png'], comments: [] })
  expect(await nextType()).toMatchObject({ type: 4, data: { flow_id: first.data.id } })
  // The answer was lost, and the amount corrected before the next tap.
  const again = await anna.send<Shown>('POST', '/api/flows', aBill({ amount: 20_000 }), id)
  expect(again.data).toMatchObject({ id: first.data.id, amount: 20_000 })
  expect(await nextType()).toMatchObject({ type: 4, data: { flow_id: first.data.id } })

  const path = `/api/flows/${first.data.id}`
  await ben.send('PUT', path, aBill({ amount: 1, amount_user: ben.id }))
  const { data } = await anna.send<{ list: { list: Shown[] }[] }>('GET', '/api/flows?year=2026&month=12')
  expect(data.list[0]?.list).toMatchObject([{ amount: 1, action_uid: ben.id }])

  await anna.send('DELETE', path)
  expect(await nextType()).toMatchObject({ type: 4, data: { flow_id: first.data.id } })
  expect(await anna.send('DELETE', path)).toEqual({ code: 404, data: null, msg: '账单不存在!' })
  await reader?.cancel()
})

test('each phone finds uploaded pictures where it finds the server', async () => {
  const { anna, ben } = await server.aPair()
  const images = [`${server.address}/files/fenmo/a.png`, 'https://a.test/files/b.png']
  const { data } = await anna.send<Shown>('POST', '/api/flows', aBill({ images }))
  const address = `http://localhost:${server.port}`
  const reply = await fetch(`${address}/api/flows/${data.id}`, {
    headers: { Authorization: `Bearer ${ben.token}` },
  })
  expect(await reply.json()).toMatchObject({
    data: { images: [`${address}/files/fenmo/a.png`, 'https://a.test/files/b.png'] },
  })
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
  [{ images: 'x' }, '请求内容不正确'],
  [{ amount_type: '' }, '请选择类别'],
])('%o is refused', async (change, msg) => {
  const person = await server.aPerson()
  expect(await person.send('POST', '/api/flows', aBill(change))).toEqual({ code: 400, data: null, msg })
})
