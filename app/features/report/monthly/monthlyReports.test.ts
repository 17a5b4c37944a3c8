import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../../core/router'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { overlayService } from '../../../ui/overlay'
import { SwitchHomeTabEvent } from '../../home/events'
import { LastMonthReportViewModel } from './LastMonthReportViewModel'
import { ReportListViewModel } from './ReportListViewModel'
import { noReportStatus, reportAnalysisState, resetReportAnalysisState, tooFewBills } from './reportAnalysis'
import { createMonthlyReport, fetchMonthlyReport, openReportAction } from './reportRequests'

beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 0, 15, 12) }))
afterEach(() => vi.useRealTimers())

const may = { year: 2025, month: 5 }
const openDialogs = () =>
  overlayService()
    .getSnapshot()
    .filter(({ isLeaving }) => !isLeaving)
    .map(({ tag }) => tag)

/** Opens any location; each page is an empty one. */
function useRouter(): string[] {
  const page = { viewModel: () => new BaseViewModel(), view: () => null }
  setAppRouter(new AppRouter({ loadPage: () => page, redirect: () => null, onLoadFailed() {} }))
  const opened: string[] = []
  appRouter().observers.push({ didPush: ({ state }) => opened.push(state.location) })
  return opened
}

test('a month with too few bills opens the dialog once the loading view is gone', async () => {
  const calls = answerCalls({
    'POST /api/report/month': { code: tooFewBills, data: null, msg: '本月账单不足10条' },
  })
  void createMonthlyReport(may)
  expect(openDialogs()).toEqual(['SmartDialogShowLoading'])
  await vi.advanceTimersByTimeAsync(10)
  expect(openDialogs()).toEqual(['CustomMessageDialog'])
  expect(calls[0]?.body).toEqual(may)
})

test('a report whose answer was lost is asked for under the same name, a refused one is not', async () => {
  const answers = [{ code: -1 }, { code: 400 }, { code: 200 }]
  const calls = answerCalls({ 'POST /api/report/month': () => answers.shift() })
  for (let tries = 0; tries < 3; tries += 1) await createMonthlyReport(may)
  const [lost, refused, made] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(refused).toBe(lost)
  expect(made).not.toBe(lost)
})

test('a page whose report does not come closes, and no other one that has come over it', async () => {
  useRouter()
  answerCalls({})
  await appRouter().go('/home')
  for (const isCovered of [false, true]) {
    void appRouter().push('/report/analysis_intro')
    await vi.advanceTimersByTimeAsync(0)
    const page = appRouter().top?.viewModel
    if (!page) throw new Error('no page')
    expect(await fetchMonthlyReport(page, 2025, 5)).toBeNull()
    if (isCovered) void appRouter().push('/web')
    await vi.advanceTimersByTimeAsync(200)
    expect(appRouter().top?.state.path).toBe(isCovered ? '/web' : '/home')
  }
})

test.each([
  ['/home', '/home', undefined],
  ['/home?index=3', '/home', 'chart'],
  ['/home?index=7', '/home', undefined],
  ['/home?index=0', '/home', undefined],
  ['/bill/month_budget', '/bill/month_budget', undefined],
  ['/report/calendar?flowType=1', '/report/calendar', undefined],
])('what the report suggests at "%s" opens %s with the tab %s', async (route, location, tab) => {
  const opened = useRouter()
  const tabs: string[] = []
  appEventBus().subscribeEvent(SwitchHomeTabEvent, (event) => tabs.push(event.tab.name), 'test')
  void openReportAction({ button: '', desc: '', title: '', route })
  await vi.advanceTimersByTimeAsync(10)
  expect([opened.at(-1), tabs]).toEqual([location, tab ? [tab] : []])
})

describe('the list of a year', () => {
  const answers: Record<string, unknown> = {}
  let calls: HttpRequest[]
  const page = () => {
    calls = answerCalls({ 'GET /api/report/list': ({ query }: HttpRequest) => answers[String(query.year)] })
    const list = new ReportListViewModel(0)
    list.initViewModel()
    return list
  }

  test('comes after half a second at least; when it fails it can be asked for again', async () => {
    answers[2026] = { code: 500 }
    const list = page()
    const shownAfter = async (time: number) => {
      await vi.advanceTimersByTimeAsync(time)
      return [list.loadState.value, list.reportList.value.length]
    }
    expect(await shownAfter(10)).toEqual(['error', 0])
    answers[2026] = { list: [may] }
    list.retry()
    expect(await shownAfter(480)).toEqual(['loading', 1])
    expect(await shownAfter(30)).toEqual(['done', 1])
    list.disposeViewModel()
  })

  test('follows a report that is being made until it is there', async () => {
    answers[2026] = { list: [{ ...may, state: 1 }] }
    const list = page()
    await vi.advanceTimersByTimeAsync(1000)
    answers[2026] = { list: [{ ...may, state: 3, is_open: true }] }
    await vi.advanceTimersByTimeAsync(2000)
    expect(list.reportList.value).toMatchObject([{ is_open: true }])
    const asked = calls.length
    await vi.advanceTimersByTimeAsync(10_000)
    expect(calls).toHaveLength(asked)
    list.disposeViewModel()
  })

  test('shows no months of another year, and follows the state of reports', async () => {
    answers[2026] = { list: [may] }
    answers[2025] = { code: 500 }
    const list = page()
    await vi.advanceTimersByTimeAsync(600)
    await list.showYear('2025')
    expect(list.loadState.value).toBe('error')
    answers[2026] = { code: 500 }
    await list.showYear('2026')
    expect([list.loadState.value, list.reportList.value.length]).toEqual(['done', 1])
    await list.showYear('2025')
    answers[2025] = { list: [may, may] }
    resetReportAnalysisState()
    await vi.advanceTimersByTimeAsync(10)
    expect([list.loadState.value, list.reportList.value.length]).toEqual(['done', 2])
    list.disposeViewModel()
  })
})

test('the last month has its own words, and hears only of its own report', async () => {
  const calls = answerCalls({ 'GET /api/form/word-cloud': { list: [{ name: '早饭', weight: 5 }], count: 3 } })
  const page = new LastMonthReportViewModel()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(10)
  expect(page.month).toEqual({ year: 2025, month: 12 })
  expect(calls[0]?.query).toEqual({ start: '2025-12-01', end: '2025-12-31' })
  expect(page.wordCloud.value.list).toHaveLength(1)
  const { status } = reportAnalysisState()
  status.value = { ...noReportStatus, year: 2025, month: 12 }
  resetReportAnalysisState()
  await vi.advanceTimersByTimeAsync(10)
  expect(page.status.value).toMatchObject({ year: 2025, month: 12 })
  expect(status.history.map(({ kind }) => kind.label)).toEqual(['初始化', '赋值', '赋值'])
  page.disposeViewModel()
})
