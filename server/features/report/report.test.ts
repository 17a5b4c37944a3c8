import { afterAll, beforeAll, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import { CalenderType } from '../../../shared/records/billChoices'
import { bookOf } from '../../core/book'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { trendsOf } from './figures'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

type Figures = Record<string, number>
type Ranking = Figures & { list: { amount: number; datetime: string }[] }
type Trends = Record<'all' | 'both' | 'self' | 'ta', Figures>

const may = 'begin=2025-05-01&end=2025-05-31'
const bookBill = (person: Person, changes: Record<string, unknown>) =>
  person.send('POST', '/api/flows', aBill(changes), { 'X-Request-ID': crypto.randomUUID() })
const trends = async (person: Person, query: string) =>
  (await person.send<Trends>('GET', `/api/flows/trends?${query}`)).data
const forms = async (person: Person, query: string) =>
  (await person.send<{ trend: Record<string, unknown>[] }>('GET', `/api/forms?${query}`)).data.trend

test('a period is told from the side of the caller, beside the one before it', async () => {
  const { anna, ben } = await server.aPair()
  await bookBill(anna, { date: '2025-03-15', amount: 3100, amount_user: anna.id })
  await bookBill(anna, { date: '2025-04-14', amount: 900, amount_user: ben.id })
  await bookBill(ben, { date: '2025-03-14', amount: 2000, amount_user: anna.id })
  await bookBill(ben, { date: '2025-04-15', amount: 70_000 })
  await server.services.db.updateTable('pair').set({ start_day: 15 }).execute()

  const march = 'date_type=month&begin=2025-03-15&end=2025-04-14'
  const ofAnna = await trends(anna, march)
  expect(ofAnna).toMatchObject({
    all: { total_monthly_expense: 4000, total_monthly_expense_change: 100, monthly_daily_avg_expense: 129 },
    self: { total_monthly_expense: 3100, total_monthly_expense_change: 55, monthly_daily_avg_expense: 100 },
    ta: { total_monthly_expense: 900, total_monthly_expense_change: 100 },
    both: { total_monthly_expense: 0, total_monthly_expense_change: 0 },
  })
  const ofBen = await trends(ben, march)
  expect([ofBen.self, ofBen.ta]).toEqual([ofAnna.ta, ofAnna.self])
  // The year runs from 1 January; two of its months have bills.
  expect((await trends(anna, 'date_type=year&year=2025')).all).toMatchObject({
    total_yearly_expense: 76_000,
    yearly_monthly_avg_expense: 38_000,
    yearly_daily_avg_expense: 208,
  })
})

test('what is left of a month counts from its own budget, also in a week', async () => {
  const { anna } = await server.aPair()
  await bookBill(anna, { date: '2025-06-01', amount: 2500, amount_user: anna.id })
  await bookBill(anna, { date: '2025-06-30', amount: 500, amount_user: anna.id })
  const budget = { year: 2025, month: 6, use_prev: false, total_target: 10_000, user_id: anna.id }
  expect(await anna.send('PATCH', '/api/targets/v2', budget)).toMatchObject({ code: 200 })
  for (const query of [
    'date_type=month&begin=2025-06-01&end=2025-06-30',
    'date_type=week&begin=2025-06-30&end=2025-07-06',
  ]) {
    const { all, self, ta, both } = await trends(anna, query)
    const left = [all, self, ta, both].map(({ remaining_target }) => remaining_target)
    expect(left).toEqual([7000, 7000, undefined, undefined])
  }
})

test('in the week on which a month begins, its budget counts from then on', async () => {
  const { anna } = await server.aPair()
  const budget = { year: 2025, use_prev: false, user_id: anna.id }
  for (const [month, total_target] of [
    [6, 10_000],
    [7, 20_000],
  ])
    await anna.send('PATCH', '/api/targets/v2', { ...budget, month, total_target })
  const leftOn = async (today: string) => {
    const week = { from: '2025-06-30', until: '2025-07-07' }
    const { db } = server.services
    const { remaining_target } = await trendsOf(db, await bookOf(db, anna.id), CalenderType.week, week, today)
    return remaining_target
  }
  expect([await leftOn('2025-06-30'), await leftOn('2025-07-01'), await leftOn('2025-07-07')]).toEqual([
    10_000, 20_000, 10_000,
  ])
})

test('today is compared with yesterday', async () => {
  const { anna } = await server.aPair()
  const today = formatDate(new Date())
  await bookBill(anna, { date: today, amount: 900 })
  await bookBill(anna, { date: addDays(today, -1), amount: 1200 })
  const { both } = await trends(anna, 'date_type=week&begin=2025-06-30&end=2025-07-06')
  expect(both).toMatchObject({ today_expense: 900, today_expense_change: -25 })
})

test('forms sum up by owner and category, day by day or by calendar month', async () => {
  const { anna, ben } = await server.aPair()
  for (const [date, amount, amount_user] of [
    ['2025-05-01', 100, anna.id],
    ['2025-05-01', 200, anna.id],
    ['2025-05-01', 400, null],
    ['2025-05-31', 800, anna.id],
    ['2025-06-01', 1600, ben.id],
  ])
    await bookBill(anna, { date, amount, amount_user })
  const byDay = await forms(ben, 'begin=2025-05-01&end=2025-05-31')
  const figures = byDay.map(({ date, amount, amount_user, amount_type_count }) => [
    date,
    amount,
    amount_user,
    amount_type_count,
  ])
  expect(figures).toEqual([
    ['2025-05-01', 400, null, 1],
    ['2025-05-01', 300, anna.id, 2],
    ['2025-05-31', 800, anna.id, 1],
  ])
  expect(byDay[0]?.amount_type_color).toMatch(/^[0-9A-F]{6}$/)
  const byMonth = await forms(ben, 'begin=2025-01-01&end=2025-12-31&group_by=month')
  expect(byMonth.map(({ month, amount }) => [month, amount])).toEqual([
    [5, 400],
    [5, 1100],
    [6, 1600],
  ])
})

test('the largest bills come first, page by page, and each side counts its own', async () => {
  const { anna, ben } = await server.aPair()
  for (const bill of [
    { date: '2025-05-01', amount: 500, amount_user: anna.id },
    { date: '2025-05-31', amount: 900, amount_user: ben.id },
    { date: '2025-05-02', amount: 500 },
    { date: '2025-05-03', amount: 700, amount_user: ben.id, flow_type: 'income', amount_type: '工资' },
    { date: '2025-06-01', amount: 9000 },
  ])
    await bookBill(anna, bill)
  const pageOf = async (person: Person, page: number) =>
    (await person.send<Ranking>('GET', `/api/flows/interval?${may}&page=${page}&page_size=3`)).data
  const [first, second] = [await pageOf(anna, 1), await pageOf(anna, 2)]
  const rows = [first, second].map(({ list }) => list.map(({ amount, datetime }) => [amount, datetime]))
  expect(rows).toEqual([
    [
      [900, '2025-05-31'],
      [700, '2025-05-03'],
      [500, '2025-05-02'],
    ],
    [[500, '2025-05-01']],
  ])
  const counts = { total: 4, expense_total: 3, both_expense_total: 1, income_total: 1 }
  expect(second).toMatchObject({ ...counts, self_expense_total: 1, ta_expense_total: 1, ta_income_total: 1 })
  const ofBen = `flow_type=expense&amount_user=${ben.id}`
  const onlyBen = (await anna.send<Ranking>('GET', `/api/flows/interval?${may}&${ofBen}`)).data
  expect([onlyBen.list.map(({ amount }) => amount), onlyBen.total]).toEqual([[900], 4])
  expect(await pageOf(ben, 1)).toMatchObject({ ...counts, self_income_total: 1, ta_income_total: 0 })
})

test('without a partner there is no report, and impossible days are refused', async () => {
  const carl = await server.aPerson()
  await bookBill(carl, { date: '2025-05-01' })
  expect(await forms(carl, may)).toEqual([])
  expect((await carl.send('GET', `/api/flows/interval?${may}`)).data).toMatchObject({ total: 0, list: [] })
  expect((await trends(carl, `date_type=month&${may}`)).all).toMatchObject({ total_monthly_expense: 0 })
  for (const path of [
    '/api/forms?begin=2025-02-30&end=2025-03-01',
    '/api/forms?begin=2025-05-02&end=2025-05-01',
    '/api/flows/trends?date_type=month&begin=2025-05-02&end=2025-05-01',
    '/api/flows/trends?date_type=year&year=1',
    `/api/flows/interval?${may}&page=0`,
  ]) {
    const { code, msg } = await carl.send('GET', path)
    expect([path, code !== 200 && msg.length > 0]).toEqual([path, true])
  }
})
