import { type RawBuilder, sql } from 'kysely'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { type BookMonth, bookMonthOfDay } from '../../../shared/months'
import { aBill, costOf, leastOfEach, type Person, startTestServer, type TestServer } from '../../testing'
import { bookDueRules } from '../bill/scheduled/booking'
import { giveAccountsOfAllBack } from './giveAccountsBack'
import { createPair } from './store'

/** Every test begins at noon, and its clock goes on. */
const beginAtNoon = () => void vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true })
beginAtNoon()
beforeEach(beginAtNoon)

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())
const [year = 0, month = 0] = today.split('-').map(Number)
const get = async <Data>(person: Person, path: string) => (await person.send<Data>('GET', path)).data

/** What somebody sees of all that goes along. */
async function thingsOf(person: Person) {
  const rules = await get<{
    in_progress: { remark: string; amount_type_id: number; amount_user: number }[]
  }>(person, '/api/regulars?page=1')
  const categories = JSON.stringify(await get(person, '/api/configs/v2'))
  const wishes = await get<{ list: { title: string; system: boolean }[] }>(person, '/api/wishes')
  const plans = await get<{ in_progress: object[] }>(person, '/api/plans')
  const budgets = await get<{ self: { total_target: number; type_target_list: { target: number }[] } }>(
    person,
    `/api/targets/v3?year=${year}&month=${month}`,
  )
  const day = await get<Record<'self' | 'ta', { title: string }>>(person, `/api/journal/${today}`)
  return {
    rules: rules.in_progress.map(({ remark, amount_type_id, amount_user }) => [
      remark,
      categories.includes(`"id":${amount_type_id},`),
      amount_user === person.id ? 'self' : 'ta',
    ]),
    wishes: wishes.list.filter(({ system }) => !system).map(({ title }) => title),
    plans: plans.in_progress,
    budget: [budgets.self.total_target, budgets.self.type_target_list?.map(({ target }) => target)],
    notes: [day.self.title, day.ta.title],
  }
}

/** Somebody who has begun with the mascot, as everybody does. */
async function aBeginner() {
  const person = await server.aPerson()
  const made = async (path: string, body: object) => {
    const { code, data, msg } = await person.send<{ id: number }>('POST', path, body)
    expect([code, msg]).toEqual([200, ''])
    return data?.id ?? 0
  }
  await made('/api/match/virtual', { days: 30 })
  const { ta } = await get<{ ta: { id: number } }>(person, '/api/user/profile')
  const { date: _, flow_time: __, ...values } = aBill({ remark: '房租', amount_user: ta.id })
  const rule = { method: 'monthly', period: '1', start_time: addDays(today, 1), end_time: '', forever: true }
  await made('/api/regular', { ...values, ...rule })
  const cover = `${server.address}/fenmo/cover/1.png`
  const wish_id = await made('/api/wish', { title: '学潜水', remark: '', cover, target: 1999, end_time: '' })
  const method = { method: 'daily', target: 2000, unit: 200, start_time: today, end_time: addDays(today, 9) }
  const plan_id = await made('/api/plan', { name: '看海', cover, wish_id, ...method })
  const self = { plan_id, amount: 100, date: today }
  for (const side of [true, false]) await made('/api/plan/record', { ...self, self: side })
  const { types_v3 } = await get<{ types_v3: { expense: { active: { id: number }[] } } }>(
    person,
    '/api/configs/v2',
  )
  const food = { amount_type_id: types_v3.expense.active[0]?.id, target: 300, expense: 0 }
  const budget = { year, month, use_prev: false, user_id: person.id, total_target: 500_000 }
  await person.send('PATCH', '/api/targets/v2', { ...budget, type_target_list: [food] })
  const image = `${server.address}/icons/journal/flat-woman.svg`
  await made('/api/journal', { title: '瘪了', image, status_id: 2, content: '', flow_ids: [], date: today })
  return { person, plan_id }
}

const match = async (person: Person, other: Person) => {
  const { code } = await get<{ code: string }>(other, '/api/match/code')
  expect((await person.send('POST', '/api/match', { code })).code).toBe(200)
}

test('what somebody has made beside the mascot goes along into a match, and back when that ends', async () => {
  const { person: anna } = await aBeginner()
  const before = await thingsOf(anna)
  expect(before).toMatchObject({
    rules: [['房租', true, 'ta']],
    wishes: ['看海'],
    plans: [{ name: '看海', self_current: 100, other_current: 100, terms: 1, stored: true }],
    budget: [500_000, [300]],
    notes: ['瘪了', ''],
  })
  for (const _ of ['first', 'second']) {
    const ben = await server.aPerson()
    await match(ben, anna)
    expect(await thingsOf(anna)).toEqual(before)
    // Both save now, but what was written before is for nobody else.
    expect(await thingsOf(ben)).toMatchObject({
      wishes: ['看海'],
      plans: [{ self_current: 100, terms: 1, stored: true }],
      notes: ['', ''],
    })
    const saved = await get<{ total_store: number }>(ben, `/api/flows?year=${year}&month=${month}`)
    expect(saved.total_store).toBe(200)
    await anna.send('DELETE', '/api/match')
    expect(await thingsOf(anna)).toEqual(before)
  }
})

