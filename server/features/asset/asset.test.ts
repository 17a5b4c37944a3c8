/*
 * Tests asset accounts through the HTTP routes of a real test server, and reaches into its
 * database or stores only for what no route shows or would take too long to build. Each test makes
 * its own people on the one shared server, so none depends on what another leaves behind. Most
 * open an account with 100,000, book something and compare the balance, where a default bill is an
 * expense of 1,250. The helpers read accounts and history the way the app does, so they check
 * those routes along the way.
 */
import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { closeAccount } from '../account/closeAccount'
import { createPair, endPair } from '../match/store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/**
 * A function and not a constant, because the server's address is known only after beforeAll has
 * run.
 */
const anAsset = (changes: object = {}) => ({
  id: null,
  icon: `${server.address}/icons/asset/bank-card.svg`,
  name: '工资卡',
  balance: 100_000,
  type_name: '工商银行',
  ...changes,
})

interface Shown {
  id: number
  name: string
  balance: number
}

const listOf = async (person: Person) =>
  (await person.send<{ net_assets: number; list: Shown[] }>('GET', '/api/assets')).data

/** Adds an account and gives its id. */
async function assetOf(person: Person, changes: object = {}): Promise<number> {
  expect((await person.send('POST', '/api/asset', anAsset(changes))).code).toBe(200)
  // The answer to the creation isn't used; the id comes from the list, which relies on a new
  // account standing last.
  return (await listOf(person)).list.at(-1)?.id ?? 0
}

const balancesOf = async (person: Person) => (await listOf(person)).list.map(({ balance }) => balance)
/**
 * Fixed once when the module loads, so a run across midnight would compare with the day before.
 */
const today = formatDate(new Date())

/** What the history tells of this month, the newest first: kind, amount and picture of each entry. */
async function historyOf(person: Person, id: number) {
  // Turned into numbers so that the query says month=7 and not month=07.
  const [year, month] = today.split('-').map(Number)
  type Day = { income: number; expense: number; list: Record<'transfer' | 'record', { id: number } | null>[] }
  const path = `/api/asset?id=${id}&year=${year}&month=${month}`
  const { data } = await person.send<{ list: Day[] }>('GET', path)
  return data.list
}

test('a balance follows the bills of both, and stays its owner’s when the pairing ends', async () => {
  const { anna, ben } = await server.aPair()
  const asset_id = await assetOf(anna)
  const { data: bill } = await anna.send<{ id: number }>('POST', '/api/flows', aBill({ asset_id }))
  expect(bill).toMatchObject({ asset_id, asset_name: '工资卡', asset_icon: anAsset().icon })
  // 100,000 less the 1,250 of the bill. The partner shares the bill but not the account, so his
  // list below stays empty.
  expect(await listOf(anna)).toMatchObject({ net_assets: 98_750, list: [{ id: asset_id, balance: 98_750 }] })
  expect((await anna.send('GET', '/api/asset/latest')).data).toMatchObject({ asset: { id: asset_id } })
  expect(await listOf(ben)).toEqual({ net_assets: 0, list: [] })

  const path = `/api/flows/${bill.id}`
  // The second change sends no account, but names only the amount as changed, so the bill must
  // stay on the account.
  for (const changes of [
    { amount: 2000, asset_id },
    { amount: 3000, asset_id: null, changed: ['amount'] },
  ]) {
    expect((await ben.send('PUT', path, aBill(changes))).data).toMatchObject({ asset_id })
  }
  // 100,000 − 3,000: each correction replaces the amount before it. Had they added up, the balance
  // would be lower.
  expect(await balancesOf(anna)).toEqual([97_000])
  // Turning the expense into income moves the balance by both: the 3,000 come back and 3,000 more
  // are added, from 97,000 to 103,000.
  await ben.send('PUT', path, aBill({ flow_type: 'income', amount_type: '工资', amount: 3000, asset_id }))
  expect(await balancesOf(anna)).toEqual([103_000])
  const { pair_id } = await server.services.db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', anna.id)
    .executeTakeFirstOrThrow()
  await server.api.change((change) => endPair(change, pair_id))
  expect(await balancesOf(anna)).toEqual([103_000])

  // The former partner's history keeps the name, also when she leaves for good.
  const renamed = anAsset({ name: '和小王的房子', balance: 103_000 })
  // The balance sent is the one it already has, so only the name differs.
  expect((await anna.send('PUT', `/api/asset/${asset_id}`, renamed)).code).toBe(200)
  await server.api.change((change) => closeAccount(change, anna.id))
  const left = server.services.db.selectFrom('bill').select(['asset_id', 'asset_name'])
  // Read from the table, as the owner's account is closed. The bill has lost the link but keeps
  // the name from before the renaming, which came after the pairing had ended.
  expect(await left.where('id', '=', bill.id).executeTakeFirst()).toEqual({
    asset_id: null,
    asset_name: '工资卡',
  })
})

