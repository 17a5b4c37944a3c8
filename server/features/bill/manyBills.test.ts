import { afterAll, beforeAll, expect, test } from 'vitest'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { endPair } from '../match/store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const december = 'start_date=2026-12-01&end_date=2026-12-31'
const december5 = 'start_date=2026-12-05&end_date=2026-12-05'

/** One bill each of Anna, of Ben and of both on 5 December, and one of Ben in November. */
async function aBookOf(anna: Person, ben: Person) {
  const bills = [
    { amount: 1, amount_user: anna.id },
    { amount: 20, amount_user: ben.id },
    { amount: 300, amount_user: -1 },
    { amount: 4000, amount_user: ben.id, date: '2026-11-30' },
  ]
  for (const bill of bills) expect((await anna.send('POST', '/api/flows', aBill(bill))).code).toBe(200)
}

async function amountsOf(person: Person): Promise<number[]> {
  const { data } = await person.send<{ list: { list: { amount: number }[] }[] }>(
    'GET',
    '/api/flows?begin=2026-11-01&end=2026-12-31&year=2026&month=12',
  )
  const { data: november } = await person.send<typeof data>('GET', '/api/flows?year=2026&month=11')
  return [...data.list, ...november.list]
    .flatMap(({ list }) => list.map(({ amount }) => amount))
    .sort((a, b) => a - b)
}

async function billMessagesTo({ id }: Person): Promise<unknown[]> {
  const rows = await server.services.db
    .selectFrom('live_message')
    .select('text')
    .where('user_id', '=', id)
    .execute()
  return rows
    .map(({ text }) => JSON.parse(text))
    .filter(({ type }) => type === 4)
    .map(({ data }) => data.flow_id)
}

const matchWith = async (person: Person, other: Person) => {
  const { code } = (await other.send<{ code: string }>('GET', '/api/match/code')).data
  expect((await person.send('POST', '/api/match', { code })).code).toBe(200)
}

test.each([
  ['of Ben', (_: Person, ben: Person) => `&amount_user=${ben.id}`, [1, 300, 4000]],
  ['that are shared', () => '&amount_user=-1', [1, 20, 4000]],
  ['of all', () => '', [4000]],
])('clearing the bills %s leaves all others', async (_, side, left) => {
  const { anna, ben } = await server.aPair()
  await aBookOf(anna, ben)
  const before = (await billMessagesTo(ben)).length
  const cleared = await anna.send('DELETE', `/api/flows/batch?${december}${side(anna, ben)}`)
  expect(cleared).toMatchObject({ code: 200, data: { count: 4 - left.length } })
  expect([await amountsOf(anna), await amountsOf(ben)]).toEqual([left, left])
  expect((await billMessagesTo(ben)).slice(before)).toEqual([0])
})

test('a clearing that nobody can have meant changes nothing', async () => {
  const { anna, ben } = await server.aPair()
  const stranger = await server.aPerson()
  await aBookOf(anna, ben)
  const other = [0, stranger.id, '', 'null', '1e0', '%201'].map((id) => `${december}&amount_user=${id}`)
  const dates = [
    '',
    'start_date=2026-12-01',
    'start_date=2026-12-31&end_date=2026-12-01',
    'start_date=2026-11-31&end_date=2026-12-01',
  ]
  for (const query of [...other, ...dates, `${december}&match_id=1`])
    expect(await anna.send('DELETE', `/api/flows/batch?${query}`)).toMatchObject({ code: 400, msg: /./ })
  expect(await stranger.send('DELETE', `/api/flows/batch?${december}`)).toMatchObject({ code: 400 })
  expect(await amountsOf(ben)).toEqual([1, 20, 300, 4000])
})

test('clearing leaves savings, frees the account, and counts once when its answer was lost', async () => {
  const { anna, ben } = await server.aPair()
  const account = { name: '现金', type_name: '现金', icon: '', balance: 10_000 }
  await anna.send('POST', '/api/asset', account)
  const balance = async () => (await anna.send<{ net_assets: number }>('GET', '/api/assets')).data.net_assets
  const { list } = (await anna.send<{ list: { id: number }[] }>('GET', '/api/assets')).data
  const { data } = await anna.send<{ id: number }>(
    'POST',
    '/api/flows',
    aBill({ amount: 400, asset_id: list[0]?.id }),
  )
  const { db } = server.services
  const saving = await db.selectFrom('bill').selectAll().where('id', '=', data.id).executeTakeFirstOrThrow()
  await db
    .insertInto('bill')
    .values({ ...saving, id: undefined, flow_type: 'store', amount: 7, asset_id: null, request_id: 'saving' })
    .execute()
  expect(await balance()).toBe(9600)

  const tap = { 'X-Request-ID': 'clearing' }
  const clear = (days: string) => anna.send('DELETE', `/api/flows/batch?${days}`, undefined, tap)
  expect((await clear(december)).data).toEqual({ count: 1 })
  expect([await balance(), await amountsOf(ben)]).toEqual([10_000, [7]])
  await ben.send('POST', '/api/flows', aBill({ amount: 55 }))
  expect((await clear(december)).data).toEqual({ count: 1 })
  expect(await amountsOf(ben)).toEqual([7, 55])
})

