import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as analytics from '../../../core/analytics'
import { getStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { PreGuidanceViewModel } from './PreGuidanceViewModel'

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('it tells which pages were seen, once each, and which turns were a finger', async () => {
  const track = vi.spyOn(analytics, 'trackEvent')
  const page = new PreGuidanceViewModel()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(500)
  page.start()
  expect(track).toHaveBeenLastCalledWith('guide_ck', { finish_page: '双人记账,报表复盘' })
  expect(getStoreValue(true, 'is_show_guide', commonStore())).toBe(false)
  const { position } = page.carousel
  page.turnTo(position.value + 1, false)
  page.turnTo(position.value + 1, true)
  page.start()
  expect(track).toHaveBeenLastCalledWith('guide_ck', { finish_page: '双人记账,报表复盘,培养习惯' })
  expect(track.mock.calls.filter(([name]) => name === 'guide_sl')).toHaveLength(1)
})