test('whoever can’t correct a bill any more since its match has ended takes it off the own account', async () => {
  const { anna, ben } = await server.aPair()
  const asset_id = await assetOf(anna)
  const { data: bill } = await anna.send<{ id: number }>(
    'POST',
    '/api/flows',
    aBill({ asset_id, date: today }),
  )
  const path = `/api/flows/${bill.id}`
  // The partner makes the bill huge and then ends the match, which leaves the owner with 100,000 −
  // 100,000,000 = −99,900,000.
  await ben.send('PUT', path, aBill({ amount: 100_000_000, date: today, changed: ['amount'] }))
  await ben.send('DELETE', '/api/match')
  expect(await balancesOf(anna)).toEqual([-99_900_000])
  expect((await ben.send('DELETE', path)).code).toBe(404)
  // Here deleting only takes the bill off the owner's account: the balance returns to 100,000,
  // while the row and its amount remain, as the last check shows.
  expect((await anna.send('DELETE', path)).code).toBe(200)
  expect(await balancesOf(anna)).toEqual([100_000])
  const left = server.services.db.selectFrom('bill').select('amount').where('id', '=', bill.id)
  expect(await left.execute()).toEqual([{ amount: 100_000_000 }])
})

test('a bill that is entered ahead moves no balance before its day', async () => {
  const person = await server.aPerson()
  const asset_id = await assetOf(person)
  const ahead = addDays(today, 1)
  // Both the date and the time are set to tomorrow, so the bill is ahead whichever of them is
  // looked at.
  await person.send('POST', '/api/flows', aBill({ asset_id, date: ahead, flow_time: `${ahead} 09:07` }))
  expect(await balancesOf(person)).toEqual([100_000])
  // By the clock of a phone further east it has come.
  const headers = { 'X-Phone-Time': `${ahead} 00:01` }
  // The same bill now counts, 100,000 − 1,250, without anything having been written in between:
  // what is due is worked out for the time of the request.
  expect((await person.send('GET', '/api/assets', undefined, headers)).data).toMatchObject({
    net_assets: 98_750,
  })
})

test('a balance that was typed holds, whatever is entered or changed late', async () => {
  const person = await server.aPerson()
  const asset_id = await assetOf(person)
  // Books an expense so many days from today and gives its id; negative days lie in the past.
  const spend = async (days: number, amount: number, time = '00:00') => {
    const date = addDays(today, days)
    const bill = aBill({ asset_id, date, flow_time: `${date} ${time}`, amount })
    return (await person.send<{ id: number }>('POST', '/api/flows', bill)).data.id
  }
  const early = await spend(-1, 1000)
  // Late today but entered before the balance is typed, so the 50,000 below already include it.
  await spend(0, 2000, '23:59')
  await person.send('PUT', `/api/asset/${asset_id}`, anAsset({ balance: 50_000 }))
  expect(await balancesOf(person)).toEqual([50_000])
  await spend(-2, 300)
  // Together with the 300 two days ago this changes the past by both a new bill and a smaller old
  // one, 1,000 to 100. Neither may shift the typed balance.
  await person.send('PUT', `/api/flows/${early}`, aBill({ amount: 100, changed: ['amount'] }))
  expect(await balancesOf(person)).toEqual([50_000])
  // The same minute as the 2,000 above, but entered after the typing, so it does count: 50,000 −
  // 700 = 49,300.
  await spend(0, 700, '23:59')
  expect(await balancesOf(person)).toEqual([49_300])
})

