import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { bookOf, isWithin } from '../../core/book'
import { Turns } from '../../core/Turns'
import { aBill, type Person, spent, startTestServer, type TestServer } from '../../testing'
import { clearClosedAccounts, closeAccount } from '../account/closeAccount'
import { countRefundsOfBook } from '../capture/files/refunds'
import { createPair, endPair } from '../match/store'
import { allDays, listed, lookedThrough, memoryForList, stretchesOf } from './stretches'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

/** Of work in one piece it is nearly all; a busy machine adds some to a piece. */
const most = 0.7

/** The longest piece of work in which nobody else got a turn, as a part of all of it. */
async function longestPiece(work: () => Promise<unknown>): Promise<number> {
  const begin = spent()
  let [last, longest, isOver] = [begin, 0, false]
  const look = () => {
    const now = spent()
    longest = Math.max(longest, now - last)
    last = now
    if (!isOver) setImmediate(look)
  }
  look()
  await work()
  isOver = true
  look()
  return longest / (spent() - begin)
}

async function aLongBook() {
  const pair = await server.aPair()
  return { ...pair, ...(await fillBookOf(pair.anna)) }
}

/** Of work that can be done again. Some is short, and whatever else goes on counts as much. */
const longestPieceAtBest = async (work: () => Promise<unknown>) =>
  Math.min(await longestPiece(work), await longestPiece(work), await longestPiece(work))

/** With 15,001 bills in 2025, all on one account. */
async function fillBookOf(anna: Person) {
  const { db } = server.services
  await anna.send('POST', '/api/asset', { name: '现金', type_name: '现金', balance: 0 })
  const ofAnna = db.selectFrom('asset').select('id').where('user_id', '=', anna.id)
  const { id: asset_id } = await ofAnna.executeTakeFirstOrThrow()
  await anna.send('POST', '/api/flows', aBill({ date: '2025-01-01', asset_id }))
  const newest = db.selectFrom('bill').selectAll().orderBy('id', 'desc')
  const { id, ...row } = await newest.executeTakeFirstOrThrow()
  const copied = Object.keys(row).filter((column) => !['day', 'request_id'].includes(column))
  const columns = sql.join(copied.map((column) => sql.ref(column)))
  await sql`insert into bill (day, request_id, ${columns})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 15000)
    select date('2025-01-01', '+' || (n % 365) || ' days'), n, ${columns} from number, bill where id = ${id}`.execute(
    db,
  )
  return { pairId: row.pair_id ?? 0, asset_id }
}

const year = 'start_date=2025-01-01&end_date=2025-12-31'

test('others get their turn while a long list or an export is put together', async () => {
  const { anna } = await aLongBook()
  for (const path of [
    'flows/expense?begin=2025-01-01&end=2025-12-31',
    `flows/export?${year}`,
    'flows/type?flow_type=expense&type_name=购物&year=2025',
    'forms?begin=2025-01-01&end=2025-12-31&group_by=month',
  ]) {
    const headers = { Authorization: `Bearer ${anna.token}` }
    const call = async () => (await fetch(`${server.address}/api/${path}`, { headers })).arrayBuffer()
    expect(await longestPieceAtBest(call), path).toBeLessThan(most)
  }
})

test('where each bill has to come from a slow disk, others wait for no more than some hundred', async () => {
  const { pairId } = await aLongBook()
  const ofBook = server.services.db.selectFrom('bill').where('pair_id', '=', pairId)
  async function piecesOf(msForEach: number) {
    const counts: number[] = []
    for await (const stretch of stretchesOf(ofBook, allDays, lookedThrough)) {
      const { length } = await ofBook.where(isWithin(stretch)).select('id').execute()
      counts.push(length)
      await sleep(length * msForEach)
    }
    return counts
  }
  expect(Math.max(...(await piecesOf(0.1)))).toBeLessThan(700)
  expect((await piecesOf(0)).length).toBeLessThan(50)
})