test('a partner takes nothing away for good that somebody had before the match', async () => {
  const { person: anna, plan_id } = await aBeginner()
  const days = { start_time: addDays(today, -1), end_time: addDays(today, 9) }
  const terms = { name: '随时存', cover: '', method: 'daily_free', target: 1000, unit: 1, ...days }
  const { data: free } = await anna.send<{ id: number }>('POST', '/api/plan', terms)
  const boat = { title: '买船', remark: '', cover: `${server.address}/fenmo/cover/1.png`, target: 1999 }
  const { data: wish } = await anna.send<{ id: number }>('POST', '/api/wish', { ...boat, end_time: '' })
  const before = await thingsOf(anna)
  const [ben, carl] = [await server.aPerson(), await server.aPerson()]
  await match(ben, anna)
  const { list } = await get<{ list: { id: number; plan_id?: number }[] }>(ben, '/api/wishes')
  const { self, other } = await get<Record<'self' | 'other', { id: number }[]>>(ben, `/api/plan/${plan_id}`)
  const gone = [
    `/api/plan/${plan_id}`,
    ...[...self, ...other].map(({ id }) => `/api/plan/record/${id}`),
    ...list.filter((wish) => wish.plan_id === plan_id).map(({ id }) => `/api/wish/${id}`),
  ]
  for (const path of gone) expect((await ben.send('DELETE', path)).code).toBe(400)
  expect((await ben.send('PUT', `/api/wish/complete/${wish.id}`, { ...boat, title: '买到了' })).code).toBe(
    400,
  )
  for (let day = addDays(today, -1); day <= addDays(today, 9); day = addDays(day, 1))
    for (const id of [plan_id, free.id])
      for (const self of [true, false])
        await ben.send('POST', '/api/plan/record', { plan_id: id, amount: 100, self, date: day })
  // After a week the partner may do so.
  const ended = server.services.db.updateTable('plan').set({ completed_at: `${today} 12:00:00` })
  await ended.where('id', '=', free.id).execute()
  const idOfCategory = async (person: Person, called: string) => {
    const { types_v3 } = await get<{ types_v3: { expense: { active: { id: number; name: string }[] } } }>(
      person,
      '/api/configs/v2',
    )
    return types_v3.expense.active.find(({ name }) => name === called)?.id
  }
  const deleteCategory = async (person: Person, called: string) => {
    const deletion = { from_type_id: await idOfCategory(person, called), transfer_type: 1 }
    return (await person.send('POST', '/api/config/type/delete', deletion)).code
  }
  // Where the rent stands, and one without anything.
  expect([await deleteCategory(ben, '餐饮'), await deleteCategory(ben, '购物')]).toEqual([400, 200])
  const again = { name: '购物', icon: `${server.address}/icons/camping.svg`, flow_type: 'expense' }
  expect((await ben.send('POST', '/api/config/type', again)).code).toBe(200)
  expect(await deleteCategory(ben, '购物')).toBe(200)
  const renamed = { name: '别的', icon: again.icon }
  await ben.send('PUT', `/api/config/type/${await idOfCategory(ben, '交通')}`, renamed)
  expect(await deleteCategory(ben, '别的')).toBe(200)
  await anna.send('DELETE', '/api/match')
  for (const name of ['购物', '交通']) expect(await idOfCategory(anna, name)).toBeDefined()
  expect(await thingsOf(anna)).toMatchObject({
    rules: before.rules,
    wishes: before.wishes,
    plans: before.plans,
  })

  const spent = { remark: '独自', amount: 100 }
  const { data: bill } = await carl.send<{ id: number }>('POST', '/api/flows', aBill(spent))
  await match(ben, carl)
  await ben.send('POST', '/api/flows', aBill({ amount: 5 }))
  const path = `/api/flows/${bill.id}`
  expect((await ben.send('PUT', path, aBill({ amount: 1 }))).code).toBe(400)
  expect((await ben.send('DELETE', path)).code).toBe(400)
  expect(await deleteCategory(ben, '餐饮')).toBe(400)
  const all = '/api/flows/batch?start_date=2000-01-01&end_date=2040-01-01'
  await ben.send('DELETE', all)
  expect(await get(carl, path)).toMatchObject({ ...spent, amount_type: '餐饮' })
  expect(await get(carl, '/api/flows/count')).toEqual({ count: 1 })
  // Who have shared a book for a week trust each other with all of it.
  const started_at = `${addDays(today, -7)} 00:00:00`
  await server.services.db.updateTable('pair').set({ started_at }).execute()
  expect((await ben.send('DELETE', path)).code).toBe(200)
  expect(await get(carl, '/api/flows/count')).toEqual({ count: 0 })
})

test('whoever keeps a book alone has it again after a match of some days, and later finds it in the history', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  type Config = { types_v3: { expense: { active: { id: number; name: string; icon: string }[] } } }
  const foodOf = async (person: Person) => {
    const { types_v3 } = await get<Config>(person, '/api/configs/v2')
    return types_v3.expense.active.find(({ name }) => name === '餐饮')
  }
  const bookOf = async () => {
    const { list } = await get<{ list: { list: object[] }[] }>(anna, '/api/flows?year=2026&month=12')
    return list.flatMap(({ list }) => list)
  }
  const { data: bill } = await anna.send<{ id: number }>('POST', '/api/flows', aBill({ remark: '面' }))
  await anna.send('POST', '/api/flows/comment', { id: bill.id, text: '好吃' })
  for (const isLong of [false, true]) {
    await match(ben, anna)
    const food = await foodOf(ben)
    const face = { name: isLong ? '更坏' : '坏', icon: `${server.address}/icons/camping.svg` }
    expect((await ben.send('PUT', `/api/config/type/${food?.id}`, face)).code).toBe(200)
    await ben.send('POST', '/api/flows/comment', { id: bill.id, text: '贵' })
    const { db } = server.services
    if (isLong) await db.updateTable('pair').set({ started_at: '2026-01-01 00:00:00' }).execute()
    await ben.send('DELETE', '/api/match')
    const comments = [expect.objectContaining({ text: '好吃' })]
    const own = { id: bill.id, amount_type: '餐饮', amount_type_id: (await foodOf(anna))?.id, comments }
    expect(await bookOf()).toEqual(isLong ? [] : [expect.objectContaining(own)])
    const { histories } = await get<{ histories: object[] }>(anna, '/api/flows/history')
    expect(histories[0]).toMatchObject({ total_count: Number(isLong) })
  }
})