test('a balance that is typed anew is an adjustment; a new name reaches the bills, and outlives the account', async () => {
  const { anna, ben } = await server.aPair()
  const asset_id = await assetOf(anna)
  const { data: bill } = await anna.send<{ id: number }>(
    'POST',
    '/api/flows',
    aBill({ asset_id, date: today }),
  )
  const icon = `${server.address}/icons/asset/cash.svg`
  await anna.send('PUT', `/api/asset/${asset_id}`, anAsset({ name: '零钱', icon, balance: 900 }))
  expect(await balancesOf(anna)).toEqual([900])
  // Newest first: the adjustment of 900 − 98,750 = −97,850, then the bill under the new name. The
  // day's expense holds only the bill's 1,250, as an adjustment is not spending.
  expect(await historyOf(anna, asset_id)).toMatchObject([
    {
      income: 0,
      expense: 1250,
      list: [
        { type: 'record', record: { amount: -97_850, from: 98_750, to: 900, icon, user_id: anna.id } },
        { type: 'flow', flow: { id: bill.id, asset_name: '零钱' } },
      ],
    },
  ])
  await anna.send('DELETE', `/api/asset/${asset_id}`)
  const path = `/api/flows/${bill.id}`
  // What the bill shows once the account is gone: no link, but the last name and picture.
  const named = { asset_id: null, asset_name: '零钱', asset_icon: icon }
  expect((await ben.send('GET', path)).data).toMatchObject(named)
  // An app that still shows the account books on none.
  expect((await anna.send('PUT', path, aBill({ asset_name: '零钱' }))).data).toMatchObject(named)
  // A new bill for the deleted account is still accepted, but has no earlier name to keep.
  expect((await anna.send('POST', '/api/flows', aBill({ asset_id }))).data).toMatchObject({ asset_name: '' })
  expect((await anna.send('GET', '/api/asset/latest')).data).toEqual({ asset: null })
})

test('without an adjustment the balance is as before it, but one that was typed later holds', async () => {
  const { anna, ben } = await server.aPair()
  const id = await assetOf(anna)
  // Two adjustments in a row: 100,000 to 150,000, then 150,000 to 80,000.
  for (const balance of [150_000, 80_000]) await anna.send('PUT', `/api/asset/${id}`, anAsset({ balance }))
  const [day] = await historyOf(anna, id)
  // The history is newest first, so the adjustment to 80,000 is the first of the two. Adjustments
  // are deleted by the same route as bills.
  const [later = '', earlier = ''] = day?.list.map(({ record }) => `/api/flows/${record?.id}`) ?? []
  expect((await ben.send('DELETE', earlier)).code).toBe(404)
  expect((await anna.send('DELETE', earlier)).code).toBe(200)
  expect(await balancesOf(anna)).toEqual([80_000])
  // With the middle step gone, the later adjustment starts from 100,000 instead of 150,000 and
  // still ends at 80,000.
  expect(await historyOf(anna, id)).toMatchObject([{ list: [{ record: { from: 100_000, to: 80_000 } }] }])
  await anna.send('DELETE', later)
  expect(await balancesOf(anna)).toEqual([100_000])
})

