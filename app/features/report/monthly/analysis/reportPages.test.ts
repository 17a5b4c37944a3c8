import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { monthlyReportFor } from '../../../../../shared/records/monthlyReport'
import * as analytics from '../../../../core/analytics'
import { answerCalls } from '../../../../net/testing'
import { AnalysisCateDetailViewModel } from './AnalysisCateDetailViewModel'
import { AnalysisCateViewModel } from './AnalysisCateViewModel'
import { AnalysisIntroViewModel } from './AnalysisIntroViewModel'
import { AnalysisSuggestViewModel } from './AnalysisSuggestViewModel'
import { categoryColour } from './categoryColour'
import { ReportAnalysisViewModel } from './ReportAnalysisViewModel'

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const texts = { environment_desc: '多在中午', expense_desc: '比上个月多' }
const detail = [
  { amount_type_name: '餐饮', proportion: 40.5, ...texts },
  { amount_type_name: '交通', proportion: 30.25, ...texts, expense_desc: '' },
  { amount_type_name: '奶茶', proportion: 12, ...texts },
]
const answer = {
  part_1: { self_features: ['勤快', '早起'] },
  part_2: { detail },
  part_3: [{}, {}, {}, {}, {}],
}
const report = monthlyReportFor(null).fromJson(answer)

test('a report is read page by page; a category without both of its texts has none', async () => {
  answerCalls({ 'GET /api/report/month': answer })
  const track = vi.spyOn(analytics, 'trackEvent')
  const page = new ReportAnalysisViewModel(2026, 3)
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  for (let taps = 0; taps < 6; taps += 1) {
    const step = page.shown.value.at(-1)
    step?.guardedTap(step.onNext)
    expect(page.shown.value).toEqual([step])
    await vi.advanceTimersByTimeAsync(30_000)
    step?.guardedTap(step.onNext)
    await vi.advanceTimersByTimeAsync(300)
  }
  const shown = track.mock.calls.map(([name, parameters]) => [name, parameters?.page])
  expect(shown).toEqual(['总览', '分类1', '分类2', '分类2', '建议'].map((name) => ['ai_report_show', name]))
  page.disposeViewModel()
})

test.each([
  ['总览', () => new AnalysisIntroViewModel(report, () => {}), 4900 + 2 * 200 + 300 + 800],
  ['分类1', () => new AnalysisCateViewModel(report, () => {}), 5700 + 3 * 800 + 2 + 800],
  ['分类2', () => new AnalysisCateDetailViewModel(report, detail[0] as never, () => {}), 5701],
  ['建议', () => new AnalysisSuggestViewModel(report, () => {}), 1300 + 5 * 800 + 4 * 500 + 800],
])(
  'the page %s takes taps once all has come in, and stands still when it has gone',
  async (_name, make, time) => {
    const [page, gone] = [make(), make()]
    const tap = vi.fn()
    for (const one of [page, gone]) one.initViewModel()
    await vi.advanceTimersByTimeAsync(time - 1)
    page.guardedTap(tap)
    gone.disposeViewModel()
    expect(tap).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    page.guardedTap(tap)
    expect(tap).toHaveBeenCalledOnce()
    expect([page.finished.value, gone.finished.value]).toEqual([true, false])
    page.disposeViewModel()
  },
)

test.each([
  [[40.5, 30.25, 12], '82.75'],
  [[60, 60], '100.00'],
  [[], '0.00'],
])('categories with %j percent have a share of %s', (proportions, share) => {
  const part_2 = { detail: proportions.map((proportion) => ({ proportion })) }
  expect(new AnalysisCateViewModel(monthlyReportFor(null).fromJson({ part_2 }), () => {}).shareText).toBe(
    share,
  )
})

test('a category has the colour of its first place', () => {
  const names = ['餐饮', '交通', '奶茶', '没有']
  expect(names.map((name) => categoryColour(report, name))).toEqual([
    '#ffca8e',
    '#c8e2a5',
    '#b3e6e4',
    '#b3e6e4',
  ])
})
