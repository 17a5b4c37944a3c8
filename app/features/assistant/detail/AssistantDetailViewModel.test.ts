import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AssistantDailyTasks } from '../../../../shared/dailyTasks'
import { AssistantTaskCenter, type AssistantTaskModel } from '../../../../shared/records/assistant'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, appRouteObserver, definePage, setAppRouter } from '../../../core/router'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { BillDetailRefreshEvent } from '../../bill/events'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { claimWatchTaskReward } from '../../welfare/taskReward'
import { StoreVaultEvent } from '../../wish/events'
import { completeAssistantDailyTask } from '../dailyTasks'
import { AssistantDetailViewModel } from './AssistantDetailViewModel'
import type { TaskList } from './TaskList'

vi.mock('../../../ui/toast', () => ({ showToast: vi.fn() }))
vi.mock('../../welfare/taskReward')

const task = (type: string, sort: number, status = 0, more = {}) => ({
  type,
  title: type,
  sort,
  status,
  points: 5,
  ...more,
})
const video = (id: number, status = 0) => task('watch', id, status, { id })

let daily: object[]
let special: object[]
let goal: object
let isCollecting: boolean
let answerAfter: number
let calls: HttpRequest[]
let router: AppRouter
let page: AssistantDetailViewModel

const pass = (ms = 10_000) => vi.advanceTimersByTimeAsync(ms)
const collected = () => calls.flatMap(({ method, body }) => (method === 'POST' ? [body] : []))
const toasts = () => vi.mocked(showToast).mock.calls.map(([text]) => text)
const drawn = (list: TaskList) =>
  list.tasks.value.map((one) => `${one.task_type}${one.id || ''} ${list.faceOf(one)}`)

/** Another page lay above it. */
async function comeBack(): Promise<void> {
  void router.push('/bill')
  await pass(100)
  router.pop()
  await pass()
}