test('a transfer that is sent again is booked once, and no partner ever sees it', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const from_id = await assetOf(anna)
  const to_id = await assetOf(anna, {
    name: '现金',
    balance: 0,
    icon: `${server.address}/icons/asset/cash.svg`,
  })
  const transfer = { from_id, to_id, amount: 10_000, transfer_fee: 100, date: today }
  // All three calls carry one request id, as when an app tries again. The second corrects the
  // amount and the third repeats it, so one transfer of 10,000 remains.
  for (const amount of [5000, 10_000, 10_000]) {
    const id = { 'X-Request-ID': 'transfer' }
    expect((await anna.send('POST', '/api/asset/transfer', { ...transfer, amount }, id)).code).toBe(200)
  }
  // 100,000 − 10,000 − 100 of fee on one side, and 10,000 on the other, which pays no fee.
  expect(await balancesOf(anna)).toEqual([89_900, 10_000])
  // Paired only now, so the transfer is older than the match, and the checks on the partner below
  // are about what he sees as a partner.
  await server.api.change((change) => createPair(change, anna.id, ben.id))
  const [day] = await historyOf(anna, from_id)
  expect(day).toMatchObject({ income: 0, expense: 0, list: [{}, {}] })
  // The fee is an entry of its own above the transfer, and the transfer shows the picture of the
  // account on the other side.
  expect(day?.list).toMatchObject([
    { transfer: { amount: -100, remark: '手续费' } },
    { transfer: { amount: -10_000, remark: null, icon: expect.stringContaining('cash') } },
  ])
  const [entry] = (await historyOf(anna, to_id))[0]?.list ?? []
  expect(entry).toMatchObject({ transfer: { amount: 10_000, icon: expect.stringContaining('bank-card') } })

  // The id of the receiving side; it serves below for viewing and for deleting the whole transfer.
  const id = entry?.transfer?.id
  const path = `/api/flows/${id}`
  const [year, month] = today.split('-')
  const list = `/api/flows/transfer?year=${year}&month=${Number(month)}`
  expect((await anna.send('GET', path)).data).toMatchObject({
    flow_type: 'transfer',
    amount: 10_000,
    asset_name: '工资卡 → 现金',
  })
  expect((await ben.send('GET', path)).code).toBe(404)
  expect((await ben.send('GET', list)).data).toMatchObject({ list: [] })
  // Three entries for one transfer: out, in and the fee.
  expect((await anna.send('GET', list)).data).toMatchObject({ list: [{ list: [{}, {}, {}] }] })
  // The routes for bills refuse a transfer even to its owner, so that one side can't be changed or
  // deleted without the other.
  for (const [method, path, body] of [
    ['POST', '/api/flows/comment', { id, text: '好' }],
    ['POST', '/api/flows/reaction', { id, emoji: '👍' }],
    ['PUT', `/api/flows/${id}`, aBill()],
    ['DELETE', `/api/flows/${id}`],
  ] as const) {
    for (const person of [anna, ben])
      expect((await person.send(method, path, body)).code).toBeGreaterThanOrEqual(400)
  }

  // A negative amount moves money back: 89,900 + 9,900 = 99,800 and 10,000 − 9,900 = 100. It goes
  // without the earlier request id, so it is a second transfer.
  await anna.send('POST', '/api/asset/transfer', { ...transfer, amount: -9900, transfer_fee: 0 })
  expect(await balancesOf(anna)).toEqual([99_800, 100])

  // Both sides go together, and the fee with them.
  const deletion = `/api/asset/transfer/${id}`
  expect((await ben.send('DELETE', deletion)).code).toBe(404)
  expect((await anna.send('DELETE', deletion)).code).toBe(200)
  // Only the first transfer is undone, with its fee: 99,800 + 10,000 + 100 = 109,900 and 100 −
  // 10,000 = −9,900. The one that went back stays.
  expect(await balancesOf(anna)).toEqual([109_900, -9900])
})

test('bills of a scheduled rule name its account; accounts keep the order they were given', async () => {
  const { anna } = await server.aPair()
  const ids = [await assetOf(anna, { name: '一' }), await assetOf(anna, { name: '二' })]
  const rule = { method: 'daily', period: 'daily_every', start_time: today, forever: true, asset_id: ids[1] }
  expect((await anna.send('POST', '/api/regular', { ...aBill(), ...rule })).data).toMatchObject({
    asset_name: '二',
  })
  // The rule starts today, so its first bill is already there and carries the account's picture.
  expect(await historyOf(anna, ids[1] ?? 0)).toMatchObject([
    { list: [{ flow: { asset_icon: anAsset().icon } }] },
  ])
  expect((await anna.send('PUT', '/api/asset/sort', { ids: [...ids].reverse() })).code).toBe(200)
  expect((await listOf(anna)).list.map(({ name }) => name)).toEqual(['二', '一'])
})