test('bills that are on their way back from a match are home after the next one, too', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const { data: bill } = await anna.send<{ id: number }>('POST', '/api/flows', aBill({ remark: '面' }))
  await match(ben, anna)
  const { api } = server
  const change = api.change.bind(api)
  const cut = vi
    .spyOn(api, 'change')
    .mockImplementationOnce(change)
    .mockRejectedValueOnce(new Error('cut off'))
  expect((await ben.send('DELETE', '/api/match')).code).toBe(500)
  cut.mockRestore()
  await match(carl, anna)
  expect(await get(carl, `/api/flows/${bill.id}`)).toMatchObject({ remark: '面' })
  await carl.send('DELETE', '/api/match')
  expect(await get(anna, `/api/flows/${bill.id}`)).toMatchObject({ remark: '面' })
})

test.each([
  ['the name of another one', []],
  ['that of a common one to an own one', [['早茶', '交通']]],
  [
    'other names to an own one and the common one that was called so before',
    [
      ['早茶', '甲'],
      ['购物', '乙'],
    ],
  ],
])('no categories become one for good where a partner gives %s', async (_, more) => {
  const [ben, anna] = [await server.aPerson(), await server.aPerson()]
  const icon = `${server.address}/icons/camping.svg`
  const rename = async (from = '', name = '') => {
    type Config = { types_v3: { expense: { active: { id: number; name: string }[] } } }
    const { types_v3 } = await get<Config>(ben, '/api/configs/v2')
    const id = types_v3.expense.active.find((one) => one.name === from)?.id
    expect((await ben.send('PUT', `/api/config/type/${id}`, { name, icon })).code).toBe(200)
  }
  await anna.send('POST', '/api/config/type', { flow_type: 'expense', name: '早茶', icon })
  const names = ['餐饮', '交通', '水果', '零食', '早茶', '购物']
  for (const name of names)
    await anna.send('POST', '/api/flows', aBill({ amount_type: name, amount_type_id: 0 }))
  // His own were called like others before.
  await rename('水果', '果')
  await rename('零食', '水果')
  await rename('购物', '早茶')
  await match(ben, anna)
  await rename('餐饮', '坏')
  await rename('交通', '餐饮')
  await rename('水果', '更坏')
  for (const [from, name] of more) await rename(from, name)
  await ben.send('DELETE', '/api/match')
  type Month = { list: { list: { amount_type: string }[] }[] }
  const { list } = await get<Month>(anna, '/api/flows?year=2026&month=12')
  const categories = list.flatMap((day) => day.list.map(({ amount_type }) => amount_type))
  expect(new Set(categories).size).toBe(names.length)
})

test('bills that are still on their way into a match keep their categories, also where it ends before', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const { db } = server.services
  type Config = { types_v3: { expense: { active: { id: number; name: string; count: number }[] } } }
  const teaOf = async (person: Person) => {
    const { types_v3 } = await get<Config>(person, '/api/configs/v2')
    return types_v3.expense.active.find(({ name }) => name === '早茶')
  }
  const icon = `${server.address}/icons/camping.svg`
  await anna.send('POST', '/api/config/type', { flow_type: 'expense', name: '早茶', icon })
  await anna.send('POST', '/api/flows', aBill({ amount_type: '早茶', amount_type_id: 0 }))
  const own = db.selectFrom('bill').selectAll().where('author_id', '=', anna.id)
  const { id: _, ...bill } = await own.executeTakeFirstOrThrow()
  for (let part = 0; part < 5; part += 1) {
    const some = Array.from({ length: 500 }, () => ({ ...bill, request_id: crypto.randomUUID() }))
    await db.insertInto('bill').values(some).execute()
  }
  await db.transaction().execute((change) => createPair(change, ben.id, anna.id))
  const from_type_id = (await teaOf(ben))?.id
  const deletion = { from_type_id, transfer_type: 1 }
  expect((await ben.send('POST', '/api/config/type/delete', deletion)).code).toBe(400)
  expect((await ben.send('PUT', `/api/config/type/${from_type_id}`, { name: '坏', icon })).code).toBe(200)
  await ben.send('DELETE', '/api/match')
  expect(await teaOf(anna)).toMatchObject({ count: 2501 })
})

test('however much a partner brings along, there is room for what the other one plans', async () => {
  const { person: ben } = await aBeginner()
  const anna = await server.aPerson()
  const { db } = server.services
  const theirs = db.selectFrom('pair_member').select('pair_id').where('user_id', '=', ben.id)
  const numbers = sql`(with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < 500)
    select n from numbers)`
  await sql`insert into plan (pair_id, initiator_id, name, cover, method, target, unit, start_day, end_day, is_confirmed)
    select pair_id, initiator_id, n, cover, method, target, unit, start_day, end_day, 1
    from plan join ${numbers} where pair_id in (${theirs})`.execute(db)
  await sql`insert into wish (pair_id, title, cover, target)
    select pair_id, n, '', 100 from (${theirs}) join ${numbers}`.execute(db)
  await match(ben, anna)
  const cover = `${server.address}/fenmo/cover/1.png`
  const method = { method: 'daily', target: 2000, unit: 200, start_time: today, end_time: addDays(today, 9) }
  const wish = { title: '买船', remark: '', cover, target: 1999, end_time: '' }
  expect((await anna.send('POST', '/api/wish', wish)).code).toBe(200)
  expect((await anna.send('POST', '/api/plan', { name: '看海', cover, ...method })).code).toBe(200)
  expect((await ben.send('POST', '/api/plan', { name: '看海', cover, ...method })).code).toBe(400)
})