beforeEach(async () => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  vi.mocked(showToast).mockClear()
  userStore().saveUserInfoJson({ id: 7 })
  goal = { goal_type: 'deposit' }
  special = []
  isCollecting = true
  answerAfter = 0
  calls = answerCalls({
    'GET /api/assistant': async () => {
      if (answerAfter) await new Promise((later) => setTimeout(later, answerAfter))
      return { goal, daily_tasks: { list: daily }, special_tasks: { list: special } }
    },
    'PUT /api/assistant/daily_task/complete/look_form': () =>
      new Promise((done) => setTimeout(done, 1000, {})),
    'POST /api/assistant/daily_task/receive': ({ body }: HttpRequest) => {
      if (!isCollecting) return { code: -1, data: null, msg: '' }
      const { tasks } = body as { tasks: string[] }
      daily = daily.map((one) =>
        tasks.includes((one as { type: string }).type) ? { ...one, status: 2 } : one,
      )
      return {}
    },
  })
  const other = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
  const detail = definePage({ viewModel: () => new AssistantDetailViewModel(), view: () => null })
  router = new AppRouter({
    loadPage: (path) => (path === '/assistant' ? detail : other),
    redirect: () => null,
    onLoadFailed() {},
  })
  router.observers.push(appRouteObserver)
  setAppRouter(router)
  await router.go('/home')
})
afterEach(() => {
  router.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function open(): Promise<void> {
  void router.push('/assistant')
  await pass()
  page = router.top?.viewModel as AssistantDetailViewModel
}

test('what was done turns over in its order, moves up, and is collected together', async () => {
  daily = [task('look_form', 3), task('account', 2, 1), task('store', 1, 1), task('look_flow', 4, 2)]
  void router.push('/assistant')
  await pass(100)
  page = router.top?.viewModel as AssistantDetailViewModel
  expect(drawn(page.dailyTasks)).toEqual([
    'look_flow done',
    'look_form open',
    'account open',
    'store popping',
  ])
  await pass(560)
  expect([toasts(), collected()]).toEqual([['任务已完成，+5积分'], []])
  await pass()
  expect(drawn(page.dailyTasks)).toEqual([
    'store turned',
    'account turned',
    'look_flow done',
    'look_form open',
  ])
  expect([toasts().length, collected()]).toEqual([2, [{ tasks: ['store', 'account'] }]])
  await comeBack()
  expect([toasts().length, collected().length]).toEqual([2, 1])
})

test('what could not be collected is announced once and asked for again by each visit; a new day opens it', async () => {
  isCollecting = false
  daily = [task('account', 1, 1), task('store', 2)]
  await open()
  await pass(60_000)
  expect([toasts().length, collected().length]).toEqual([1, 1])
  await comeBack()
  expect([toasts().length, collected().length]).toEqual([1, 2])
  // The server can be heard again.
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await pass()
  expect([toasts().length, collected().length]).toEqual([1, 3])
  expect(drawn(page.dailyTasks)).toEqual(['account turned', 'store open'])

  daily = [task('account', 1), task('store', 2)]
  await comeBack()
  expect(drawn(page.dailyTasks)).toEqual(['account open', 'store open'])
  isCollecting = true
  daily = [task('account', 1, 1), task('store', 2)]
  await comeBack()
  expect([toasts().length, collected().length]).toEqual([2, 4])
})

test('the page asks for the tasks once the server has heard of what was done', async () => {
  daily = [task('look_form', 1)]
  await open()
  void router.push('/report')
  await pass(100)
  calls.length = 0
  void completeAssistantDailyTask(AssistantDailyTasks.lookForm)
  router.pop()
  await pass(500)
  expect(calls.map(({ method }) => method)).toEqual(['PUT'])
  await pass()
  expect(calls.map(({ method }) => method)).toEqual(['PUT', 'GET'])
})

test('a load that failed is told without waiting for the looks of the page', async () => {
  userStore().saveUserInfoJson({ id: 7, registered_at: '2020-01-01 10:00:00' })
  const looks = vi.fn(() => new Promise(() => {}))
  answerCalls({
    'GET /api/assistant': { code: 500, data: null, msg: '' },
    'POST /api/experiments/activate': looks,
  })
  await open()
  expect([looks.mock.calls.length, page.loadState.value]).toEqual([1, 'error'])
})

test('a video task turns over once its last video is paid, and no other one does', async () => {
  daily = []
  special = [video(1), video(2, 1)]
  await open()
  const [, second] = page.specialTasks.tasks.value as [AssistantTaskModel, AssistantTaskModel]
  vi.mocked(claimWatchTaskReward).mockImplementation(async ({ pendingRevealIds }, id) => {
    pendingRevealIds?.add(id)
    return { reward: { amount: 5, earning_type: 'cash', tag: '', is_finished: true } }
  })
  special = [video(1), video(2, 2)]
  for (const _ of [1, 2]) void page.onAssistantTaskTap(second)
  await pass(600)
  expect(drawn(page.specialTasks)).toEqual(['watch2 popping', 'watch1 open'])
  await pass()
  expect(drawn(page.specialTasks)).toEqual(['watch2 turned', 'watch1 open'])
  expect([vi.mocked(claimWatchTaskReward).mock.calls.length, toasts()]).toEqual([1, []])

  const loads = calls.length
  vi.mocked(claimWatchTaskReward).mockResolvedValue(null)
  const first = page.specialTasks.tasks.value[1] as AssistantTaskModel
  void page.onAssistantTaskTap(first)
  await pass()
  expect(calls.length).toBe(loads)
})

test('who has no goal gets the guide in place of this page, unless another one lies above it', async () => {
  const paths = () => router.getSnapshot().map(({ state }) => state.path)
  daily = []
  goal = { goal_type: '' }
  answerAfter = 1000
  void router.push('/assistant')
  await pass(500)
  void router.push('/bill')
  await pass()
  expect(paths()).toEqual(['/home', '/assistant', '/bill'])
  router.pop()
  await pass()
  expect(paths()).toEqual(['/home', '/assistant_target_guidance'])
})

test('a tap leads to where the task can be done, and to a partner where it needs one', async () => {
  daily = []
  await open()
  const heard: string[] = []
  appEventBus().subscribeEvent(BillDetailRefreshEvent, () => heard.push('comment'), 'comment')
  appEventBus().subscribeEvent(StoreVaultEvent, ({ action }) => heard.push(action), 'store')
  const isMatched = vi.spyOn(userService(), 'isMatched').mockReturnValue(true)
  const tap = async (type: string, more = {}) => {
    const json = { goal: {}, daily_tasks: { list: [task(type, 1, 0, more)] } }
    const [one] = AssistantTaskCenter.fromJson(json).daily_tasks.list
    if (one) void page.onAssistantTaskTap(one)
    await pass(100)
    const path = router.top?.state.path
    if (path !== '/assistant') router.pop()
    return path
  }
  expect(await tap('look_form', { route: '/report' })).toBe('/report')
  expect(await tap('look_form', { route: '/report', status: 1 })).toBe('/assistant')
  await tap('comment')
  await tap('store')
  expect(heard).toEqual(['comment', 'store'])
  await tap('look_form')
  expect(toasts()).toEqual(['无效路由'])
  isMatched.mockReturnValue(false)
  expect(await tap('account', { route: '/bill' })).toBe('/home/match_with_friend')
})
