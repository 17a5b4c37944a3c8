import { afterEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../../core/AppEventBus'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { showToast } from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { RefreshJournalsEvent } from '../events'
import { JournalCalendarVM } from './JournalCalendarVM'

vi.mock('../../../ui/toast', () => ({ showToast: vi.fn() }))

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
  expect([calendar.months.value[0], calendar.months.value.at(-1), shown()]).toEqual([
    '2022-01',
    '2026-12',
    ['2026-12'],
  ])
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

test('a month that does not come says so once, and one that is on this phone not at all', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 5) })
  let answer: object | undefined = { day: { desc: '' } }
  answerCalls({ 'GET /api/journals': () => answer })
  const calendar = new JournalCalendarVM()
  calendar.initViewModel()
  await vi.advanceTimersByTimeAsync(10)
  answer = undefined
  appEventBus().fireEvent(new RefreshJournalsEvent())
  await vi.advanceTimersByTimeAsync(5000)
  expect(showToast).not.toHaveBeenCalled()
  calendar.onJournalMonthChanged('2026-11')
  await vi.advanceTimersByTimeAsync(5000)
  expect(showToast).toHaveBeenCalledOnce()
  calendar.disposeViewModel()
})