test('rent and budget find their category also where the former partner has renamed it', async () => {
  const { person: anna } = await aBeginner()
  const { db } = server.services
  const [ben, carl] = [await server.aPerson(), await server.aPerson()]
  await match(ben, anna)
  const namesOf = async (person: Person) => {
    const { types_v3 } = await get<{
      types_v3: { expense: { active: { id: number; name: string; icon: string }[] } }
    }>(person, '/api/configs/v2')
    return types_v3.expense.active
  }
  const [food] = await namesOf(ben)
  const renamed = { name: '本本吃的', icon: food?.icon }
  expect((await ben.send('PUT', `/api/config/type/${food?.id}`, renamed)).code).toBe(200)
  // The mascot has no days left.
  await db
    .updateTable('pair')
    .set({ term_ends_at: '2020-01-01 00:00:00' })
    .where('term_ends_at', 'is not', null)
    .execute()
  await anna.send('DELETE', '/api/match')
  expect(await thingsOf(anna)).toMatchObject({ rules: [['房租', true, 'ta']] })
  await match(carl, anna)
  expect(await thingsOf(anna)).toMatchObject({ rules: [['房租', true, 'ta']], budget: [500_000, [300]] })
  expect((await namesOf(carl)).map(({ name }) => name)).not.toContain('本本吃的')
  // After a long match she is alone: nobody else is left to pay.
  await server.services.db.updateTable('pair').set({ started_at: '2026-01-01 00:00:00' }).execute()
  await anna.send('DELETE', '/api/match')
  expect(await thingsOf(anna)).toMatchObject({ rules: [['房租', true, 'self']] })
})

test('a bill that was brought into a match moves its account again at home', async () => {
  const { person: anna } = await aBeginner()
  await anna.send('POST', '/api/asset', { name: '工资卡', type_name: '工商银行', icon: '', balance: 1000 })
  const asset = async () =>
    (await get<{ list: { id: number; balance: number }[] }>(anna, '/api/assets')).list[0] ?? {
      id: 0,
      balance: 0,
    }
  const bill = aBill({ amount: 10, asset_id: (await asset()).id })
  const { id } = (await anna.send<{ id: number }>('POST', '/api/flows', bill)).data
  const { match: home } = await get<{ match: { id: number } }>(anna, '/api/user/profile')
  const ben = await server.aPerson()
  await match(ben, anna)
  await anna.send('POST', '/api/flows/history', { match_id: home.id, amount_user: null })
  // Whoever ends the match may sign in on another phone before all is done.
  await sql`create trigger sign_out after update of ended_at on pair_member begin
    update session set ended_at = 'now' where user_id = ${sql.lit(ben.id)}; end`.execute(server.services.db)
  await ben.send('DELETE', '/api/match')
  await sql`drop trigger sign_out`.execute(server.services.db)
  expect((await asset()).balance).toBe(990)
  await anna.send('DELETE', `/api/flows/${id}`)
  expect((await asset()).balance).toBe(1000)
})

test('accounts are given back also where the end of a match was cut off', async () => {
  const { api, services } = server
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual', { days: 30 })
  await anna.send('POST', '/api/asset', { name: '工资卡', type_name: '现金', balance: 0 })
  const { list } = await get<{ list: { id: number }[] }>(anna, '/api/assets')
  const asset_id = list[0]?.id ?? 0
  await anna.send('POST', '/api/flows', aBill({ asset_id }))
  const booksOfAccount = async () => {
    const bills = services.db.selectFrom('bill').select('pair_id').where('asset_id', '=', asset_id)
    return (await bills.execute()).map(({ pair_id }) => pair_id)
  }
  const home = await booksOfAccount()
  await ben.send('POST', '/api/match', await get(anna, '/api/match/code'))
  await anna.send('POST', '/api/flows/history', { match_id: home[0] })
  expect(await booksOfAccount()).not.toEqual(home)
  const change = api.change.bind(api)
  const cut = vi
    .spyOn(api, 'change')
    .mockImplementationOnce(change)
    .mockRejectedValueOnce(new Error('cut off'))
  expect((await ben.send('DELETE', '/api/match')).code).toBe(500)
  cut.mockRestore()
  expect(await booksOfAccount()).not.toEqual(home)
  await server.due(giveAccountsOfAllBack, `${today} 09:00`)
  expect(await booksOfAccount()).toEqual(home)
})

test('what the partner has saved stays, and so does what both have made', async () => {
  const { person: anna, plan_id } = await aBeginner()
  const ben = await server.aPerson()
  await match(ben, anna)
  const deposit = { plan_id, amount: 100, date: addDays(today, 1) }
  for (const self of [true, false])
    expect((await ben.send('POST', '/api/plan/record', { ...deposit, self })).code).toBe(200)
  const cover = `${server.address}/fenmo/cover/1.png`
  await anna.send('POST', '/api/wish', { title: '买船', remark: '', cover, target: 1999, end_time: '' })
  await anna.send('DELETE', '/api/match')
  expect(await thingsOf(anna)).toMatchObject({
    plans: [{ self_current: 100, other_current: 100 }],
    wishes: ['看海'],
    rules: [['房租', true, 'ta']],
  })
  const { db } = server.services
  const { pair_id } = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', ben.id)
    .executeTakeFirstOrThrow()
  const ofPair = db.selectFrom('plan').select('id').where('pair_id', '=', pair_id)
  const left = await db.selectFrom('deposit').select('owner_id').where('plan_id', 'in', ofPair).execute()
  expect(left).toEqual([{ owner_id: anna.id }, { owner_id: ben.id }])
})

test('what somebody has saved in the name of a partner of a moment never goes home with that one', async () => {
  const { person: anna } = await aBeginner()
  const ben = await server.aPerson()
  const days = { start_time: addDays(today, -1), end_time: addDays(today, 9) }
  const terms = { name: '随时存', cover: '', method: 'daily_free', target: 1000, unit: 1, ...days }
  const plan_id = (await anna.send<{ id: number }>('POST', '/api/plan', terms)).data.id
  const { plans } = await thingsOf(anna)
  await match(ben, anna)
  const saving = { plan_id, amount: 9_999_900, self: false, date: today }
  expect((await ben.send('POST', '/api/plan/record', saving)).code).toBe(200)
  await ben.send('DELETE', '/api/match')
  vi.setSystemTime(Date.now() + 2000)
  await match(ben, anna)
  await ben.send('DELETE', '/api/match')
  expect((await thingsOf(anna)).plans).toEqual(plans)
})

