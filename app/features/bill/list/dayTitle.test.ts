import { afterEach, expect, test, vi } from 'vitest'
import { DailyFlowGroupModel } from '../../../../shared/records/bill'
import { dayTitleOf } from './DailyFlowListView'

afterEach(() => vi.useRealTimers())

test.each([
  ['2026-03-08', '3.8 今天'],
  ['2026-03-07', '3.7 周六'],
  ['2025-12-31', '2025.12.31 周三'],
  ['', '3.8 今天'],
])('on 8 March 2026 the day "%s" is called %s', (date, title) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 8, 12) })
  expect(dayTitleOf(DailyFlowGroupModel.fromJson({ date }))).toBe(title)
})
