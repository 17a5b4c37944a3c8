import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { AnnualStatsViewModel } from './AnnualStatsViewModel'

beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 4, 10, 12) }))
afterEach(() => vi.useRealTimers())

test('a year is shown by its own answer only, and one that does not come leaves nothing of another', async () => {
  const answers: Record<string, unknown> = {
    2026: { all: { expense: 2026 }, other: { expense: 5 } },
    2025: new Promise((done) => setTimeout(() => done({ all: { expense: 2025 } }), 1000)),
    2024: { code: 500 },
  }
  answerCalls({ 'GET /api/flows/annual': ({ query }: HttpRequest) => answers[String(query.year)] })
  const page = new AnnualStatsViewModel()
  page.initViewModel()
  const shown = async (passed = 0) => {
    await vi.advanceTimersByTimeAsync(passed)
    return [page.loadState.value, page.summary.expense, page.visibleMonths.value]
  }
  expect(await shown()).toEqual(['done', 2026, 5])
  page.scope.value = FormBillEnum.ta
  expect(page.summary.expense).toBe(5)
  page.scope.value = FormBillEnum.all

  page.showYear(2025)
  expect(await shown()).toEqual(['loading', null, 12])
  page.showYear(2024)
  expect(await shown(1500)).toEqual(['error', null, 12])
  answers[2024] = { all: { expense: 2024 } }
  await page.loadAnnualFlows()
  expect(await shown()).toEqual(['done', 2024, 12])
  page.disposeViewModel()
})
