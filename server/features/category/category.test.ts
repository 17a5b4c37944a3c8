import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { CategoryTypesV3Model } from '../../../shared/records/category'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { mostCategories } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const picture = (name: string) => `${server.address}/icons/${name}.svg`

async function categoriesOf(person: Person, kind: 'expense' | 'income' = 'expense') {
  const { data } = await person.send<{ types_v3: CategoryTypesV3Model }>('GET', '/api/configs/v2')
  return data.types_v3[kind]
}

async function findCategory(person: Person, name: string, kind?: 'income') {
  const { active, in_active } = await categoriesOf(person, kind)
  return [...active, ...in_active].find((category) => category.name === name)
}

async function addCategory(person: Person, name: string, flow_type = 'expense'): Promise<number> {
  const body = { name, icon: picture('pizza'), flow_type }
  return (await person.send<{ id: number }>('POST', '/api/config/type', body)).data.id
}

async function billsOf(person: Person) {
  const { data } = await person.send<{ list: { list: { id: number; amount_type: string }[] }[] }>(
    'GET',
    '/api/flows?year=2026&month=12',
  )
  return data.list.flatMap(({ list }) => list)
}

const aRule = (changes = {}) =>
  aBill({ method: 'monthly', period: '15', start_time: '2099-01-01', forever: true, ...changes })

test('a new category is in the book of both; renamed it has its new face on bills and rules', async () => {
  const { anna, ben } = await server.aPair()
  const id = await addCategory(anna, '早茶')
  expect((await categoriesOf(ben)).active.at(-1)).toMatchObject({ id, custom: true, icon: picture('pizza') })
  await ben.send('POST', '/api/flows', aBill({ amount_type_id: id, amount_type: '早茶' }))
  await ben.send('POST', '/api/regular', aRule({ amount_type_id: id }))

  expect(
    (await ben.send('PUT', `/api/config/type/${id}`, { name: '早点', icon: picture('tooth') })).code,
  ).toBe(200)
  const face = { amount_type: '早点', amount_type_icon: picture('tooth') }
  expect(await billsOf(anna)).toMatchObject([face])
  expect((await ben.send('GET', '/api/regulars?page=1')).data).toMatchObject({ in_progress: [face] })
  expect(await findCategory(anna, '早点')).toMatchObject({ count: 1, regular_count: 1 })
})

test('a new category whose answer got lost can be sent again under another name, unless the partner has renamed it', async () => {
  const { anna, ben } = await server.aPair()
  const send = async (name: string) => {
    const body = { name, icon: picture('pizza'), flow_type: 'expense' }
    return (await anna.send<{ id: number }>('POST', '/api/config/type', body, { 'X-Request-ID': 'new' })).data
      .id
  }
  const id = await send('奶茶')
  expect([await send('奶茶'), await send('饮料')]).toEqual([id, id])
  await ben.send('PUT', `/api/config/type/${id}`, { name: '茶饮', icon: picture('pizza') })
  const other = await send('果汁')
  expect([await findCategory(ben, '茶饮'), await findCategory(ben, '果汁')]).toMatchObject([
    { id },
    { id: other },
  ])
})

test("what a category can't be is refused, and nothing changes", async () => {
  const { anna } = await server.aPair()
  const before = await categoriesOf(anna)
  const id = before.active[0]?.id
  const aCategory = { name: '新的', icon: picture('pizza'), flow_type: 'expense' }
  for (const [change, msg] of [
    [{ name: '  ' }, '请输入自定义名称'],
    [{ name: '一二三四五' }, '类目名称不超过4个字'],
    [{ name: ' 购物 ' }, '该类目名称已存在'],
    [{ icon: picture('sample-tickets') }, '请选择自定义图标'],
    [{ icon: 'https://elsewhere.test/icons/pizza.svg' }, '请选择自定义图标'],
  ] as const) {
    const body = { ...aCategory, ...change }
    expect(await anna.send('POST', '/api/config/type', body)).toMatchObject({ code: 400, msg })
    expect(await anna.send('PUT', `/api/config/type/${id}`, body)).toMatchObject({ code: 400, msg })
  }
  expect(await categoriesOf(anna)).toEqual(before)
  // A name counts within its kind, and its own is never taken.
  expect(await addCategory(anna, '购物', 'income')).toBeGreaterThan(0)
  const own = { name: '餐饮', icon: picture('food') }
  expect((await anna.send('PUT', `/api/config/type/${id}`, own)).code).toBe(200)
})

