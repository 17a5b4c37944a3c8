import { beforeEach, expect, test, vi } from 'vitest'
import { appRouter, type PageEntry } from '../../core/router'
import { StoreBox, setStoreValue } from '../../core/StoreBox'
import { deviceInfoBox } from '../../core/stores'
import { host } from '../../host/bridge'
import { answerCalls } from '../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'
import * as toast from '../../ui/toast'
import { AboutViewModel } from '../mine/AboutViewModel'
import { initUpgradeCheck, upgradeService } from './UpgradeService'
// Its code comes with the first prompt, which takes a while.
import './UpgradeDialog'

const offer = { id: '2.0 optional', title: '发现新版本', version: '2.0', content: '更快了' }
let answer: unknown

beforeEach(() => {
  host.provide('package_info', { get: () => ({ packageName: 'app.fenmo' }) })
  setStoreValue('1.0', 'appv', deviceInfoBox())
  vi.spyOn(appRouter(), 'top', 'get').mockReturnValue({ state: { path: '/home' } } as PageEntry)
})

/** Whether the prompt has opened; it is put away then. */
async function isPrompted(ask: () => Promise<void>) {
  const calls = answerCalls({ 'POST /api/strategies': () => answer })
  const asked = ask()
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  const isShown = await Promise.race([
    asked.then(() => false),
    vi.waitUntil(() => isOverlayShowing('UpgradeDialog')),
  ])
  dismissOverlay('UpgradeDialog')
  await asked
  return { isShown, body: calls[0]?.body }
}

test.each([
  ['optional', false, true],
  ['force', false, true],
  ['none', false, false],
  ['FORCE', false, false],
  ['optional', true, false],
])(
  'the start prompts for an offer of the kind %s, put off: %s: %s',
  async (pop_windows, isPutOff, isShown) => {
    answer = { ...offer, pop_windows }
    setStoreValue(isPutOff, offer.id, new StoreBox('upgrade.store'))
    const prompt = await isPrompted(initUpgradeCheck)
    expect(prompt.isShown).toBe(isShown)
    expect(prompt.body).toMatchObject({ appv: '1.0', package_name: 'app.fenmo', match_id: '', biz: 'fenmo' })
  },
)

test('an offer that is put off while its prompt waits for the home page doesn’t come back', async () => {
  answerCalls({ 'POST /api/strategies': { ...offer, pop_windows: 'optional' } })
  const top = vi.spyOn(appRouter(), 'top', 'get')
  top.mockReturnValue({ state: { path: '/mine/about' } } as unknown as PageEntry)
  const start = initUpgradeCheck()
  await vi.waitFor(() => expect(upgradeService().shouldPromptUpgrade()).toBe(true))
  const asked = upgradeService().showUpgradePrompt()
  await vi.waitUntil(() => isOverlayShowing('UpgradeDialog'))
  setStoreValue(true, offer.id, new StoreBox('upgrade.store'))
  top.mockReturnValue({ state: { path: '/home' } } as PageEntry)
  dismissOverlay('UpgradeDialog')
  await Promise.all([asked, start])
  expect(isOverlayShowing('UpgradeDialog')).toBe(false)
})

test.each([
  ['an offer that was put off', offer, true, []],
  ['no offer', { code: 200, data: null, msg: '' }, false, ['当前已是最新版本']],
  ['no answer', { code: -1, data: null, msg: '请求异常' }, false, []],
])('who asks on the about page hears of %s', async (_what, reply, isShown, toasts) => {
  answer = reply
  setStoreValue(true, offer.id, new StoreBox('upgrade.store'))
  answerCalls({})
  const told = vi.spyOn(toast, 'showToast').mockClear().mockReturnValue()
  const about = new AboutViewModel()
  expect((await isPrompted(() => about.checkUpdateFromAbout())).isShown).toBe(isShown)
  expect(told.mock.calls.map(([text]) => text)).toEqual(toasts)
})
