import { beforeEach, expect, test, vi } from 'vitest'
import { BaseViewModel } from '../core/BaseViewModel'
import { launchSourceService } from '../core/launchSource'
import { AppRouter, type RouteState, setAppRouter } from '../core/router'
import { answerCalls } from '../net/testing'
import { isOverlayShowing, showOverlay } from '../ui/overlay'
import { keyboardInputTag } from '../ui/sheets/KeyboardInputSheet'
import { openPushRoute } from './openPushRoute'

let opened: [location: string, extra: unknown][]
beforeEach(() => {
  opened = []
  const redirect = ({ location, extra }: RouteState) => {
    opened.push([location, extra])
    return null
  }
  setAppRouter(new AppRouter({ loadPage: () => Promise.reject(), redirect, onLoadFailed: () => {} }))
  answerCalls({ 'GET /api/flows/42': { id: 42, datetime: '2026-12-05' } })
  vi.useFakeTimers()
})

const billRoute = '/bill/select_transaction_details'
const bill = [
  `${billRoute}?id=42&date=2026-12-05`,
  expect.objectContaining({ source: '推送通知', isAutoShowKeyboard: true }),
]

test.each<[string, unknown]>([
  [JSON.stringify({ route: billRoute, extra: { flow_id: '42' } }), bill],
  [JSON.stringify({ route: billRoute, extraMap: { flow_id: 42 } }), bill],
  [JSON.stringify({ route: billRoute, extra: { flow_id: '4.2' } }), undefined],
  [JSON.stringify({ route: billRoute, extra: {} }), undefined],
  [JSON.stringify({ route: '/mine/friendinfo', extraMap: { k: 1 } }), ['/mine/friendinfo', { k: 1 }]],
  [JSON.stringify({ route: '/home?tab=3' }), ['/home', undefined]],
  [JSON.stringify({ extra: {} }), undefined],
  ['not JSON', undefined],
])('a tapped push with %s opens its page once the home page is there', async (payload, page) => {
  const isDone = openPushRoute(payload)
  await vi.advanceTimersByTimeAsync(100)
  expect(opened).toEqual([])
  launchSourceService().homeIsOpen()
  await vi.advanceTimersByTimeAsync(100)
  await isDone
  expect(opened[0]).toEqual(page)
})

test('what is being typed for one bill is not sent to the one that a push opens', async () => {
  void showOverlay(null, { tag: keyboardInputTag })
  launchSourceService().homeIsOpen()
  await openPushRoute(JSON.stringify({ route: billRoute, extra: {} }))
  expect(isOverlayShowing(keyboardInputTag)).toBe(false)
})

const vault = { id: 1, name: '旅行基金' }

test.each([
  ['/mine/friendinfo', undefined, { route: '/mine/friendinfo' }, 1],
  [`${billRoute}?id=42&date=2026-12-05`, undefined, { route: billRoute, extra: { flow_id: 42 } }, 1],
  ['/vault/detail', vault, { route: '/vault/detail', extra: { id: 1 } }, 1],
  ['/vault/detail', vault, { route: '/vault/detail', extra: { id: 2 } }, 2],
])(
  'whoever left the app on the page of a push comes back to it: from %s with %o by %o to page %i',
  async (page, extra, push, pages) => {
    const view = () => null
    const loadPage = () => ({ view, viewModel: () => new BaseViewModel() })
    const router = new AppRouter({ loadPage, redirect: () => null, onLoadFailed: () => {} })
    setAppRouter(router)
    void router.push(page, extra)
    await vi.advanceTimersByTimeAsync(0)
    launchSourceService().homeIsOpen()
    await openPushRoute(JSON.stringify(push))
    await vi.advanceTimersByTimeAsync(100)
    expect(router.getSnapshot().length).toBe(pages)
  },
)