test('an order counts for what it names; what the partner has added meanwhile keeps its place', async () => {
  const { anna, ben } = await server.aPair()
  const { active } = await categoriesOf(anna, 'income')
  const [first = 0, second = 0, ...others] = active.map(({ id }) => id)
  const added = await addCategory(ben, '分红', 'income')
  const order = { active: [...others, first, 1, first], in_active: [second] }
  await anna.send('PUT', '/api/config/type', { income: order, expense: {} })

  const after = await categoriesOf(ben, 'income')
  expect(after.active.map(({ id }) => id)).toEqual([...others, first, added])
  expect(after.in_active.map(({ id }) => id)).toEqual([second])
  const none = { active: [], in_active: [...others, first, added] }
  expect((await anna.send('PUT', '/api/config/type', { income: none, expense: {} })).msg).toBe(
    '至少保留一个分类',
  )
  expect(await categoriesOf(ben, 'income')).toEqual(after)
})

test.each([
  ['deletes all', 1, [], 0],
  ['moves a part', 2, ['购物', '购物'], 1],
  ['moves all, whatever ids come along', 3, ['购物', '购物', '购物'], 1],
])('a deleted category %s', async (_name, transfer_type, left, rules) => {
  const { anna, ben } = await server.aPair()
  const from = await addCategory(anna, '旧的')
  const to = await findCategory(anna, '购物')
  const ids: number[] = []
  for (const person of [anna, ben, anna]) {
    const { data } = await person.send<{ id: number }>('POST', '/api/flows', aBill({ amount_type_id: from }))
    ids.push(data.id)
  }
  await anna.send('POST', '/api/flows', aBill())
  await ben.send('POST', '/api/regular', aRule({ amount_type_id: from }))
  const body = { from_type_id: from, transfer_type, to_type_id: to?.id, transfer_ids: ids.slice(1) }
  expect((await anna.send('POST', '/api/config/type/delete', body)).code).toBe(200)

  expect((await billsOf(ben)).map(({ amount_type }) => amount_type)).toEqual(['餐饮', ...left])
  expect(await findCategory(ben, '旧的')).toBeUndefined()
  expect(await findCategory(ben, '购物')).toMatchObject({ count: left.length, regular_count: rules })
})

test('a deletion that would lose more than was meant is refused', async () => {
  const { anna } = await server.aPair()
  const stranger = await server.aPerson()
  const from = await addCategory(anna, '旧的')
  await anna.send('POST', '/api/flows', aBill({ amount_type_id: from }))
  const income = await findCategory(anna, '工资', 'income')
  const theirs = await findCategory(stranger, '购物')
  for (const change of [
    { to_type_id: from },
    { to_type_id: income?.id },
    { to_type_id: theirs?.id },
    { to_type_id: null },
    { transfer_type: 2 },
    { transfer_type: 4 },
    { from_type_id: theirs?.id },
  ]) {
    const body = { from_type_id: from, transfer_type: 3, to_type_id: theirs?.id, ...change }
    expect((await anna.send('POST', '/api/config/type/delete', body)).code).not.toBe(200)
  }
  const { active } = await categoriesOf(anna, 'income')
  const others = active.slice(1).map(({ id }) => id)
  await anna.send('PUT', '/api/config/type', { income: { in_active: others }, expense: {} })
  const last = { from_type_id: active[0]?.id, transfer_type: 1 }
  expect((await anna.send('POST', '/api/config/type/delete', last)).msg).toBe('至少保留一个分类')
  expect(await findCategory(anna, '旧的')).toMatchObject({ count: 1 })
})

test('a category of another book can be neither seen nor changed', async () => {
  const { anna } = await server.aPair()
  const stranger = await server.aPerson()
  const id = await addCategory(anna, '私房')
  await anna.send('POST', '/api/flows', aBill({ amount_type_id: id }))
  expect((await stranger.send('GET', `/api/flows/v2?type=${id}&lastID=0&limit=500`)).data).toEqual({
    list: [],
  })
  const face = { name: '别人', icon: picture('pizza') }
  expect((await stranger.send('PUT', `/api/config/type/${id}`, face)).code).toBe(404)
  const order = { active: [], in_active: [id] }
  await stranger.send('PUT', '/api/config/type', { expense: order, income: {} })
  const deletion = { from_type_id: id, transfer_type: 1 }
  expect((await stranger.send('POST', '/api/config/type/delete', deletion)).code).toBe(404)
  expect((await categoriesOf(anna)).active.at(-1)).toMatchObject({ id, name: '私房', count: 1 })
})

