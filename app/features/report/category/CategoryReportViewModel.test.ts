import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AppTypesConfig } from '../../../../shared/records/category'
import { appEventBus } from '../../../core/AppEventBus'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { BillChangeEvent } from '../../bill/events'
import { saveAppTypesConfig } from '../../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../../category/events'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { CategoryReportViewModel } from './CategoryReportViewModel'

let page: CategoryReportViewModel
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 12) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

async function aPage(calendarType: string, selectedTime: string, answer: (request: HttpRequest) => unknown) {
  const calls = answerCalls({ 'GET /api/flows/type': answer })
  page = new CategoryReportViewModel({
    typeName: '餐饮',
    selectedTime,
    calendarType,
    billType: '共同',
    flowType: '支出',
  })
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  const asked = () => calls.splice(0).map(({ query: { type_name: _, flow_type: __, ...rest } }) => rest)
  return { asked }
}
const days = (next_date: string, ...dates: string[]) => ({
  next_date,
  total_amount: 700,
  total_count: 7,
  list: dates.map((date) => ({ date, total: 100, list: [] })),
})
const shown = () => page.dayGroups.items.map(({ date }) => date)

test.each([
  ['周', '2026-12-28', { week_start: '2026-12-28', week_end: '2027-01-03' }],
  ['月', '2026-11-15', { year: 2026, month: 11 }],
  ['年', '2026-01-01', { year: 2026 }],
])('a %s from %s is asked for as %o', async (kind, start, period) => {
  const { asked } = await aPage(kind, start, () => days('', start))
  expect(asked()).toEqual([{ amount_user: -1, ...period }])
  await page.loadMoreCategoryReport()
  expect([asked(), page.hasMore, page.totalCount.value]).toEqual([[], false, 7])
})

test('a year goes on a week at a time down to its first day, and a change loads all of that again', async () => {
  const pages: Record<string, unknown> = {
    first: days('2026-01-05', '2026-12-01', '2026-06-01'),
    '2026-01-05': days('', '2026-01-05', '2026-01-01'),
  }
  const { asked } = await aPage('年', '2026-01-01', ({ query }) => pages[String(query.end_date ?? 'first')])
  const more = page.loadMoreCategoryReport()
  void page.loadMoreCategoryReport()
  await vi.advanceTimersByTimeAsync(0)
  await more
  expect(asked().slice(1)).toMatchObject([{ start_date: '2026-01-01', end_date: '2026-01-05' }])
  expect([shown(), page.hasMore]).toEqual([['2026-12-01', '2026-06-01', '2026-01-05', '2026-01-01'], false])

  pages['2026-12-31'] = days('', '2026-12-01', '2026-01-01')
  appEventBus().fireEvent(new BillChangeEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect(asked()).toMatchObject([{ year: 2026, start_date: '2026-01-01', end_date: '2026-12-31' }])
  expect(shown()).toEqual(['2026-12-01', '2026-01-01'])
})

test('a further page that did not come follows once the server answers again', async () => {
  let isDown = true
  await aPage('年', '2026-01-01', ({ query: { end_date } }) => {
    if (!end_date) return days('2026-01-05', '2026-12-01')
    return isDown ? { code: 500 } : days('', '2026-01-05')
  })
  await page.loadMoreCategoryReport()
  expect(shown()).toEqual(['2026-12-01'])
  isDown = false
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await vi.advanceTimersByTimeAsync(500)
  expect([shown(), page.hasMore]).toEqual([['2026-12-01', '2026-01-05'], false])
})

test('a change that comes while a further page is on its way shows in that page too', async () => {
  const old = new Promise((done) => setTimeout(() => done(days('', '2026-01-05', '2026-01-01')), 1000))
  await aPage('年', '2026-01-01', ({ query: { end_date } }) => {
    if (end_date === '2026-12-31') return days('', '2026-12-01', '2026-01-01')
    return end_date ? old : days('2026-01-05', '2026-12-01')
  })
  void page.loadMoreCategoryReport()
  appEventBus().fireEvent(new BillChangeEvent())
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown()).toEqual(['2026-12-01', '2026-01-01'])
})

test('a category that gets another name keeps its bills', async () => {
  let name = ''
  const call = (given: string) => {
    name = given
    saveAppTypesConfig(AppTypesConfig.fromJson({ types_v3: { expense: { active: [{ id: 7, name }] } } }))
  }
  call('餐饮')
  await aPage('月', '2026-12-01', ({ query }) =>
    query.type_name === name ? days('', '2026-12-30') : days(''),
  )
  call('吃饭')
  appEventBus().fireEvent(new HomeAppConfigDidChangedEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect([page.report.typeName, shown()]).toEqual(['吃饭', ['2026-12-30']])
})

test('what comes late for another period, as its first page or a further one, is not shown', async () => {
  const late = (answer: unknown) => new Promise((done) => setTimeout(() => done(answer), 1000))
  await aPage('年', '2026-01-01', ({ query }) => {
    if (query.end_date) return late(days('', '2026-01-02'))
    if (query.year === 2026) return days('2026-01-02', '2026-12-01')
    return query.year === 2025 ? late(days('', '2025-12-01')) : { code: 500 }
  })
  void page.loadMoreCategoryReport()
  page.dateController.showPreviousPeriod()
  expect([shown(), page.loadState.value]).toEqual([[], 'loading'])
  page.dateController.showPreviousPeriod()
  await vi.advanceTimersByTimeAsync(1500)
  expect([shown(), page.loadState.value]).toEqual([[], 'error'])
})