test('what the same two have made is in their new book again, with what they saved and said', async () => {
  const { person: anna, plan_id: brought } = await aBeginner()
  const [ben, carl] = [await server.aPerson(), await server.aPerson()]
  await match(ben, anna)
  const wishesOf = async (person: Person) =>
    (await get<{ list: { id: number; title: string; system: boolean }[] }>(person, '/api/wishes')).list
  const stock = (await wishesOf(anna)).find(({ system }) => system)
  const cover = `${server.address}/fenmo/cover/1.png`
  const method = { method: 'daily', target: 2000, unit: 200, start_time: today, end_time: addDays(today, 9) }
  const plan = { name: '冰岛', cover, wish_id: stock?.id, ...method }
  const plan_id = (await anna.send<{ id: number }>('POST', '/api/plan', plan)).data.id
  expect((await ben.send('PUT', `/api/plan/confirm/${plan_id}`, { revision: 0 })).code).toBe(200)
  const save = async (person: Person, plan_id: number, date: string) => {
    const deposit = { plan_id, amount: 100, self: true, date }
    return (await person.send<{ record_id: number }>('POST', '/api/plan/record', deposit)).data.record_id
  }
  const saving = await save(anna, plan_id, today)
  await save(ben, plan_id, today)
  await save(ben, brought, addDays(today, 1))
  await ben.send('POST', '/api/flows/comment', { id: saving, text: '加油' })
  await anna.send('POST', '/api/wish', { title: '买船', remark: '', cover, target: 1999, end_time: '' })

  const seenBy = async (person: Person) => ({
    wishes: (await wishesOf(person)).map(({ title }) => title).toSorted(),
    plans: (
      await get<{ in_progress: { name: string; self_current: number; other_current: number }[] }>(
        person,
        '/api/plans',
      )
    ).in_progress
      .map(({ name, self_current, other_current }) => [name, self_current, other_current])
      .toSorted(),
    saved: (await get<{ total_store: number }>(person, `/api/flows?year=${year}&month=${month}`)).total_store,
  })
  const before = [await seenBy(anna), await seenBy(ben)]
  expect(before[1]).toMatchObject({
    saved: 500,
    plans: [
      ['冰岛', 100, 100],
      ['看海', 200, 100],
    ],
  })
  for (const _ of ['once', 'twice']) {
    await anna.send('DELETE', '/api/match')
    await match(carl, anna)
    expect(await seenBy(carl)).toMatchObject({ saved: 200, plans: [['看海', 100, 100]] })
    await anna.send('DELETE', '/api/match')
    await match(ben, anna)
    expect([await seenBy(anna), await seenBy(ben)]).toEqual(before)
    expect(await get(ben, `/api/flows/${saving}`)).toMatchObject({ comments: [{ text: '加油' }] })
  }
})

test.each([
  ['with the mascot', aBeginner],
  ['and in the next match', async () => ({ person: await server.aPerson() })],
])('own notes of a match are there after it %s, for others once the two match again', async (_, begin) => {
  const { person: anna } = await begin()
  const [ben, carl] = [await server.aPerson(), await server.aPerson()]
  const day = addDays(today, -1)
  const notes = async (person: Person) => {
    const { self, ta } = await get<Record<'self' | 'ta', { title: string }>>(person, `/api/journal/${day}`)
    return [self.title, ta.title]
  }
  await match(ben, anna)
  const image = `${server.address}/icons/journal/flat-woman.svg`
  const note = { title: '大出血', image, status_id: 4, content: '给本本买礼物', flow_ids: [], date: day }
  expect((await anna.send('POST', '/api/journal', note)).code).toBe(200)
  expect(await notes(ben)).toEqual(['', '大出血'])
  const ofAnna = server.services.db.selectFrom('journal_entry').selectAll().where('user_id', '=', anna.id)
  const before = await ofAnna.execute()
  await anna.send('DELETE', '/api/match')
  if (begin === aBeginner) expect(await notes(anna)).toEqual(['大出血', ''])
  await match(carl, anna)
  // Somebody may have thousands of long ones: none is written anew.
  expect(await ofAnna.execute()).toEqual(before)
  expect([await notes(anna), await notes(carl)]).toEqual([
    ['大出血', ''],
    ['', ''],
  ])
  await anna.send('DELETE', '/api/match')
  await match(ben, anna)
  expect(await notes(ben)).toEqual(['', '大出血'])
})

test('what somebody has written alone about own savings stays, and what is meant for one partner goes to no other', async () => {
  const { person: anna, plan_id } = await aBeginner()
  const { self } = await get<{ self: { id: number }[] }>(anna, `/api/plan/${plan_id}`)
  const id = self[0]?.id
  const said = async (person: Person) =>
    (await get<{ comments: { text: string }[] }>(person, `/api/flows/${id}`)).comments.map(({ text }) => text)
  const say = (person: Person, text: string) => person.send('POST', '/api/flows/comment', { id, text })
  await say(anna, '加油')
  const [ben, carl] = [await server.aPerson(), await server.aPerson()]
  await match(ben, anna)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1000 })
  await say(anna, '给本本')
  await say(ben, '坏')
  expect(await said(ben)).toEqual(['加油', '给本本', '坏'])
  await ben.send('DELETE', '/api/match')
  await match(carl, anna)
  expect(await said(carl)).toEqual(['加油'])
  vi.useRealTimers()
})