test('the bills of a category come page by page, by day with the newest first', async () => {
  const { anna } = await server.aPair()
  const type = await addCategory(anna, '长的')
  for (const day of [3, 1, 2, 2, 1]) {
    const date = `2026-12-0${day}`
    await anna.send('POST', '/api/flows', aBill({ amount_type_id: type, date, flow_time: `${date} 08:00` }))
  }
  const seen: string[] = []
  let lastID = 0
  for (const _ of [1, 2, 3]) {
    const { data } = await anna.send<{ list: { date: string; list: { id: number }[] }[] }>(
      'GET',
      `/api/flows/v2?type=${type}&lastID=${lastID}&limit=2`,
    )
    seen.push(...data.list.flatMap(({ date, list }) => list.map(({ id }) => `${date.slice(-1)} ${id}`)))
    lastID = data.list.at(-1)?.list.at(-1)?.id ?? 0
  }
  expect(seen.map((bill) => bill[0]).join('')).toBe('32211')
  expect(new Set(seen).size).toBe(5)
  await anna.send('DELETE', `/api/flows/${lastID}`)
  expect((await anna.send('GET', `/api/flows/v2?type=${type}&lastID=${lastID}&limit=2`)).code).toBe(400)
})

test('a bill takes the face of its category, also when the phone knows only an old one', async () => {
  const { anna } = await server.aPair()
  const stranger = await server.aPerson()
  const theirs = await addCategory(stranger, '没有')
  const other = await findCategory(anna, '其他')
  const save = (changes = {}) => anna.send('POST', '/api/flows', aBill(changes))
  const old = { amount_type_id: theirs, amount_type: '其他', amount_type_icon: 'http://a/b.png' }
  expect((await save(old)).data).toMatchObject({ amount_type_id: other?.id, amount_type_icon: other?.icon })
  expect(await save({ amount_type_id: theirs, amount_type: '没有' })).toMatchObject({
    code: 400,
    msg: '该类目已被删除，请重新选择',
  })

  // An editor that was open while the category went.
  const id = await addCategory(anna, '旧的')
  const { data: bill } = await save({ amount_type_id: id })
  const transfer = { from_type_id: id, transfer_type: 3, to_type_id: other?.id }
  await anna.send('POST', '/api/config/type/delete', transfer)
  const change = aBill({ amount_type_id: id, amount_type: '旧的', amount: 7, changed: ['amount'] })
  expect((await anna.send('PUT', `/api/flows/${bill.id}`, change)).data).toMatchObject({
    amount: 7,
    amount_type: '其他',
  })
})

test('people bring their categories into a pairing, and take along what they have made or used', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  for (const person of [anna, ben]) await person.send('POST', '/api/match/virtual', { days: 3 })
  const shared = [await addCategory(anna, '共有'), await addCategory(ben, '共有')]
  await addCategory(ben, '小本')
  const { data } = await anna.send<{ code: string }>('GET', '/api/match/code')
  expect((await ben.send('POST', '/api/match', data)).code).toBe(200)
  const both = (await categoriesOf(anna)).active
  expect(both.filter(({ name }) => name === '共有')).toHaveLength(1)
  expect(both.some(({ name }) => name === '小本')).toBe(true)
  expect(both.some(({ id }) => shared.includes(id))).toBe(false)

  await addCategory(anna, '一起')
  // What the partner has put a bill under is no choice of hers.
  const rude = { amount_type: '小本骂', amount_type_id: await addCategory(ben, '小本骂') }
  const { id } = (await anna.send<{ id: number }>('POST', '/api/flows', aBill())).data
  expect((await ben.send('PUT', `/api/flows/${id}`, aBill(rude))).data).toMatchObject(rude)
  await ben.send('DELETE', '/api/match')
  const left = async (person: Person) =>
    (await categoriesOf(person)).active.map(({ name }) => name).filter((name) => /共有|小本|一起/.test(name))
  expect([await left(anna), await left(ben)]).toEqual([
    ['共有', '一起'],
    ['共有', '小本', '小本骂'],
  ])
})

test('a book has so many categories of a kind, and a partner gets no more of an endless list than that', async () => {
  const [anna, carl] = [await server.aPerson(), await server.aPerson()]
  await addCategory(anna, '早茶')
  await sql`with recursive number (value) as (select 1 union all select value + 1 from number where value < 40000)
    insert into category (user_id, flow_type, name, picture, sort, active)
    select ${carl.id}, 'expense', value, 'pizza.svg', 100, 0 from number`.execute(server.services.db)
  const countOf = async (person: Person) => {
    const { active, in_active } = await categoriesOf(person)
    return active.length + in_active.length
  }
  const own = await countOf(anna)
  expect(await countOf(carl)).toBeGreaterThan(40_000)
  const another = { name: '多余', icon: picture('pizza'), flow_type: 'expense' }
  expect((await carl.send('POST', '/api/config/type', another)).msg).toContain(
    `最多 ${mostCategories} 个类目`,
  )
  await carl.send('POST', '/api/flows', aBill({ amount_type: '39999', amount_type_id: null }))

  const { data } = await carl.send<{ code: string }>('GET', '/api/match/code')
  await anna.send('POST', '/api/match', data)
  expect(await countOf(anna)).toBe(mostCategories + 1)
  expect(await findCategory(anna, '39999')).toMatchObject({ count: 1 })
  await anna.send('DELETE', '/api/match')
  expect(await countOf(anna)).toBe(own)
})

