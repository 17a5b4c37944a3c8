import { expect, test, vi } from 'vitest'
import { CalenderType } from '../../shared/records/billChoices'
import { appEventBus } from '../core/AppEventBus'
import { commonStore } from '../core/stores'
import { BookFollower } from '../features/book/BookFollower'
import { NotifySetChangeEvent } from '../features/notice/settings/notifySettings'
import { ReportDateController } from '../features/report/ReportDateController'
import { ApiResponse } from '../net/ApiResponse'
import { followOtherWindows } from './otherWindows'

test('what another window saves shows here too: plans, notices, and the day on which months begin', async () => {
  vi.stubGlobal('window', new EventTarget())
  followOtherWindows()
  const load = vi.fn(async () => new ApiResponse(200, 'plans', ''))
  const end = new BookFollower({ ask: load, show() {}, forget: null, followsBills: false }).follow()
  const showNotices = vi.fn()
  appEventBus().subscribeEvent(NotifySetChangeEvent, showNotices, 'test')
  const other = new BroadcastChannel('app.changes')
  other.postMessage(null)
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(2))
  expect(showNotices).toHaveBeenCalledOnce()
  other.close()
  end()

  const month = new ReportDateController(CalenderType.month, '2025-03-01')
  month.subscribeReportDateEvents()
  commonStore().startDay = 15
  const change = { key: 'common.store/start_day', oldValue: null, newValue: '15' }
  window.dispatchEvent(Object.assign(new Event('storage'), change))
  await Promise.resolve()
  expect(month.periodStart).toBe('2025-03-15')
  vi.unstubAllGlobals()
})