test('scheduled bills of two people have ended when they are together again, and can go on', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await match(anna, ben)
  const { date: _, flow_time: __, ...values } = aBill({ remark: '房租', amount: 3200 })
  const monthly = { method: 'daily', period: 'daily_every', end_time: '', forever: true }
  const rule = { ...values, ...monthly, start_time: addDays(today, 1) }
  expect((await anna.send('POST', '/api/regular', rule)).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  await server.due(bookDueRules, addDays(today, 3))
  await match(ben, anna)
  const rules = () => get<Record<'in_progress' | 'finished', { id: number }[]>>(anna, '/api/regulars?page=1')
  const { in_progress, finished } = await rules()
  expect([in_progress, finished]).toMatchObject([[], [{ remark: '房租', amount: 3200 }]])
  expect((await anna.send('PUT', `/api/regular/${finished[0]?.id}`, rule)).code).toBe(200)
  expect((await rules()).in_progress).toMatchObject([{ remark: '房租' }])
  await server.due(bookDueRules, addDays(today, 1))
  const search = { keyword: '房租', page: 1, page_size: 30 }
  const { data } = await ben.send<{ list: object[] }>('POST', '/api/flows/search', search)
  expect(data.list).toHaveLength(1)
})

test('a new match counts as the last one of the same two did, or as both have counted alone', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  const [newcomer, saver] = [await server.aPerson(), await server.aPerson()]
  const set = async (person: Person, currency_code: string, currency_symbol: string, start_day: number) => {
    await person.send('PUT', '/api/settings/currency', { currency_code, currency_symbol })
    await person.send('PUT', '/api/settings/start-day', { start_day })
  }
  for (const person of [anna, ben, carl]) {
    await person.send('POST', '/api/match/virtual', { days: 30 })
    await set(person, '日元（JPY）', 'JP¥', 2)
  }
  const settingsIn = async (person: Person) => [
    (await get<{ currency_symbol: string }>(person, '/api/settings/currency')).currency_symbol,
    (await get<{ start_day: number }>(person, '/api/settings/start-day')).start_day,
  ]
  await match(ben, anna)
  expect(await settingsIn(ben)).toEqual(['JP¥', 2])
  await set(ben, '美元（USD）', '$', 15)
  await anna.send('DELETE', '/api/match')
  await match(anna, ben)
  expect(await settingsIn(anna)).toEqual(['$', 15])
  await anna.send('DELETE', '/api/match')
  await set(carl, '美元（USD）', '$', 2)
  await match(carl, anna)
  expect(await settingsIn(anna)).toEqual(['¥', 2])

  // Who has never chosen anything goes along, but not their savings.
  await carl.send('DELETE', '/api/match')
  await set(carl, '美元（USD）', '$', 2)
  await match(newcomer, carl)
  expect(await settingsIn(newcomer)).toEqual(['$', 2])
  await carl.send('DELETE', '/api/match')
  await saver.send('POST', '/api/match/virtual', { days: 30 })
  const month = bookMonthOfDay(today, 1)
  await saver.send('PATCH', '/api/targets/v2', { ...month, total_target: 300_000, user_id: saver.id })
  await match(saver, carl)
  expect(await settingsIn(saver)).toEqual(['¥', 2])
})

test('what the same two have planned for a month holds in their new book, under its categories', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await match(ben, anna)
  // The 28th is in the month that began then, all other days in the one before.
  await anna.send('PUT', '/api/settings/start-day', { start_day: 28 })
  const present = bookMonthOfDay(today, 28)
  const icon = `${server.address}/icons/camping.svg`
  const camping = { flow_type: 'expense', name: '露营', icon }
  const { data } = await ben.send<{ id: number }>('POST', '/api/config/type', camping)
  const categories = { type_target_list: [{ amount_type_id: data.id, target: 300 }] }
  await anna.send('PATCH', '/api/targets/v2', { ...present, total_target: 500_000, ...categories })
  await anna.send('PATCH', '/api/targets/income', { ...present, target_amount: 900_000 })
  const planned = async () => {
    const query = new URLSearchParams({ year: `${present.year}`, month: `${present.month}` })
    const { both } = await get<{ both: { total_target: number; type_target_list: object[] } }>(
      anna,
      `/api/targets/v3?${query}`,
    )
    const { income_target } = await get<{ income_target: number }>(anna, `/api/targets?${query}`)
    return [income_target, both.total_target, both.type_target_list]
  }
  for (const _ of ['once', 'twice']) {
    await anna.send('DELETE', '/api/match')
    await match(ben, anna)
    const camping = expect.objectContaining({ amount_type_name: '露营', target: 300 })
    expect(await planned()).toEqual([900_000, 500_000, [camping]])
  }
  // Its category is one of this book.
  const kept = { ...present, total_target: 400_000, changed: [] }
  expect((await ben.send('PATCH', '/api/targets/v2', { ...kept, type_target_list: [] })).code).toBe(200)
  expect(await planned()).toMatchObject([900_000, 400_000, [{ target: 300 }]])
})

test('the own budget of a match goes along also without a mascot to go back to', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await match(anna, ben)
  const budget = {
    year,
    month,
    use_prev: false,
    user_id: anna.id,
    total_target: 100_000,
    type_target_list: [],
  }
  expect((await anna.send('PATCH', '/api/targets/v2', budget)).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  await anna.send('POST', '/api/match/virtual')
  expect((await thingsOf(anna)).budget[0]).toBe(100_000)
  await match(carl, anna)
  expect((await thingsOf(anna)).budget[0]).toBe(100_000)
})