test('others get their turn while the purchase of a refund is looked for in a long book', async () => {
  const { anna } = await aLongBook()
  await anna.send('POST', '/api/flows', aBill({ date: '2025-01-01', amount: 599_00, remark: '羊毛大衣' }))
  const book = await bookOf(server.services.db, anna.id)
  const back = { flow_type: 'income' as const, amount: 80_00, datetime: '2025-12-31 10:00:00', doubt: '' }
  const refund = { ...back, refundOf: ['羊毛大衣'], remark: '退款' }
  const read = { bills: [refund, { ...refund, refundOf: ['围巾'] }], leftOut: [] }
  const call = async () =>
    expect((await countRefundsOfBook(server.services.db, book, read)).bills).toEqual([refund])
  expect(await longestPieceAtBest(call)).toBeLessThan(most)
})

test('others get their turn while very many earlier matches are looked through', async () => {
  const { anna, ben } = await server.aPair()
  const { db } = server.services
  const started_at = '2020-01-01 00:00:00'
  await sql`insert into pair (started_at)
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 2000)
    select ${started_at} from number`.execute(db)
  await sql`insert into pair_member (pair_id, user_id, ended_at) select pair.id, user.id, started_at
    from pair join user on user.id in (${anna.id}, ${ben.id}) where started_at = ${started_at}`.execute(db)
  await anna.send('POST', '/api/assistant/goal', { goal_type: 'form_habit' })
  for (const path of ['/api/flows/history', '/api/assistant?year=2026&month=12']) {
    const call = async () => expect((await anna.send('GET', path)).code).toBe(200)
    expect(await longestPieceAtBest(call), path).toBeLessThan(most)
  }
  await anna.send('DELETE', '/api/match')
  const close = async () => {
    await server.api.change((change) => closeAccount(change, anna.id))
    await clearClosedAccounts(server.api)
  }
  expect(await longestPiece(close)).toBeLessThan(most)
})

test('others get their turn while somebody closes an account where hundreds have all matched each other', async () => {
  const { db } = server.services
  const [first, last] = [1_000_000, 1_000_300]
  const moment = '2021-01-01 00:00:00'
  await sql`insert into user (id, nickname, match_code, registered_at)
    with recursive number (n) as (values (${first}) union all select n + 1 from number where n < ${last})
    select n, '', n, ${moment} from number`.execute(db)
  const ids = sql`user where id between ${first} and ${last}`
  await sql`insert into pair (id, started_at) select one.id * 1000 + other.id - ${first}, ${moment}
    from (select id from ${ids}) as one join (select id from ${ids}) as other on one.id < other.id`.execute(
    db,
  )
  await sql`insert into pair_member (pair_id, user_id, ended_at)
    select id, id / 1000, started_at from pair where started_at = ${moment}
    union all select id, ${first} + id % 1000, started_at from pair where started_at = ${moment}`.execute(db)
  // What others may see of it is looked for in the books of all.
  const uploads = join(server.services.filesFolder, 'fenmo', 'image', String(first))
  mkdirSync(uploads, { recursive: true })
  writeFileSync(join(uploads, 'unseen.png'), '')
  const close = async () => {
    await server.api.change((change) => closeAccount(change, first))
    await clearClosedAccounts(server.api)
  }
  expect(await longestPiece(close)).toBeLessThan(0.05)
  expect(readdirSync(uploads)).toEqual([])
})

test('others get their turn while very many savings are summed up or deleted', async () => {
  const { anna } = await server.aPair()
  const { db } = server.services
  const terms = {
    method: 'daily',
    target: 1_000_000,
    unit: 0,
    start_time: '2000-01-01',
    end_time: '2049-12-31',
  }
  const ids: number[] = []
  for (const match of ['1', '2', '3', '4']) {
    const { data } = await anna.send<{ id: number }>('POST', '/api/plan', {
      name: '看海',
      cover: '',
      ...terms,
    })
    ids.push(data.id)
    await sql`update plan set is_confirmed = 1 where id = ${data.id}`.execute(db)
    await anna.send('POST', '/api/plan/record', {
      plan_id: data.id,
      self: true,
      amount: 1,
      date: '2000-01-01',
    })
    const copied = sql`pair_id, author_id, acted_by, owner_id, flow_type, amount, category_id, category_name,
      category_icon, remark, day, flow_time, asset_name, asset_icon, images`
    await sql`insert into bill (request_id, ${copied})
      with recursive number (n) as (values (1) union all select n + 1 from number where n < 8000)
      select 'saving ' || ${match} || ' ' || n, ${copied} from number, (select * from bill order by id desc limit 1)`.execute(
      db,
    )
    await sql`insert into deposit (bill_id, plan_id, owner_id, day, at) select id, ${data.id}, owner_id,
      date('2000-01-01', '+' || substr(request_id, 10) || ' days'), day from bill
      where request_id like ${`saving ${match} %`}`.execute(db)
    if (match === '4') break
    await anna.send('DELETE', '/api/match')
    // A new partner each time: nothing of it comes along.
    const { id } = await server.aPerson()
    await server.api.change((change) => createPair(change, anna.id, id))
  }
  await anna.send('POST', '/api/assistant/goal', { goal_type: 'form_habit' })
  for (const [method, path] of [
    ['GET', '/api/assistant?year=2026&month=12'],
    ['DELETE', `/api/plan/${ids.at(-1)}`],
  ] as const) {
    const call = async () => expect((await anna.send(method, path)).code).toBe(200)
    expect(await longestPiece(call), path).toBeLessThan(most)
  }
  expect((await anna.send('GET', `/api/plan/${ids.at(-1)}`)).code).toBe(1006)
})

