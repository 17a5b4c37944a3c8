import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { monthlyReportFor, ReportListModel } from '../../../../shared/records/monthlyReport'
import { aBill, type Person, startTestServer, type TestServer } from '../../../testing'

const dataFolder = mkdtempSync(join(tmpdir(), 'pocket-reports-'))
/** What `data/settings.json` says about reports. */
const setReports = (monthlyReport: Record<string, unknown>) =>
  writeFileSync(join(dataFolder, 'settings.json'), JSON.stringify({ monthlyReport }))

let server: TestServer
beforeAll(async () => {
  server = await startTestServer({ dataFolder })
})
afterAll(async () => {
  await server.stop()
  rmSync(dataFolder, { recursive: true })
})

const may = { year: 2025, month: 5 }
async function book(person: Person, count: number, changes: Record<string, unknown> = {}): Promise<void> {
  for (let index = 0; index < count; index += 1)
    await person.send('POST', '/api/flows', aBill({ date: '2025-05-20', ...changes }), {
      'X-Request-ID': crypto.randomUUID(),
    })
}
const readList = async (person: Person) => {
  const { data } = await person.send('GET', '/api/report/list?year=2025')
  return ReportListModel.fromJson(data).list
}
const make = (person: Person, month = may) => person.send('POST', '/api/report/month', month)
const ask = (person: Person) => person.send('GET', '/api/report/month?year=2025&month=5')
const read = async (person: Person) => monthlyReportFor(person.id).fromJson((await ask(person)).data)

test('a report takes ten bills and some time, and each of the two reads it from their side', async () => {
  setReports({ seconds: 100 })
  const { anna, ben } = await server.aPair()
  await book(anna, 6, { amount_user: anna.id, remark: '早饭' })
  await book(ben, 3, { amount_user: ben.id, amount_type: '交通', amount: 100 })
  expect((await make(anna)).code).toBe(10001)
  expect(await readList(anna)).toMatchObject([
    { month: 5, can_unlock: false, unlock_tips: expect.stringContaining('1笔') },
  ])

  await book(ben, 2, { amount_type: '住房', amount: 320_000 })
  expect((await make(anna)).code).toBe(200)
  expect(await readList(ben)).toMatchObject([{ is_open: false, can_unlock: true, state: { value: 1 } }])
  for (const reply of [await ask(anna), await make(ben)])
    expect(reply).toMatchObject({ code: 400, msg: expect.stringContaining('稍后') })

  await server.services.db.updateTable('monthly_report').set({ ready_at: 0 }).execute()
  expect(await readList(ben)).toMatchObject([
    { is_open: true, self_title: '城市漫游者', other_title: '干饭先锋', state: { value: 3 } },
  ])
  const [annas, bens] = [await read(anna), await read(ben)]
  expect(annas).toMatchObject({ expense: 647_800, can_update: false, part_1: { flow_count: 11 } })
  expect([annas.part_1.self_title, bens.part_1.self_title]).toEqual(['干饭先锋', '城市漫游者'])
  expect(bens.part_1.mergedFeatures[0]).toContain('3笔交通')
  expect(annas.part_2.detail.map(({ amount_type_name }) => amount_type_name)).toEqual([
    '住房',
    '餐饮',
    '交通',
  ])
  expect((await make(ben)).msg).toContain('已经有了')
})

test('once the bills have changed it can be made anew; a failure leaves the old one', async () => {
  setReports({ seconds: 0 })
  const { anna, ben } = await server.aPair()
  await book(anna, 10)
  await make(anna)
  const { id, can_update } = await read(anna)
  await book(ben, 1)
  expect([can_update, (await read(ben)).can_update]).toEqual([false, true])

  setReports({ seconds: 0, fails: true })
  const update = (person: Person) => person.send('PUT', `/api/report/month/${id}`, { id, ...may })
  await update(ben)
  expect(await readList(anna)).toMatchObject([{ is_open: true, state: { value: 4 } }])
  expect((await read(anna)).part_1.flow_count).toBe(10)
  setReports({ seconds: 0 })
  await update(ben)
  expect(await read(anna)).toMatchObject({
    id,
    user_id: anna.id,
    can_update: false,
    part_1: { flow_count: 11 },
  })

  const others = await server.aPair()
  expect((await update(others.anna)).code).toBe(404)
  expect((await ask(others.anna)).code).toBe(404)
  const alone = await server.aPerson()
  await book(alone, 10)
  expect([await readList(alone), (await make(alone)).code]).toEqual([[], 10001])
})