test.each([
  ['a match of two minutes at midnight', 1, 0, 12],
  ['a long one, where months begin on the 25th', 25, 20, 12],
  ['one of some days, in which its month has ended', 28, 5, 13],
])('the own budget is home again after %s', async (_, start_day, days, end) => {
  const midnight = new Date(year, end, 1).getTime()
  const minute = 60_000
  vi.setSystemTime(midnight - minute - days * 24 * 60 * minute)
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/match/virtual', { days: 30 })
  await anna.send('PUT', '/api/settings/start-day', { start_day })
  const ownBudget = () => get<object>(anna, `/api/targets/v2?year=${year}&month=12`)
  const { types } = await get<{ types: { expense: { id: number }[] } }>(anna, '/api/configs/v2')
  const food = { amount_type_id: types.expense[0]?.id, target: 300 }
  const budget = { year, month: 12, user_id: anna.id, total_target: 500, type_target_list: [food] }
  expect((await anna.send('PATCH', '/api/targets/v2', budget)).code).toBe(200)
  const date = `${year}-12-28`
  await anna.send('POST', '/api/flows', aBill({ amount_user: anna.id, date, flow_time: `${date} 12:00` }))
  const before = await ownBudget()
  expect(before).toMatchObject({ type_target_list: [{ target: 300, expense: aBill().amount }] })
  await match(ben, anna)
  vi.setSystemTime(midnight + minute)
  await anna.send('DELETE', '/api/match')
  expect(await ownBudget()).toEqual(before)
})

test.each([
  [1, 25, '02-03'],
  [25, 10, '03-05'],
])(
  'what the month that runs may cost stays that in a match and after it, where own months began on the %i. and those of the partner on the %i.',
  async (own, others, day) => {
    vi.setSystemTime(new Date(`${year + 1}-${day}T12:00:00`))
    const [anna, ben] = [await server.aPerson(), await server.aPerson()]
    for (const [person, start_day] of [
      [anna, own],
      [ben, others],
    ] as const) {
      await person.send('POST', '/api/match/virtual', { days: 30 })
      await person.send('PUT', '/api/settings/start-day', { start_day })
    }
    const { types } = await get<{ types: { expense: { id: number }[] } }>(anna, '/api/configs/v2')
    const type_target_list = [{ amount_type_id: types.expense[0]?.id, target: 300 }]
    for (const [index, total_target] of [400, 500, 600].entries()) {
      const budget = { year: year + 1, month: index + 1, user_id: anna.id, total_target, type_target_list }
      expect((await anna.send('PATCH', '/api/targets/v2', budget)).code).toBe(200)
    }
    const budgetOf = async (month: BookMonth) => {
      type Budget = { total_target: number; type_target_list: { target: number }[] }
      const budget = await get<Budget>(anna, `/api/targets/v2?year=${month.year}&month=${month.month}`)
      return [budget.total_target, ...budget.type_target_list.map(({ target }) => target)]
    }
    const startDay = async () => (await get<{ start_day: number }>(anna, '/api/settings/start-day')).start_day
    const present = async () => budgetOf(bookMonthOfDay(formatDate(new Date()), await startDay()))
    const all = () => Promise.all([1, 2, 3].map((month) => budgetOf({ year: year + 1, month })))
    const before = await all()
    await match(ben, anna)
    expect(await startDay()).not.toBe(own)
    expect(await present()).toEqual([500, 300])
    await anna.send('DELETE', '/api/match')
    expect(await startDay()).toBe(own)
    expect(await all()).toEqual(before)

    await match(ben, anna)
    const dollars = { currency_code: '美元（USD）', currency_symbol: '$' }
    expect((await ben.send('PUT', '/api/settings/currency', dollars)).code).toBe(200)
    const common = await startDay()
    vi.setSystemTime(Date.now() + 8 * 24 * 60 * 60_000)
    await anna.send('DELETE', '/api/match')
    // What the two have counted in for long is home in the same currency and months.
    expect(await get(anna, '/api/settings/currency')).toMatchObject(dollars)
    expect(await startDay()).toBe(common)
    expect(await present()).toEqual([500, 300])
  },
)

test('the own budget of a month that began in the last one goes along, and nothing that a partner plans takes its place at home', async () => {
  vi.setSystemTime(new Date(year, 12, 5, 12))
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const beginOn = (person: Person, start_day: number) =>
    person.send('PUT', '/api/settings/start-day', { start_day })
  for (const person of [anna, ben]) {
    await person.send('POST', '/api/match/virtual', { days: 30 })
    await beginOn(person, 25)
  }
  const budget = { year, month: 12, user_id: anna.id }
  await anna.send('PATCH', '/api/targets/v2', { ...budget, total_target: 500 })
  const total = async () =>
    (await get<{ total_target: number }>(anna, `/api/targets/v2?year=${year}&month=12`)).total_target
  await match(ben, anna)
  expect(await total()).toBe(500)
  await beginOn(ben, 1)
  await anna.send('DELETE', '/api/match')
  expect(await total()).toBe(500)
  // Where the months of the match begin on the 1st it is over, and stays at home.
  await match(ben, anna)
  expect(await total()).toBe(0)
  expect((await ben.send('PATCH', '/api/targets/v2', { ...budget, total_target: 1 })).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  expect(await total()).toBe(500)
})

test('a category that only a former partner has used comes into no later match with a budget', async () => {
  const [anna, ben, carl] = [await server.aPerson(), await server.aPerson(), await server.aPerson()]
  await match(anna, ben)
  const icon = `${server.address}/icons/camping.svg`
  const category = { flow_type: 'expense', name: '本本的', icon }
  const { data } = await ben.send<{ id: number }>('POST', '/api/config/type', category)
  const type_target_list = [{ amount_type_id: data.id, target: 300 }]
  const budget = { year, month, user_id: anna.id, total_target: 100_000, type_target_list }
  expect((await ben.send('PATCH', '/api/targets/v2', budget)).code).toBe(200)
  await anna.send('DELETE', '/api/match')
  await match(carl, anna)
  expect((await thingsOf(anna)).budget).toEqual([100_000, []])
  expect(JSON.stringify(await get(carl, '/api/configs/v2'))).not.toContain('本本的')
})

test('own budgets count the same bills when the same two match again, whoever has made or renamed the categories', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await ben.send('POST', '/api/match/virtual', { days: 1 })
  await match(anna, ben)
  const icon = `${server.address}/icons/camping.svg`
  const cats = { flow_type: 'expense', name: '猫粮', icon }
  const { data } = await anna.send<{ id: number }>('POST', '/api/config/type', cats)
  const { types } = await get<{ types: { expense: { id: number }[] } }>(anna, '/api/configs/v2')
  const food = types.expense[0]?.id ?? 0
  const type_target_list = [food, data.id].map((amount_type_id) => ({ amount_type_id, target: 300 }))
  const budget = { year, month, user_id: ben.id, total_target: 500, type_target_list }
  expect((await ben.send('PATCH', '/api/targets/v2', budget)).code).toBe(200)
  const bill = { date: today, flow_time: `${today} 08:00`, amount_type_id: food, amount_user: ben.id }
  await ben.send('POST', '/api/flows', aBill(bill))
  expect((await anna.send('PUT', `/api/config/type/${food}`, { name: '吃喝', icon })).code).toBe(200)
  const shown = async () => {
    type Budget = { type_target_list: { amount_type_name: string; target: number; expense: number }[] }
    const { type_target_list } = await get<Budget>(ben, `/api/targets/v2?year=${year}&month=${month}`)
    return type_target_list.map(({ amount_type_name, target, expense }) => [
      amount_type_name,
      target,
      expense,
    ])
  }
  const before = await shown()
  expect(before).toEqual([
    ['吃喝', 300, aBill().amount],
    ['猫粮', 300, 0],
  ])
  // Long enough for the mascot to have gone.
  const { db } = server.services
  const long = { started_at: '2026-01-01 00:00:00' }
  await db.updateTable('pair').set(long).where('term_ends_at', 'is', null).execute()
  await db
    .updateTable('pair')
    .set({ term_ends_at: '2026-01-02 00:00:00' })
    .where('term_ends_at', 'is not', null)
    .execute()
  const { match: ended } = await get<{ match: { id: number } }>(ben, '/api/user/profile')
  await anna.send('DELETE', '/api/match')
  await match(anna, ben)
  await ben.send('POST', '/api/flows/history', { match_id: ended.id, amount_user: null })
  expect(await shown()).toEqual(before)
})