test('a name that one gives to a common category goes on with that one alone; nobody is left without any', async () => {
  const { anna, ben } = await server.aPair()
  const { active } = await categoriesOf(ben)
  const food = active.find(({ name }) => name === '餐饮')
  await ben.send('POST', '/api/flows', aBill({ amount_type_id: food?.id }))
  await ben.send('PUT', `/api/config/type/${food?.id}`, { name: '去死', icon: picture('pizza') })
  await ben.send('DELETE', '/api/match')
  expect([await findCategory(anna, '去死'), await findCategory(ben, '餐饮')]).toEqual([undefined, undefined])
  expect([await findCategory(anna, '餐饮'), await findCategory(ben, '去死')]).not.toContain(undefined)
})

test("the mascot's book doesn't bring back what somebody has renamed or deleted meanwhile, but what the partner has", async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await ben.send('POST', '/api/match/virtual', { days: 3 })
  const ids = [await addCategory(ben, '早茶'), await addCategory(ben, '夜宵'), await addCategory(ben, '零嘴')]
  const { data: bill } = await ben.send('POST', '/api/flows', aBill({ amount_type_id: ids[0] }))
  const { data } = await anna.send<{ code: string }>('GET', '/api/match/code')
  await ben.send('POST', '/api/match', data)
  const [tea, supper, snack] = await Promise.all(
    ['早茶', '夜宵', '零嘴'].map((name) => findCategory(anna, name)),
  )
  await ben.send('PUT', `/api/config/type/${tea?.id}`, { name: '下午茶', icon: picture('pizza') })
  await anna.send('PUT', `/api/config/type/${snack?.id}`, { name: '坏茶', icon: picture('pizza') })
  await ben.send('POST', '/api/config/type/delete', { from_type_id: supper?.id, transfer_type: 1 })
  await anna.send('DELETE', '/api/match')

  const { active, in_active } = await categoriesOf(ben)
  const added = (list: { name: string }[]) =>
    list.map(({ name }) => name).filter((name) => /茶|夜宵|零嘴/.test(name))
  // The old bill keeps its own.
  expect([added(active), added(in_active)]).toEqual([['下午茶', '零嘴'], ['早茶']])

  const order = { active: [in_active.find(({ name }) => name === '早茶')?.id], in_active: [] }
  await ben.send('PUT', '/api/config/type', { expense: order, income: {} })
  await ben.send('DELETE', `/api/flows/${bill.id}`)
  await ben.send('POST', '/api/match', (await anna.send('GET', '/api/match/code')).data)
  await anna.send('DELETE', '/api/match')
  expect(added((await categoriesOf(ben)).active)).toContain('早茶')
})

test('bills from before a match stand under the category that both have', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  for (const person of [anna, ben]) {
    await person.send('POST', '/api/flows', aBill({ amount_type_id: await addCategory(person, '共有') }))
  }
  const { data } = await anna.send<{ code: string }>('GET', '/api/match/code')
  await ben.send('POST', '/api/match', data)
  expect(await findCategory(anna, '共有')).toMatchObject({ count: 2 })
})

test('whoever puts an own bill under a common category that only the partner still has, has it again', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const fruitOf = async (person: Person) => (await findCategory(person, '水果'))?.id
  const deletion = { from_type_id: await fruitOf(anna), transfer_type: 1 }
  await anna.send('POST', '/api/config/type/delete', deletion)
  const { data: bill } = await anna.send<{ id: number }>('POST', '/api/flows', aBill())
  const { data } = await anna.send<{ code: string }>('GET', '/api/match/code')
  await ben.send('POST', '/api/match', data)
  const moved = aBill({ amount_type: '水果', amount_type_id: await fruitOf(anna) })
  expect((await anna.send('PUT', `/api/flows/${bill.id}`, moved)).code).toBe(200)
  await ben.send('DELETE', '/api/match')
  expect(await findCategory(anna, '水果')).toMatchObject({ count: 1 })
})
