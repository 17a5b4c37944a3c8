import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { PlanTargetModel } from '../../../shared/records/budget'
import { AppTypesConfig } from '../../../shared/records/category'
import { type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const december = { year: 2026, month: 12 }
const plan = (person: Person, kind: string, target_amount: unknown, month = {}) =>
  person.send('PATCH', `/api/targets/${kind}`, { ...december, target_amount, ...month })
const targetsOf = async (person: Person) =>
  (await person.send<PlanTargetModel>('GET', '/api/targets?year=2026&month=12')).data

test('an expense target changes the shared budget, and never what the two have set for themselves', async () => {
  const { anna, ben } = await server.aPair()
  const { types_v3 } = AppTypesConfig.fromJson((await anna.send('GET', '/api/configs/v2')).data)
  const type_target_list = [{ amount_type_id: types_v3.expense.active[0]?.id, target: 40 }]
  const budget = (user_id: number | null, total_target: number) =>
    anna.send('PATCH', '/api/targets/v2', { ...december, user_id, total_target, type_target_list })
  await budget(anna.id, 300)
  await budget(ben.id, 200)
  await budget(null, 50)

  expect((await plan(anna, 'expense', 1000)).code).toBe(200)
  expect((await plan(anna, 'income', 7000)).code).toBe(200)
  expect((await plan(ben, 'income', 8000)).code).toBe(200)
  expect(await targetsOf(ben)).toEqual({
    expense_target: 1000,
    self_target: 200,
    ta_target: 300,
    income_target: 8000,
    store_target: 0,
    plan_info: [],
  })
  const shown = async () => (await anna.send('GET', '/api/targets/v3?year=2026&month=12')).data
  const budgets = {
    self: { total_target: 300 },
    ta: { total_target: 200 },
    both: { total_target: 500, type_target_list },
  }
  expect(await shown()).toMatchObject(budgets)
  expect(await plan(ben, 'expense', 499)).toMatchObject({ code: 400, msg: '不能低于你们各自预算的总和哦~' })
  expect(await shown()).toMatchObject(budgets)
  expect((await plan(ben, 'expense', 500)).code).toBe(200)
  expect(await shown()).toMatchObject({ both: { total_target: 0 } })

  const told = await server.services.db
    .selectFrom('live_message')
    .select('text')
    .where('user_id', '=', anna.id)
    .execute()
  expect(told.map(({ text }) => JSON.parse(text).type)).toEqual([3, 3])
})

test('what is no amount or no month, and a target without a partner, changes nothing', async () => {
  const { anna } = await server.aPair()
  const stranger = await server.aPerson()
  for (const kind of ['expense', 'income']) {
    await plan(anna, kind, 900)
    const refused = [
      await plan(anna, kind, -1),
      await plan(anna, kind, '500'),
      await plan(anna, kind, 0.5),
      await plan(anna, kind, undefined),
      await plan(anna, kind, 500, { month: 13 }),
      await plan(stranger, kind, 500),
    ]
    expect(refused.map(({ code, msg }) => [code, /[\u4e00-\u9fff]/.test(msg)])).toEqual(
      refused.map(() => [400, true]),
    )
  }
  expect(await targetsOf(anna)).toMatchObject({ expense_target: 900, income_target: 900 })
  expect(await targetsOf(stranger)).toMatchObject({ expense_target: 0, income_target: 0 })
})

test('what is planned for the month that runs stays that when months begin on another day, and no other plan is lost', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-02-03T12:00:00') })
  const { anna, ben } = await server.aPair()
  const planned = async (month: number) => {
    const { data } = await ben.send<PlanTargetModel>('GET', `/api/targets?year=2027&month=${month}`)
    return [data.income_target, data.self_target, data.ta_target, data.expense_target]
  }
  const february = { year: 2027, month: 2 }
  await plan(anna, 'income', 9000, february)
  await plan(anna, 'expense', 1000, february)
  for (const [user_id, total_target] of [
    [anna.id, 300],
    [ben.id, 200],
  ])
    await anna.send('PATCH', '/api/targets/v2', { ...february, user_id, total_target })
  const beginOn = (start_day: number) => anna.send('PUT', '/api/settings/start-day', { start_day })
  expect((await beginOn(25)).code).toBe(200)
  expect([await planned(1), await planned(2)]).toEqual([
    [9000, 200, 300, 1500],
    [9000, 200, 300, 1500],
  ])
  await plan(anna, 'income', 1, { year: 2027, month: 1 })
  await beginOn(1)
  expect((await planned(2))[0]).toBe(9000)
  vi.useRealTimers()
})