/** Numbers up to `count`, to make many of something. */
const numbers = (count: number) =>
  sql`with recursive number (n) as (values (1) union all select n + 1 from number where n < ${count})`

test('however much is left behind by matches of the same two, the next one begins with as much as one may have', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const { db } = server.services
  await match(anna, ben)
  const ofAnna = sql`(select pair_id from pair_member where user_id = ${anna.id})`
  const terms = { cover: '', target: 2000, unit: 0, start_time: today, end_time: today }
  expect((await anna.send('POST', '/api/plan', { name: '看海', method: 'daily', ...terms })).code).toBe(200)
  const copied = sql`pair_id, initiator_id, cover, method, target, unit, start_day, end_day, is_confirmed`
  await sql`insert into plan (name, ${copied}) ${numbers(600)} select n, ${copied} from number, plan
    where pair_id in ${ofAnna}`.execute(db)
  await sql`insert into wish (pair_id, title, cover, target, completed_at) ${numbers(600)}
    select pair_id, n, '', 1, ${today} from number, ${ofAnna}`.execute(db)
  await anna.send('DELETE', '/api/match')
  await match(ben, anna)
  const plans = await get<{ in_confirm: { name: string }[] }>(anna, '/api/plans')
  const wishes = await get<{ list: { title: string; system: boolean }[] }>(anna, '/api/wishes')
  const made = wishes.list.filter(({ system }) => !system)
  expect([plans.in_confirm.length, plans.in_confirm[0]?.name]).toEqual([500, '600'])
  expect([made.length, made.at(-1)?.title]).toEqual([500, '600'])
})

test('a match begins as quickly with hundreds of equal plans as with others', async () => {
  const costWith = async (name: RawBuilder<unknown>) => {
    const { person: anna, plan_id } = await aBeginner()
    const ben = await server.aPerson()
    await match(ben, anna)
    const saving = { plan_id, amount: 100, self: true, date: addDays(today, 1) }
    expect((await ben.send('POST', '/api/plan/record', saving)).code).toBe(200)
    await anna.send('DELETE', '/api/match')
    // Hers, and the part that stays with what he has saved.
    const copied = sql`pair_id, initiator_id, cover, method, target, unit, start_day, end_day, is_confirmed, brought_by`
    await sql`insert into plan (name, ${copied}) ${numbers(300)} select ${name}, ${copied} from number, plan
      where initiator_id = ${anna.id}`.execute(server.services.db)
    return costOf(() => match(ben, anna))
  }
  const [equal = 0, others = 0] = await leastOfEach(
    () => costWith(sql`name`),
    () => costWith(sql`name || n`),
  )
  expect(equal).toBeLessThan(5 * others)
})

test('a match ends as quickly with budgets for many categories as with budgets for many months', async () => {
  const costWith = async (categories: number, months: number) => {
    const { person: anna } = await aBeginner()
    const ben = await server.aPerson()
    await match(ben, anna)
    const { db } = server.services
    const ofAnna = sql`(select pair_id from pair_member where user_id = ${anna.id} and ended_at is null)`
    await sql`insert into category (pair_id, flow_type, name, picture, sort, custom) ${numbers(categories)}
      select pair_id, 'expense', 'c' || n, '', n, 1 from number, ${ofAnna}`.execute(db)
    await sql`insert into month_budget (pair_id, owner_id, year, month) ${numbers(months)}
      select pair_id, ${anna.id}, ${year + 1} + n / 12, 1 + n % 12 from number, ${ofAnna}`.execute(db)
    await sql`insert into category_budget (budget_id, category_id, target, position)
      select month_budget.id, category.id, 1, 1 from month_budget join category using (pair_id)
      where pair_id in ${ofAnna} and year > ${year} and custom`.execute(db)
    return costOf(() => anna.send('DELETE', '/api/match'))
  }
  const [categories = 0, months = 0] = await leastOfEach(
    () => costWith(300, 36),
    () => costWith(10, 1080),
  )
  expect(categories).toBeLessThan(2 * months)
})