test('an export opens as a spreadsheet that runs nothing, and can be imported as it is', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('PATCH', '/api/user/profile', { nickname: '安娜' })
  await ben.send('PATCH', '/api/user/profile', { nickname: '=小本' })
  await aBookOf(anna, ben)
  await ben.send(
    'POST',
    '/api/flows',
    aBill({
      flow_type: 'income',
      amount_type: '工资',
      amount: 1_234_567,
      amount_user: ben.id,
      remark: '=1+1,"a"\r\nb',
      flow_time: '2026-12-05 23:00',
    }),
  )
  const ask = (days: string) =>
    fetch(`${server.address}/api/flows/export?${days}`, {
      headers: { Authorization: `Bearer ${anna.token}` },
    })
  const reply = await ask(december5)
  expect(reply.headers.get('content-type')).toContain('text/csv')
  expect(reply.headers.get('content-disposition')).toContain('filename="bills_2026-12-05_2026-12-05.csv"')
  const bytes = Buffer.from(await reply.arrayBuffer())
  expect([...bytes.subarray(0, 3)]).toEqual([0xef, 0xbb, 0xbf])
  const people = `安娜、=小本（${anna.id}、${ben.id}）`
  expect(bytes.subarray(3).toString().split('\r\n')).toEqual([
    '时间,收支类型,类别,金额,归属,账户,备注,账户归属,自己、对方',
    `2026-12-05 23:00,收入,工资,12345.67,对方,,"\t=1+1,""a"" b",,${people}`,
    `2026-12-05 09:07,支出,餐饮,3.00,共同,,,,${people}`,
    `2026-12-05 09:07,支出,餐饮,0.20,对方,,,,${people}`,
    `2026-12-05 09:07,支出,餐饮,0.01,自己,,,,${people}`,
    '',
  ])
  const body = new FormData()
  body.set('app', 'tumo')
  body.set('file', new File([bytes], 'bills.csv'))
  const headers = { Authorization: `Bearer ${ben.token}` }
  const read = await fetch(`${server.address}/api/flows/import`, { method: 'POST', headers, body })
  const { data } = await read.json()
  expect(data).toMatchObject({ expense_count: 3, expense: 321, income_count: 1, income: 1_234_567 })
  expect(data.list[0].flows[0]).toMatchObject({ amount_type: '工资', remark: '=1+1,"a" b' })
  expect(await (await ask('start_date=2020-01-01&end_date=2020-01-01')).text()).toMatch(/^[^\n]*\r\n$/)
})

test('bills of an earlier pairing come into the present book once, under the present partner', async () => {
  const { anna, ben } = await server.aPair()
  const chris = await server.aPerson()
  await aBookOf(anna, ben)
  await anna.send('POST', '/api/config/type', {
    flow_type: 'expense',
    name: '露营',
    icon: `${server.address}/icons/camping.svg`,
  })
  const images = [`${server.address}/files/fenmo/a.png`]
  const camping = { amount: 50_000, amount_type: '露营', amount_type_id: 0, amount_user: ben.id, images }
  const { data } = await ben.send<{ id: number }>('POST', '/api/flows', aBill(camping))
  await anna.send('POST', '/api/flows/comment', { flow_id: data.id, text: '好玩' })
  const { id: match_id } = (await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match
  const restore = (person: Person, amount_user: number | null, id = match_id) =>
    person.send<{ count: number }>('POST', '/api/flows/history', { match_id: id, amount_user })

  expect((await restore(anna, null)).code).toBe(400)
  await anna.send('DELETE', '/api/match')
  expect((await restore(anna, null)).msg).toBe('匹配搭子后才能恢复账单哦~')
  await anna.send('PATCH', '/api/user/profile', { nickname: '安安' })
  expect((await anna.send('GET', '/api/flows/history')).data).toEqual({
    histories: [
      expect.objectContaining({
        match_id,
        self_id: anna.id,
        ta_id: ben.id,
        self_count: 1,
        ta_count: 3,
        both_count: 1,
        total_count: 5,
      }),
    ],
  })
  await matchWith(anna, chris)
  for (const side of [0, chris.id]) expect((await restore(anna, side)).code).toBe(400)
  expect((await restore(chris, null)).msg).toBe('没有找到这段匹配记录')

  expect((await restore(anna, ben.id)).data).toEqual({ count: 3 })
  expect((await restore(anna, ben.id)).data).toEqual({ count: 0 })
  expect(await billMessagesTo(chris)).toEqual([0])
  expect((await restore(anna, null)).data).toEqual({ count: 2 })
  expect(await amountsOf(chris)).toEqual([1, 20, 300, 4000, 50_000])
  const { list } = (
    await chris.send<{ list: { list: Record<string, unknown>[] }[] }>('GET', '/api/flows?year=2026&month=12')
  ).data
  const copy = list.flatMap((day) => day.list).find(({ amount }) => amount === 50_000)
  expect(copy).toMatchObject({ amount_user: chris.id, amount_type: '露营', images })
  // It was none of the two.
  expect(copy).not.toHaveProperty('action_uid')
  expect(copy).not.toHaveProperty('comments')
  // Nobody has just entered it.
  expect((await anna.send('GET', '/api/flow/card')).data).toEqual({ flow_id: 0 })

  // What was cleared comes back, and a copy of a copy is the same bill.
  await anna.send('DELETE', `/api/flows/batch?${december}&amount_user=${anna.id}`)
  expect((await restore(anna, null)).data).toEqual({ count: 1 })
  const second = (await anna.send<{ match: { id: number } }>('GET', '/api/user/profile')).data.match.id
  await server.services.db.transaction().execute((change) => endPair(change, second))
  await matchWith(anna, ben)
  expect((await restore(anna, null, second)).data).toEqual({ count: 5 })
  expect((await restore(anna, null)).data).toEqual({ count: 0 })
  expect(await amountsOf(ben)).toEqual([1, 20, 300, 4000, 50_000])
})
