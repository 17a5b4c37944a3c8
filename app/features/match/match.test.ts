import { expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { host } from '../../host/bridge'
import { answerCalls } from '../../net/testing'
import { isOverlayShowing, overlayService } from '../../ui/overlay'
import * as toast from '../../ui/toast'
import { MatchStateEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { userStore } from '../account/UserStore'
import { handleUserMessages } from '../account/userMessages'
import { imService } from '../chat/IMService'
import { SwitchHomeTabEvent } from '../home/events'
import { checkMatchRestored } from '../home/matchReturn'
import { MatchWithFriendViewModel } from './MatchWithFriendViewModel'
import { resumeUserSession } from './pushedMatch'
import { UnmatchViewModel } from './UnmatchViewModel'

test('a match plays over the home tab, wherever the matching page was opened', async () => {
  vi.useFakeTimers()
  const seen: string[] = []
  appEventBus().subscribeEvent(SwitchHomeTabEvent, ({ tab }) => seen.push(tab.name), 'tab')
  appEventBus().subscribeEvent(MatchStateEvent, () => seen.push('matched'), 'match')
  answerCalls({
    'GET /api/user/profile': { me: { id: 1 }, ta: { id: 2 } },
    'GET /api/user/profile/12345678': { nickname: '小本' },
  })
  const page = new MatchWithFriendViewModel('我的-立即匹配')
  void page.refreshMatchState()
  await vi.advanceTimersByTimeAsync(300)
  expect(seen).toEqual(['home', 'matched'])

  page.typePartnerCode('12345678')
  void page.findPartner()
  await vi.advanceTimersByTimeAsync(299)
  expect([seen.at(-1), overlayService().isOverlayShowing('MatchConfirmDialog')]).toEqual(['home', false])
  await vi.advanceTimersByTimeAsync(1)
  expect(overlayService().isOverlayShowing('MatchConfirmDialog')).toBe(true)
  vi.useRealTimers()
})

test('the code on an open page is the one that the profile has now', async () => {
  answerCalls({
    'GET /api/user/profile': { me: { id: 1, match_code: '22222222' } },
    'GET /api/match/code': { code: 200, data: { code: '11111111' }, msg: '' },
  })
  const page = new MatchWithFriendViewModel('')
  page.initViewModel()
  await vi.waitFor(() => expect(page.matchCode.value).toBe('11111111'))
  await refreshUserProfile()
  expect(page.matchCode.value).toBe('22222222')
})

test('a match that nobody saw plays once when the person comes, unless it has ended by then', async () => {
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  let partner: object | undefined = { id: 2, nickname: '小本' }
  let book = 5
  answerCalls({
    'GET /api/user/profile': () => ({ me: { id: 1 }, ...(partner && { ta: partner, match: { id: book } }) }),
  })
  userStore().saveUserInfoJson({ id: 1 })
  handleUserMessages()
  const { state } = appLifecycleTracker()
  const tell = (matched: boolean) =>
    imService().onCmdMessage(JSON.stringify({ type: 2, data: { matched }, nickname: '小本' }))
  const playsOnReturn = async () => {
    state.value = 'resumed'
    checkMatchRestored()
    await vi.dynamicImportSettled()
    const isPlaying = isOverlayShowing('MatchConfirmDialog')
    overlayService().dismissAll()
    return isPlaying
  }

  state.value = 'paused'
  await tell(true)
  expect(isOverlayShowing('MatchConfirmDialog')).toBe(false)
  expect([await playsOnReturn(), await playsOnReturn()]).toEqual([true, false])

  const told = vi.spyOn(toast, 'showToast')
  state.value = 'paused'
  await tell(true)
  await tell(false)
  expect(told).not.toHaveBeenCalled()
  expect(await playsOnReturn()).toBe(false)
  checkMatchRestored()
  expect(told.mock.calls).toEqual([['你们的匹配已解除']])

  // Made while the app was closed.
  partner = undefined
  await refreshUserProfile()
  partner = { id: 2 }
  await resumeUserSession()
  expect([await playsOnReturn(), await playsOnReturn()]).toEqual([true, false])
  await resumeUserSession()
  expect(await playsOnReturn()).toBe(false)

  // One has gone and another one has come meanwhile.
  told.mockClear()
  partner = { id: 3 }
  book = 6
  await resumeUserSession()
  expect([await playsOnReturn(), await playsOnReturn()]).toEqual([true, false])
  expect(told.mock.calls).toEqual([['你们的匹配已解除']])
})

test.each([
  ['a match', true],
  ['the end of a match', false],
])('%s shows in one window of a phone, although each hears of it', async (_, matched) => {
  vi.useFakeTimers()
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  answerCalls({ 'GET /api/user/profile': { me: { id: 1 } } })
  userStore().saveUserInfoJson({ id: 1 })
  handleUserMessages()
  const told = vi.spyOn(toast, 'showToast').mockClear()
  const { state } = appLifecycleTracker()
  let shown = 0
  const look = async () => {
    checkMatchRestored()
    await vi.dynamicImportSettled()
    shown += Number(isOverlayShowing('MatchConfirmDialog'))
    overlayService().dismissAll()
    // The next dialog would wait so long.
    await vi.advanceTimersByTimeAsync(100)
  }
  for (const windows of [
    ['resumed', 'paused'],
    ['paused', 'resumed'],
  ] as const) {
    const message = JSON.stringify({ type: 2, data: { matched }, msg_id: windows.join() })
    for (const window of windows) {
      state.value = window
      await imService().onCmdMessage(message)
      await look()
    }
    state.value = 'resumed'
    await look()
  }
  expect([shown, told.mock.calls.length]).toEqual(matched ? [2, 0] : [0, 2])
  vi.useRealTimers()
})

test('nobody confirms the end of a match that the other one has ended', async () => {
  const close = vi.spyOn(appRouter(), 'popPageOf')
  const page = new UnmatchViewModel()
  page.initViewModel()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await vi.waitFor(() => expect(close).toHaveBeenCalledExactlyOnceWith(page))
})
