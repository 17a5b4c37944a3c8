import { expect, test, vi } from 'vitest'
import { routes } from '../../shared/routes'
import { BaseViewModel } from './BaseViewModel'
import { PageVisibilityHooks } from './PageVisibilityHooks'
import {
  AppRouter,
  appRouteObserver,
  isPageRouteCurrent,
  type PageDefinition,
  setAppRouter,
  topRoutePage,
} from './router'

class Page extends BaseViewModel {
  readonly isGone = vi.fn()
  readonly pushed = vi.fn()
  constructor(readonly location: string) {
    super()
    this.keep(this.isGone)
  }

  override initViewModel(): void {
    this.keep(appRouteObserver.subscribeRouteAware(this, { pushed: this.pushed }))
  }
}

const page: PageDefinition = { viewModel: (state) => new Page(state.location), view: () => null }

function aRouter(changes: Partial<ConstructorParameters<typeof AppRouter>[0]> = {}) {
  const router = new AppRouter({
    loadPage: () => page,
    redirect: () => null,
    onLoadFailed: () => {},
    ...changes,
  })
  setAppRouter(router)
  router.observers.push(appRouteObserver)
  return router
}
const locations = (router: AppRouter) => router.getSnapshot().map((entry) => entry.state.location)

test('a page lives from its push to its pop and gives its result back', async () => {
  const router = aRouter()
  await router.go('/home')
  const home = topRoutePage() as Page
  const [covered, uncovered] = [vi.fn(), vi.fn()]
  appRouteObserver.subscribeRouteAware(home, { covered, uncovered })
  const result = router.push<string>('/bill?x=1')
  await vi.waitFor(() => expect(locations(router)).toEqual(['/home', '/bill?x=1']))
  const bill = topRoutePage() as Page
  expect([covered, uncovered, bill.pushed].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 1])
  router.popPageOf(home, 'not on top')
  expect(bill.isGone).not.toHaveBeenCalled()
  router.pop('saved')
  expect(await result).toBe('saved')
  expect(bill.isGone).toHaveBeenCalledTimes(1)
  expect(uncovered).toHaveBeenCalledTimes(1)
  router.pop()
  expect(locations(router)).toEqual(['/home'])
})

test('a page that asks for it logs once when it appears and when it disappears', async () => {
  const lines = vi.spyOn(console, 'debug').mockImplementation(() => {})
  const written = () => lines.mock.calls.splice(0).map(([line]) => line)
  const router = aRouter()
  await router.go('/home')
  void router.push('/debug/ui')
  await vi.waitFor(() => expect(locations(router)).toHaveLength(2))
  const sample = topRoutePage() as Page
  const hooks = new PageVisibilityHooks(sample)
  appRouteObserver.subscribeRouteAware(sample, hooks)
  appRouteObserver.subscribeRouteAware(sample, hooks)
  expect(written()).toEqual(['viewAppear'])
  void router.push('/bill')
  await vi.waitFor(() => expect(isPageRouteCurrent(sample)).toBe(false))
  expect(written()).toEqual(['viewDisAppear'])
  router.pop()
  expect(written()).toEqual(['viewAppear'])
  router.pop()
  expect(written()).toEqual(['viewDisAppear'])
})

test('go keeps what stands where it should, and puts the home page under its pages', async () => {
  const router = aRouter()
  await router.go('/home/match_with_friend')
  expect(locations(router)).toEqual(['/home', '/home/match_with_friend'])
  const home = router.getSnapshot()[0]?.viewModel
  await router.go('/home')
  expect(topRoutePage()).toBe(home)
  await router.go('/login_page')
  expect(locations(router)).toEqual(['/login_page'])
  expect(home instanceof Page && home.isGone.mock.calls.length).toBe(1)
})

test('a page that was drawn ahead begins when it opens, and goes when something else does', async () => {
  const router = aRouter()
  await router.go('/')
  for (const { to, isOpened } of [{ to: '/home/notification', isOpened: true }, { to: '/login_page' }]) {
    router.prepare('/home', page)
    const home = router.prepared.value?.viewModel as Page
    const begin = vi.spyOn(home, 'initViewModel')
    await router.go('/')
    expect([router.prepared.value?.viewModel, begin.mock.calls.length]).toEqual([home, 0])
    await router.go(to)
    expect(router.getSnapshot()[0]?.viewModel === home).toBe(isOpened ?? false)
    expect([begin.mock.calls.length, home.isGone.mock.calls.length]).toEqual(isOpened ? [1, 0] : [0, 1])
    expect(router.prepared.value).toBeNull()
    await router.go('/')
  }
})