test('nobody keeps the other one from reading a report by having it made anew all day', async () => {
  setReports({ seconds: 0 })
  const { anna, ben } = await server.aPair()
  await book(anna, 10)
  await make(anna)
  const { id } = await read(anna)
  const codes = new Set<number>()
  for (let time = 0; time < 60; time += 1)
    codes.add((await ben.send('PUT', `/api/report/month/${id}`, may)).code)
  expect([...codes]).toEqual([200, 400])
  expect((await anna.send('PUT', `/api/report/month/${id}`, may)).code).toBe(200)
})

test('whoever has a budget is not told to set one', async () => {
  setReports({ seconds: 0 })
  const { anna, ben } = await server.aPair()
  await book(anna, 10)
  await make(anna)
  const advice = async () => JSON.stringify([(await read(ben)).part_2, (await read(ben)).part_3])
  expect((await advice()).match(/定个预算/g)).toHaveLength(2)
  await anna.send('PATCH', '/api/targets/v2', {
    ...may,
    use_prev: false,
    total_target: 10_000,
    user_id: anna.id,
  })
  await anna.send('PUT', `/api/report/month/${(await read(anna)).id}`, { id: 0, ...may })
  expect(await advice()).not.toContain('定个预算')
  expect(await advice()).toContain('start=2025-05-01')
})

test('a first report that failed can be made again', async () => {
  const { anna } = await server.aPair()
  await book(anna, 10)
  setReports({ seconds: 0, fails: true })
  await make(anna)
  expect(await readList(anna)).toMatchObject([{ is_open: false, can_unlock: true, state: { value: 4 } }])
  setReports({ seconds: 0 })
  await make(anna)
  expect(await readList(anna)).toMatchObject([{ is_open: true }])
})

test('the months are those of the book: the last one ends in the next year', async () => {
  const { anna } = await server.aPair()
  await anna.send('PUT', '/api/settings/start-day', { start_day: 15 })
  for (const date of ['2025-01-14', '2025-06-14', '2026-01-14', '2026-01-15']) await book(anna, 1, { date })
  expect((await readList(anna)).map(({ month }) => month)).toEqual([12, 5])
})

test('what a report quotes and its cloud show no numbers of cards and phones', async () => {
  const { anna } = await server.aPair()
  setReports({ seconds: 0 })
  await book(anna, 12, { amount_user: anna.id, remark: '王师傅 13812345678' })
  await book(anna, 1, { remark: '6222020200012345678 小李6222–0202–0001 138.1234.5678' })
  await make(anna)
  const report = JSON.stringify(await read(anna))
  expect(report).toContain('“王师傅”出现了12次')
  expect(report).toContain('小李')
  expect(report).not.toMatch(/1381|6222/)
})

test('the words of a period, the most frequent first, and none for three bills', async () => {
  const { anna } = await server.aPair()
  const words = async (query: string) => (await anna.send('GET', `/api/form/word-cloud?${query}`)).data
  const all = 'start=2025-05-01&end=2025-05-31'
  await book(anna, 3, { remark: '早饭 豆浆' })
  expect(await words(all)).toEqual({ list: [], count: 3 })
  await book(anna, 1, { remark: '早饭' })
  await book(anna, 1, { amount_type: '交通', remark: '</script><script>alert(1)</script>' })
  expect(await words(all)).toMatchObject({
    list: [
      { name: '餐饮', weight: 4 },
      { name: '早饭', weight: 4 },
      { name: '豆浆', weight: 3 },
      { name: '交通', weight: 1 },
      { name: '</script><s…' },
    ],
  })
  expect((await anna.send('GET', '/api/form/word-cloud?start=2025-05-31&end=2025-05-01')).code).toBe(400)
  expect((await anna.send('GET', '/api/form/word-cloud?start=2025-02-30&end=2025-05-01')).code).toBe(400)
})