test('many bills are copied and cleared step by step, and only once', async () => {
  const { anna, ben, pairId } = await aLongBook()
  await server.api.change(async (change) => {
    await endPair(change, pairId)
    await createPair(change, anna.id, ben.id)
  })
  for (const [method, path, body, count] of [
    ['POST', '/api/flows/history', { match_id: pairId }, 15_001],
    ['DELETE', `/api/flows/batch?${year}`, undefined, 15_002],
  ] as const) {
    const call = async () =>
      expect((await anna.send(method, path, body, { 'X-Request-ID': 'once' })).data).toEqual({ count })
    expect(await longestPiece(call), path).toBeLessThan(most)
    await anna.send('POST', '/api/flows', aBill({ date: '2025-01-01' }))
    await call()
  }
  expect((await anna.send('GET', '/api/flows/count')).data).toEqual({ count: 1 })
})

test('others get their turn while a few old bills are compared with very many on the same days', async () => {
  const { anna, ben } = await server.aPair()
  const { db } = server.services
  await anna.send('POST', '/api/flows', aBill({ date: '2025-01-01', amount: 1 }))
  const { id, pair_id } = await db
    .selectFrom('bill')
    .select(['id', 'pair_id'])
    .orderBy('id', 'desc')
    .executeTakeFirstOrThrow()
  const copied = sql`pair_id, author_id, acted_by, owner_id, flow_type, amount, category_id, category_name, category_icon,
    remark, flow_time, asset_name, asset_icon, images`
  await sql`insert into bill (day, request_id, ${copied})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 364)
    select date('2025-01-01', '+' || n || ' days'), 'old ' || n, ${copied} from number, bill where id = ${id}`.execute(
    db,
  )
  await anna.send('DELETE', '/api/match')
  await server.api.change((change) => createPair(change, anna.id, ben.id))
  await fillBookOf(anna)
  const call = async () =>
    expect((await anna.send('POST', '/api/flows/history', { match_id: pair_id })).data).toEqual({
      count: 365,
    })
  expect(await longestPiece(call)).toBeLessThan(most)
})

test('an account that is deleted leaves some hundred bills at a time: each may have to come from a slow disk', async () => {
  const { anna, asset_id } = await aLongBook()
  const onAccount = server.services.db.selectFrom('bill').where('asset_id', '=', asset_id)
  const counts = [15_001]
  const deleted = anna.send('DELETE', `/api/asset/${asset_id}`)
  while (counts.at(-1)) {
    await sleep(0)
    const { count } = await onAccount
      .select(({ fn }) => fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow()
    counts.push(count)
  }
  await deleted
  expect(Math.max(...counts.slice(1).map((count, index) => (counts[index] ?? 0) - count))).toBeLessThan(1000)
})

test('others get their turn while a match ends into which very many bills of an account were copied', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual', { days: 30 })
  const { pairId, asset_id } = await fillBookOf(anna)
  await server.api.change((change) => createPair(change, anna.id, ben.id))
  const copied = await anna.send('POST', '/api/flows/history', { match_id: pairId })
  expect(copied.data).toEqual({ count: 15_001 })
  const end = async () => expect((await ben.send('DELETE', '/api/match')).code).toBe(200)
  expect(await longestPiece(end)).toBeLessThan(most)
  const ofAccount = server.services.db.selectFrom('bill').select('pair_id').where('asset_id', '=', asset_id)
  const books = (await ofAccount.execute()).map(({ pair_id }) => pair_id)
  expect([books.length, ...new Set(books)]).toEqual([15_001, pairId])
})

