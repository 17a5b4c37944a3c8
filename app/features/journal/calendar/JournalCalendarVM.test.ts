import { afterEach, expect, test, vi } from 'vitest'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { JournalCalendarVM } from './JournalCalendarVM'

afterEach(() => {
  vi.useRealTimers()
})

test('a month that comes after the person has turned on does not take the place of the one that shows', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 5) })
  userStore().saveFriendInfoJson({ id: 22 })
  const monthOf = ({ query }: HttpRequest) => ({ day: { desc: `${query.year}-${query.month}` } })
  let answerLate = () => {}
  const late = new Promise<void>((done) => (answerLate = done))
  answerCalls({
    'GET /api/journals': (request: HttpRequest) =>
      request.query.month === 11 ? late.then(() => monthOf(request)) : monthOf(request),
  })
  const calendar = new JournalCalendarVM()
  calendar.initViewModel()
  const shown = () => calendar.statuses.value.map((day) => day?.desc)
  await vi.advanceTimersByTimeAsync(10)
  expect([calendar.months[0], calendar.months.at(-1), shown()]).toEqual(['2022-01', '2026-12', ['2026-12']])
  calendar.onJournalMonthChanged('2026-11')
  expect(shown()).toEqual([])
  calendar.onJournalMonthChanged('2026-12')
  // It is still on this phone.
  expect(shown()).toEqual(['2026-12'])
  answerLate()
  await vi.advanceTimersByTimeAsync(10)
  expect(shown()).toEqual(['2026-12'])
  calendar.disposeViewModel()
})
