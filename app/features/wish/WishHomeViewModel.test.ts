import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, definePage, setAppRouter } from '../../core/router'
import { answerCalls } from '../../net/testing'
import { MatchStateEvent, UserProfileRefreshedEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { imService } from '../chat/IMService'
import { BottomNavigatorType } from '../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../home/events'
import { VaultDetailStoreEvent, VaultEvent } from '../vault/events'
import { StoreVaultEvent, WishRedDotEvent } from './events'
import { WishHomeViewModel } from './WishHomeViewModel'

const { saveChange, vaultChange } = { saveChange: 3, vaultChange: 15 }

let tab: WishHomeViewModel
let plans: object
let vaults: object
const dots: boolean[] = []

beforeEach(async () => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveMatchInfo({ id: 5 })
  plans = { in_confirm: [{ id: 1, dot: true }], in_progress: [{ id: 2 }], finished: [] }
  vaults = { list: [{ id: 8 }, { id: 9, name: '旅行' }], latest_id: 9 }
  dots.length = 0
  appEventBus().subscribeEvent(WishRedDotEvent, ({ isShown }) => dots.push(isShown), 'test')
  answerCalls({ 'GET /api/plans': () => plans, 'GET /api/vaults': () => vaults })
  tab = new WishHomeViewModel()
  tab.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
})
afterEach(() => {
  tab.disposeViewModel()
  vi.useRealTimers()
})

const shown = () => [tab.plans.map(({ id }) => id), tab.vaultList.valueOrNull?.list?.map(({ id }) => id)]
const hears = async (type: number) => {
  await imService().onCmdMessage(JSON.stringify({ type }))
  await vi.advanceTimersByTimeAsync(0)
}

test('plans and vaults follow both phones, and the red dot calls while a plan waits for the user', async () => {
  expect([shown(), dots]).toEqual([
    [
      [1, 2],
      [8, 9],
    ],
    [true],
  ])
  plans = { in_confirm: [], in_progress: [{ id: 1 }, { id: 2 }], finished: [] }
  vaults = { list: [] }
  await hears(saveChange)
  expect([shown(), dots]).toEqual([
    [
      [1, 2],
      [8, 9],
    ],
    [true, false],
  ])
  await hears(vaultChange)
  expect(shown()).toEqual([[1, 2], []])
  vaults = { list: [{ id: 10 }] }
  appEventBus().fireEvent(new VaultEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([[1, 2], [10]])
})

test('nothing of a former partner stays, also beside the mascot that comes back', async () => {
  let answerLate = (_: object) => {}
  plans = new Promise<object>((answer) => {
    answerLate = answer
  })
  vaults = { list: [{ id: 8 }] }
  userStore().clearPartnerData()
  appEventBus().fireEvent(new MatchStateEvent(false))
  await vi.advanceTimersByTimeAsync(0)
  expect([shown(), dots]).toEqual([
    [[], [8]],
    [true, false],
  ])

  plans = { in_confirm: [], in_progress: [{ id: 3 }], finished: [] }
  userStore().saveMatchInfo({ id: 6 })
  appEventBus().fireEvent(new UserProfileRefreshedEvent(null))
  await vi.advanceTimersByTimeAsync(0)
  answerLate({ in_confirm: [{ id: 1, dot: true }] })
  await vi.advanceTimersByTimeAsync(0)
  expect([shown(), dots.at(-1)]).toEqual([[[3], [8]], false])
})

test('without an answer the tab says so, and tries again', async () => {
  tab.disposeViewModel()
  plans = { code: -1, data: null, msg: '' }
  tab = new WishHomeViewModel()
  tab.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  expect(tab.loadState).toBe('error')
  plans = { in_confirm: [] }
  await vi.advanceTimersByTimeAsync(2000)
  expect(tab.loadState).toBe('done')
})

test.each(['store', 'create_vault_plan'] as const)(
  'the latest vault opens before anything in it ("%s"), however long its code takes',
  async (action) => {
    const happened: unknown[] = []
    const page = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
    const loadPage = () => new Promise<typeof page>((done) => setTimeout(() => done(page), 900))
    const router = new AppRouter({ loadPage, redirect: () => null, onLoadFailed() {} })
    router.observers.push({ didPush: ({ state }) => happened.push([state.path, state.extra]) })
    setAppRouter(router)
    appEventBus().subscribeEvent(VaultDetailStoreEvent, ({ cents }) => happened.push(cents), 'deposit')
    appEventBus().fireEvent(new StoreVaultEvent(action))
    await vi.advanceTimersByTimeAsync(3000)
    const vault = { id: 9, name: '旅行', cover: '', balance: 0, user_id: 0 }
    const next = action === 'store' ? 500 : ['/vault/plan/create', { id: 9 }]
    expect(happened).toEqual([['/vault/detail', vault], next])
  },
)

test('without a latest vault the savings tab opens', async () => {
  vaults = { list: [{ id: 8 }], latest_id: 9 }
  await hears(vaultChange)
  const switched = vi.fn()
  appEventBus().subscribeEvent(SwitchHomeTabEvent, ({ tab }) => switched(tab), 'switched')
  appEventBus().fireEvent(new StoreVaultEvent('store'))
  await vi.advanceTimersByTimeAsync(0)
  expect(switched.mock.calls).toEqual([[BottomNavigatorType.wish]])
})