test('others get their turn while very many savings and lone bills go along into a match, and savings back', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual', { days: 30 })
  const terms = {
    method: 'daily_free',
    target: 100,
    unit: 1,
    start_time: '2000-01-01',
    end_time: '2049-12-30',
  }
  const { data: plan } = await anna.send('POST', '/api/plan', { name: '看海', ...terms })
  const saving = { plan_id: plan.id, amount: 1, self: false, date: '2000-01-01' }
  expect((await anna.send('POST', '/api/plan/record', saving)).code).toBe(200)
  const { db } = server.services
  const ofPlan = db
    .selectFrom('deposit')
    .innerJoin('bill', 'bill.id', 'bill_id')
    .where('plan_id', '=', Number(plan.id))
  const { id } = await ofPlan.select('id').executeTakeFirstOrThrow()
  const copied = sql`pair_id, author_id, acted_by, owner_id, flow_type, amount, category_id, category_name, category_icon,
    remark, flow_time, asset_name, asset_icon, images`
  await sql`insert into bill (day, request_id, ${copied})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 15000)
    select date('2000-01-01', '+' || n || ' days'), 'saved ' || n, ${copied} from number, bill where id = ${id}`.execute(
    db,
  )
  await sql`insert into deposit (bill_id, plan_id, owner_id, day, at)
    select id, ${plan.id}, owner_id, day, '' from bill where request_id like 'saved %'`.execute(db)
  const sides = () =>
    ofPlan.select(['bill.pair_id', 'bill.owner_id', 'deposit.owner_id as side']).distinct().execute()
  const home = await sides()
  await ben.send('POST', '/api/flows', aBill())
  const ofBen = db.selectFrom('bill').where('author_id', '=', ben.id)
  const { id: lone } = await ofBen.select('id').executeTakeFirstOrThrow()
  await sql`insert into bill (day, request_id, ${copied})
    with recursive number (n) as (values (1) union all select n + 1 from number where n < 15000)
    select date('2000-01-01', '+' || n || ' days'), n, ${copied} from number, bill where id = ${lone}`.execute(
    db,
  )
  const match = async () => {
    const { data } = await ben.send('GET', '/api/match/code')
    expect((await anna.send('POST', '/api/match', data)).code).toBe(200)
  }
  expect(await longestPiece(match)).toBeLessThan(most)
  // Whoever brings so much may do that less often.
  const matches = db.selectFrom('attempt').select(['subject', 'size']).where('kind', '=', 'match')
  expect(await matches.where('subject', 'in', [`${anna.id}`, `${ben.id}`]).execute()).toEqual([
    { subject: `${anna.id}`, size: 10 },
    { subject: `${ben.id}`, size: 1 },
  ])
  const { pair } = await bookOf(db, anna.id)
  expect(await sides()).toEqual([{ pair_id: pair?.id, owner_id: ben.id, side: ben.id }])
  const joined = ofBen
    .innerJoin('category', 'category.id', 'category_id')
    .select(['bill.pair_id', 'brought_by', 'name'])
  const books = await joined.select('category.pair_id as of').distinct().execute()
  expect(books).toEqual([{ pair_id: pair?.id, brought_by: ben.id, name: '餐饮', of: pair?.id }])
  expect(await longestPiece(() => ben.send('DELETE', '/api/match'))).toBeLessThan(most)
  expect(await sides()).toEqual(home)
})

test('few of very many lone bills change at once when people match or leave: a slow disk takes seconds for thousands', async () => {
  const { db } = server.services
  async function aBusyPerson() {
    const { id, send } = await server.aPerson()
    await send('POST', '/api/flows', aBill())
    const copied = sql`author_id, acted_by, owner_id, flow_type, amount, category_id, category_name, category_icon,
      remark, day, flow_time, asset_name, asset_icon, images`
    await sql`insert into bill (request_id, ${copied})
      with recursive number (n) as (values (1) union all select n + 1 from number where n < 1000)
      select n, ${copied} from number, bill where author_id = ${id}`.execute(db)
    return id
  }
  const countLone = async (id: number) =>
    (
      await db
        .selectFrom('bill')
        .select('id')
        .where('author_id', '=', id)
        .where('pair_id', 'is', null)
        .execute()
    ).length
  const [anna, ben, carl] = [await aBusyPerson(), await aBusyPerson(), await aBusyPerson()]
  await server.api.change((change) => createPair(change, anna, ben))
  await server.api.change((change) => closeAccount(change, carl))
  for (const id of [anna, ben, carl]) {
    expect(await countLone(id)).toBeLessThan(1001)
    expect(await countLone(id)).toBeGreaterThan(500)
  }
})