test('an account takes so many bills, in whatever book and way they come', async () => {
  const { anna } = await server.aPair()
  const asset_id = await assetOf(anna)
  const bill = aBill({ asset_id })
  const { data: saved } = await anna.send('POST', '/api/flows', bill)
  const { db } = server.services
  const { id: _, ...row } = await db
    .selectFrom('bill')
    .selectAll()
    .where('id', '=', Number(saved.id))
    .executeTakeFirstOrThrow()
  // Listed twice in the statement below, as target and as source, so that each copy equals the
  // saved bill except for its request id and pair.
  const copied = sql`author_id, acted_by, flow_type, amount, category_id, category_name, category_icon, remark,
    flow_time, asset_id, asset_name, asset_icon, images, day`
  // Of earlier matches.
  const { id: pair } = await db
    .insertInto('pair')
    .values({ started_at: today })
    .returning('id')
    .executeTakeFirstOrThrow()
  // Counts n from 2 to 200,000, which gives 199,999 copies; with the saved bill the account is
  // exactly full. Each n serves as a request id, which keeps the copies apart. A single statement
  // spares the test as many calls.
  await sql`insert into bill (request_id, pair_id, ${copied})
    with recursive number (n) as (values (2) union all select n + 1 from number where n < 200000)
    select n, ${pair}, ${copied} from number, bill where request_id = ${row.request_id}`.execute(db)
  const rule = { method: 'daily', period: 'daily_every', start_time: today, forever: true }
  for (const [path, body] of [
    ['/api/flows', bill],
    ['/api/flow_batch', { list: [bill] }],
  ] as const)
    expect((await anna.send('POST', path, body)).msg, path).toBe('资产账户里最多记20万笔账单')
  // The rule itself is accepted although its account is full, and bills without an account are not
  // limited either.
  expect((await anna.send('POST', '/api/regular', { ...bill, ...rule })).code).toBe(200)
  expect((await anna.send('POST', '/api/flows', aBill())).code).toBe(200)
  // The saved bill and the one without an account. The copies lie in another pair, and the rule
  // has added none to the full account.
  expect((await anna.send('GET', '/api/flows/count')).data).toEqual({ count: 2 })
})

test('what is not one’s own, or makes no sense, is refused and changes nothing', async () => {
  const { anna, ben } = await server.aPair()
  const stranger = await server.aPerson()
  const [id, other] = [await assetOf(anna), await assetOf(anna, { name: '现金' })]
  const before = await listOf(anna)
  const transfer = { from_id: id, to_id: other, amount: 100, date: today }
  for (const person of [ben, stranger]) {
    // Gives each person an account of their own, so that a transfer with only one foreign side is
    // tried too.
    const own = await assetOf(person)
    for (const [method, path, body] of [
      ['GET', `/api/asset?id=${id}&year=2026&month=12`],
      ['PUT', `/api/asset/${id}`, anAsset({ balance: 1 })],
      ['DELETE', `/api/asset/${id}`],
      ['PUT', '/api/asset/sort', { ids: [other, id] }],
      ['POST', '/api/asset/transfer', transfer],
      ['POST', '/api/asset/transfer', { ...transfer, from_id: own }],
      ['POST', '/api/flows', aBill({ asset_id: id })],
    ] as const) {
      expect((await person.send(method, path, body)).code, `${method} ${path}`).toBeGreaterThanOrEqual(400)
    }
  }
  // Here the owner sends the nonsense, so only the values can be the reason. 25 characters are one
  // too many, '100' is not taken for a number, and 2026-02-30 has the right form but is no day.
  for (const [path, body, msg] of [
    ['/api/asset', anAsset({ name: ' ' }), '请完善账户信息'],
    ['/api/asset', anAsset({ type_name: null }), '请完善账户信息'],
    ['/api/asset', anAsset({ name: '长'.repeat(25) }), '账户名称最多24个字哦~'],
    ['/api/asset', anAsset({ balance: '100' }), '金额不正确'],
    ['/api/asset', anAsset({ balance: 0.5 }), '金额不正确'],
    ['/api/asset/transfer', { ...transfer, amount: 0 }, '转账金额不能为0'],
    ['/api/asset/transfer', { ...transfer, transfer_fee: -1 }, '手续费不能小于0'],
    ['/api/asset/transfer', { ...transfer, to_id: id }, '转入账户不能与转出账户相同'],
    ['/api/asset/transfer', { ...transfer, date: '2026-02-30' }, '日期不正确'],
  ] as const) {
    expect(await anna.send('POST', path, body)).toEqual({ code: 400, data: null, msg })
  }
  expect((await anna.send('GET', `/api/asset?id=${id}&year=2026&month=13`)).code).toBe(400)
  // Compared as a whole, so a refused call that had still moved a balance, a name or the order
  // would show.
  expect(await listOf(anna)).toEqual(before)
})
