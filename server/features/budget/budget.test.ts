import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ScopedBudgetModel } from '../../../shared/records/budget'
import { AppTypesConfig } from '../../../shared/records/category'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const december = { year: 2026, month: 12 }
const save = (person: Person, body: object, headers = {}) =>
  person.send('PATCH', '/api/targets/v2', { ...december, use_prev: false, ...body }, headers)
const list = (...targets: [id: number, target: number][]) => ({
  type_target_list: targets.map(([amount_type_id, target]) => ({ amount_type_id, target, expense: 99 })),
})

const budgetsOf = async (person: Person, { year, month } = december) =>
  (await person.send<ScopedBudgetModel>('GET', `/api/targets/v3?year=${year}&month=${month}`)).data
/** Id and amount of the category budgets that both share. */
async function sharedTargets(person: Person) {
  const { type_target_list } = (await budgetsOf(person)).both
  return type_target_list?.map(({ amount_type_id, target }) => [amount_type_id, target])
}

async function aBook() {
  const { anna, ben } = await server.aPair()
  const { types_v3 } = AppTypesConfig.fromJson((await anna.send('GET', '/api/configs/v2')).data)
  const [food = 0, travel = 0, coffee = 0] = types_v3.expense.active.map(({ id }) => id)
  return { anna, ben, food, travel, coffee, salary: types_v3.income.active[0]?.id ?? 0 }
}

test('each owner has a budget of its own, beside what the bookkeeping month has cost', async () => {
  const { anna, ben, food, travel } = await aBook()
  await anna.send('PUT', '/api/settings/start-day', { start_day: 25 })
  const spend = (amount: number, amount_user: number | null, date: string, category = food) =>
    anna.send('POST', '/api/flows', aBill({ amount, amount_user, date, amount_type_id: category }))
  await spend(100, anna.id, '2026-12-25')
  await spend(30, anna.id, '2027-01-24', travel)
  await spend(7, ben.id, '2027-01-10')
  await spend(5, null, '2026-12-31')
  await spend(1000, anna.id, '2026-12-24')
  await save(anna, { user_id: anna.id, total_target: 62_000, ...list([food, 5000], [travel, 0]) })
  await save(anna, { user_id: ben.id, total_target: 100 })
  await save(anna, { total_target: 10 })

  const { self, ta, both } = await budgetsOf(anna)
  expect(self).toMatchObject({
    total_expense: 130,
    total_target: 62_000,
    daily_target: 2000,
    has_prev: false,
  })
  expect(self.type_target_list).toEqual([
    {
      amount_type_id: food,
      expense: 100,
      target: 5000,
      amount_type_icon: expect.stringContaining('http'),
      amount_type_name: expect.any(String),
    },
    expect.objectContaining({ amount_type_id: travel, expense: 30, target: 0 }),
  ])
  expect([ta, both]).toMatchObject([
    { total_expense: 7, total_target: 100 },
    { total_expense: 5, total_target: 10 },
  ])
  expect(await budgetsOf(ben)).toEqual({ self: ta, ta: self, both })
  expect((await ben.send('GET', '/api/targets/v2?year=2026&month=12')).data).toEqual(ta)

  const targets = { expense_target: 62_110, income_target: 0, store_target: 0 }
  expect((await anna.send('GET', '/api/targets?year=2026&month=12')).data).toMatchObject(targets)
  for (const path of ['/api/flows?', '/api/flows/expense?'])
    expect((await ben.send('GET', `${path}year=2026&month=12`)).data).toMatchObject({
      ...targets,
      self_target: 100,
      ta_target: 62_000,
    })
})

test('two who edit one list keep what the other has done; the partner hears of it', async () => {
  const { anna, ben, food, travel, coffee } = await aBook()
  await save(anna, { total_target: 900, ...list([food, 100]) })
  expect(await sharedTargets(ben)).toEqual([[food, 100]])

  // Both had the list with food on their screen.
  await save(anna, { ...list([travel, 20], [food, 100]), changed: [travel] })
  await save(ben, { ...list([coffee, 30], [food, 100]), changed: [coffee] })
  await save(anna, { ...list([travel, 20], [food, 150]), changed: [food] })
  expect(await sharedTargets(ben)).toEqual([
    [coffee, 30],
    [travel, 20],
    [food, 150],
  ])
  await save(ben, { ...list([coffee, 30]), changed: [food] })
  await save(ben, { total_target: 800, type_target_list: null })
  expect(await sharedTargets(anna)).toEqual([
    [coffee, 30],
    [travel, 20],
  ])
  await save(anna, list())
  expect((await budgetsOf(anna)).both).toMatchObject({ total_target: 800, type_target_list: [] })

  const { db } = server.services
  const told = await db.selectFrom('live_message').select('text').where('user_id', '=', ben.id).execute()
  expect(told.map(({ text }) => JSON.parse(text).type)).toEqual([3, 3, 3, 3])
})

test('an empty month takes over the last one, also across the turn of the year', async () => {
  const { anna, food } = await aBook()
  const january = { year: 2027, month: 1 }
  await save(anna, { user_id: anna.id, total_target: 900, ...list([food, 100]) })
  expect(await budgetsOf(anna, january)).toMatchObject({
    self: { has_prev: true },
    both: { has_prev: false },
  })
  expect((await save(anna, { ...january, use_prev: true })).msg).toBe('上个月还没有设置预算哦~')

  expect((await save(anna, { ...january, use_prev: true, user_id: anna.id })).code).toBe(200)
  const { self } = await budgetsOf(anna, january)
  expect(self).toMatchObject({ total_target: 900, type_target_list: [{ amount_type_id: food, target: 100 }] })
})

test('what is wrong or belongs to others is refused and changes nothing', async () => {
  const { anna, ben, food, salary } = await aBook()
  const stranger = await server.aPerson()
  const theirs = await aBook()
  await save(anna, { total_target: 900, ...list([food, 100]) })
  const before = await budgetsOf(anna)
  for (const body of [
    { user_id: stranger.id, total_target: 1 },
    { total_target: -1 },
    { total_target: '500' },
    { total_target: 1.5 },
    { month: 13, total_target: 1 },
    { total_target: 1, ...list([food, -1]) },
    { total_target: 1, ...list([salary, 5]) },
    { total_target: 1, ...list([theirs.food, 5]) },
  ]) {
    expect(await save(ben, body)).toMatchObject({ code: 400, msg: expect.stringMatching(/[\u4e00-\u9fff]/) })
  }
  // Its category was deleted meanwhile.
  expect((await save(anna, list([food, 100], [987_654, 5]))).code).toBe(200)
  expect(await budgetsOf(anna)).toEqual(before)

  expect((await save(stranger, { total_target: 5 })).msg).toBe('匹配搭子后才能设置预算哦~')
  expect((await save(stranger, { user_id: anna.id, total_target: 5 })).code).toBe(400)
  expect((await budgetsOf(stranger)).both).toMatchObject({ total_target: 0, type_target_list: [] })
})

test('nobody sets budgets for years ahead, which all go along into each next match', async () => {
  const { anna, food } = await aBook()
  const year = new Date().getFullYear() + 3
  expect((await save(anna, { year, ...list([food, 100]) })).msg).toBe('最多提前2年设置预算哦~')
})