test('a category and an account take all of very many bills along when they are renamed or go', async () => {
  const { anna, pairId, asset_id } = await aLongBook()
  const { db } = server.services
  const categories = db.selectFrom('category').select(['id', 'name']).where('pair_id', '=', pairId)
  const [food, other] = await categories.where('name', 'in', ['餐饮', '购物']).orderBy('id').execute()
  const icon = `${server.address}/icons/camping.svg`
  for (const [method, path, body, shown] of [
    [
      'PUT',
      `/api/asset/${asset_id}`,
      { name: '钱包', type_name: '现金', balance: 0 },
      { asset_name: '钱包' },
    ],
    ['DELETE', `/api/asset/${asset_id}`, undefined, { asset_name: '钱包', asset_id: null }],
    ['PUT', `/api/config/type/${food?.id}`, { name: '吃饭', icon }, { category_name: '吃饭' }],
    [
      'POST',
      '/api/config/type/delete',
      { from_type_id: food?.id, transfer_type: 3, to_type_id: other?.id },
      { category_name: '购物', category_id: other?.id },
    ],
  ] as const) {
    expect((await anna.send(method, path, body)).code, path).toBe(200)
    const all = db.selectFrom('bill').where('pair_id', '=', pairId)
    const rows = await all
      .where(({ and }) => and(shown))
      .select('id')
      .execute()
    expect(rows, path).toHaveLength(15_001)
  }
})

test('where many put long lists together at once some are refused, but nobody with a short one', async () => {
  const { anna, pairId } = await aLongBook()
  const ofBook = server.services.db.selectFrom('bill').where('pair_id', '=', pairId)
  const setPicture = (length: number) => {
    const images = JSON.stringify(['x'.repeat(length)])
    return server.services.db.updateTable('bill').set({ images }).where('pair_id', '=', pairId).execute()
  }
  await setPicture(600)
  async function countUntil(until: string) {
    let count = 0
    for await (const some of listed(ofBook, { from: '', until })) count += some.length
    return count
  }
  // However fast they are, none is done before all have nearly as much.
  const behind = new Set(Array.from({ length: 20 }, (_, place) => place))
  async function readTogether(place: number) {
    let count = 0
    try {
      for await (const some of listed(ofBook, allDays)) {
        count += some.length
        if (count > 14_000) behind.delete(place)
        while (count > 14_000 && behind.size > 0) await sleep(5)
      }
    } finally {
      behind.delete(place)
    }
  }
  const long = Promise.allSettled([...behind].map(readTogether))
  expect(await countUntil('2025-01-05')).toBeGreaterThan(100)
  const outcomes = new Set((await long).map(({ status }) => status))
  expect(outcomes).toEqual(new Set(['fulfilled', 'rejected']))
  expect(await countUntil('~')).toBe(15_001)
  // One answer would take half a second to write, in one piece.
  await setPicture(2000)
  await expect(countUntil('~')).rejects.toThrow('请选择更短的时间')
  expect(await countUntil('2025-01-05')).toBeGreaterThan(100)
  // What a call has read is there until its answer is written.
  const nearlyAll = 770 * 1024 * 1024
  await new Turns({ waiting: 1 }).take(anna.id, async () => {
    expect(await countUntil('2025-05-01')).toBeGreaterThan(4000)
    expect(() => memoryForList().take(nearlyAll)).toThrow()
  })
  // An export and a search take some too.
  for (const ask of [
    () => anna.send('GET', `/api/flows/export?${year}`).catch(() => 'no JSON'),
    () => anna.send('POST', '/api/flows/search', { page: 1, page_size: 3000 }),
  ]) {
    const room = memoryForList()
    room.take(799 * 1024 * 1024)
    await ask()
    expect(() => room.take(0)).toThrow()
  }
})