test('what a page refuses to open with leaves the others where they are', async () => {
  const refuse = () => {
    throw new TypeError('no such bill')
  }
  const router = aRouter({ loadPage: (path) => (path === '/bill' ? { ...page, viewModel: refuse } : page) })
  await router.go('/home')
  const home = topRoutePage() as Page
  await expect(router.go('/bill')).rejects.toThrow('no such bill')
  await expect(router.replacePageOf(home, '/bill')).rejects.toThrow('no such bill')
  expect(home.isGone).not.toHaveBeenCalled()
  expect(topRoutePage()).toBe(home)
})

test('a page that is done with while another lies above it goes together with that one', async () => {
  const router = aRouter()
  await router.go('/home')
  const home = topRoutePage() as Page
  const result = router.push<string>('/bill')
  await vi.waitFor(() => expect(locations(router)).toHaveLength(2))
  const bill = topRoutePage() as Page
  void router.push('/vault')
  await vi.waitFor(() => expect(locations(router)).toHaveLength(3))
  for (const below of [bill, home]) router.popPageOf(below, 'done')
  expect(locations(router)).toEqual(['/home', '/bill', '/vault'])
  router.pop()
  expect([locations(router), await result]).toEqual([['/home'], 'done'])
})

test('the same location about something else is another page', async () => {
  const router = aRouter()
  const open = async (extra?: object) => {
    await router.go('/home/save_detail', extra)
    return topRoutePage()
  }
  const first = await open({ planId: 1 })
  expect(await open()).toBe(first)
  expect(await open({ planId: 2 })).not.toBe(first)
})

test('a page takes the place of the one that asked, never of one that came over it', async () => {
  const router = aRouter()
  await router.go('/home')
  const home = topRoutePage() as Page
  void router.push('/bill')
  await vi.waitFor(() => expect(locations(router)).toEqual(['/home', '/bill']))
  expect(await router.replacePageOf(home, '/assistant_target_guidance')).toBe(false)
  router.pop()
  expect(await router.replacePageOf(home, '/assistant_target_guidance')).toBe(true)
  expect(locations(router)).toEqual(['/assistant_target_guidance'])
  expect(home.isGone).toHaveBeenCalledTimes(1)
})

test('a half-filled page goes only when the person agrees, whichever way back is taken', async () => {
  const confirmLeaving = vi.fn(async () => false)
  const router = aRouter({ confirmLeaving })
  await router.go('/home')
  void router.push('/timer_bill/edit')
  await vi.waitFor(() => expect(locations(router)).toHaveLength(2))
  vi.spyOn(topRoutePage() as Page, 'isHalfFilled', 'get').mockReturnValue(true)
  await router.goBack()
  expect(router.systemBack()).toBe(true)
  await vi.waitFor(() => expect(confirmLeaving).toHaveBeenCalledTimes(2))
  expect(locations(router)).toHaveLength(2)
  confirmLeaving.mockResolvedValue(true)
  await router.goBack()
  expect(locations(router)).toEqual(['/home'])
  await router.goBack()
  expect(confirmLeaving).toHaveBeenCalledTimes(3)
})

test('redirects lead on, and a circle ends', async () => {
  const router = aRouter({ redirect: ({ path }) => (path === '/home' ? '/login_page' : null) })
  await router.go('/home')
  expect(locations(router)).toEqual(['/login_page'])
  void router.push('/contact_customer')
  await vi.waitFor(() => expect(locations(router)).toHaveLength(2))
  expect(await router.push('/home')).toBeUndefined()
  expect(locations(router)).toEqual(['/login_page'])
  const circle = aRouter({ redirect: ({ path }) => (path === '/home' ? '/bill' : '/home') })
  await expect(circle.go('/home')).rejects.toThrow('too many redirects')
  expect(await router.push('/no/such/page')).toBeUndefined()
})

test('a page whose code comes too late, or not at all, does not open', async () => {
  const failed = vi.fn()
  let arrive = (_page: PageDefinition) => {}
  const router = aRouter({
    onLoadFailed: failed,
    loadPage: (path) => {
      if (path === '/report') return Promise.reject(new Error('offline'))
      return path === '/bill' ? new Promise<PageDefinition>((done) => (arrive = done)) : page
    },
  })
  await router.go('/home')
  const late = router.push('/bill')
  await router.go('/login_page')
  arrive(page)
  expect(await late).toBeUndefined()
  expect(await router.push('/report')).toBeUndefined()
  expect(failed).toHaveBeenCalledTimes(1)
  expect(locations(router)).toEqual(['/login_page'])
})

test('there are the start page, the sample page and 117 locations', () => {
  expect(Object.keys(routes)).toHaveLength(119)
})
