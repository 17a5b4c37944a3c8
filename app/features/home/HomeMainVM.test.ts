import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatDate } from '../../../shared/dates'
import { BelongType, BillFlowModel } from '../../../shared/records/bill'
import { PairDayStatusModel } from '../../../shared/records/journal'
import { appEventBus } from '../../core/AppEventBus'
import { commonStore } from '../../core/stores'
import { host } from '../../host/bridge'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { MatchStateEvent, UserProfileRefreshedEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { handleUserMessages } from '../account/userMessages'
import { BillChangeEvent } from '../bill/events'
import { butlerService } from '../butler/ButlerService'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { storeTodayJournalStatus } from '../journal/journalStore'
import { HomeMainVM } from './HomeMainVM'
import { HomeScreenVM } from './HomeScreenVM'

let home: HomeMainVM
let month: (request: HttpRequest) => unknown

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30) })
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  host.provide('push/channel', { 'push:switch_state': () => false })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  month = ({ query }) => ({ total_expense: query.month, list: [] })
})
afterEach(() => {
  home.disposeViewModel()
  vi.useRealTimers()
})

async function aHome(answers = {}) {
  const calls = answerCalls({
    'GET /api/flows/latest': { year: 2026, month: 12 },
    'GET /api/flows': (request: HttpRequest) => month(request),
    ...answers,
  })
  home = new HomeMainVM()
  home.initViewModel()
  await vi.advanceTimersByTimeAsync(600)
  return { calls, months: () => calls.filter((call) => call.path === '/api/flows') }
}

test('opens on the month of the newest bill, and loads a burst of changes once', async () => {
  const { months } = await aHome()
  expect([home.monthLabel.value, home.monthSummary.value.total_expense]).toEqual(['2026年12月', 12])
  for (let count = 0; count < 3; count += 1) appEventBus().fireEvent(new BillChangeEvent())
  await vi.advanceTimersByTimeAsync(600)
  expect(months()).toHaveLength(2)
})

test('a saved bill shows at once, and an older answer about the month leaves it there', async () => {
  await aHome()
  const answers: ((month: object) => void)[] = []
  month = () => new Promise((answer) => answers.push(answer))
  void home.reloadMonthSummaryOnly()
  await vi.advanceTimersByTimeAsync(0)
  const bill = { id: 7, datetime: '2026-12-31', flow_type: 'expense', amount: 500, amount_user: 11 }
  const saved = BillFlowModel.fromJson(bill)
  appEventBus().fireEvent(new BillChangeEvent({ saved }))
  appEventBus().fireEvent(new BillChangeEvent({ saved: { ...saved, id: 8, datetime: '2027-01-01' } }))
  await vi.advanceTimersByTimeAsync(0)
  const shown = () => home.monthSummary.value.list?.flatMap(({ list }) => list?.map(({ id }) => id))
  expect([shown(), home.monthSummary.value.total_expense]).toEqual([[7], 512])
  answers[0]?.({ list: [] })
  await vi.advanceTimersByTimeAsync(600)
  expect([shown(), answers.length]).toEqual([[7], 2])
  answers[1]?.({ list: [] })
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([])
})

test.each([
  ['was deleted', { deletedId: 7 }],
  ['has gone to another month', { saved: BillFlowModel.fromJson({ id: 7, datetime: '2026-11-30' }) }],
])('a bill that %s is gone before any answer comes', async (_, change) => {
  const list = [{ date: '2026-12-31', list: [{ id: 7, flow_type: 'expense', amount: 12 }] }]
  month = () => ({ total_expense: 12, list })
  await aHome()
  month = () => new Promise(() => {})
  appEventBus().fireEvent(new BillChangeEvent(change))
  await vi.advanceTimersByTimeAsync(0)
  expect(home.monthSummary.value).toMatchObject({ total_expense: 0, list: [] })
})

test('the first bill of a new month brings that month before any answer does; one in the future brings none', async () => {
  vi.setSystemTime('2027-01-01T12:00')
  await aHome()
  month = () => new Promise(() => {})
  const saved = BillFlowModel.fromJson({ id: 7, flow_type: 'expense', amount: 500, amount_user: 11 })
  const shown: unknown[] = []
  for (const datetime of ['2027-02-01', '2027-01-01']) {
    appEventBus().fireEvent(new BillChangeEvent({ saved: { ...saved, datetime } }))
    await vi.advanceTimersByTimeAsync(0)
    shown.push([home.monthLabel.value, home.monthSummary.value.total_expense])
  }
  expect(shown).toEqual([
    ['2026年12月', 12],
    ['2027年01月', 500],
  ])
})

test('whoever saves a bill into a month that does not show is told where it went', async () => {
  month = () => ({ list: [{ list: [{ id: 7 }] }] })
  await aHome()
  const told = vi.spyOn(toast, 'showToast')
  const saved = (id: number, datetime: string) => BillFlowModel.fromJson({ id, datetime })
  for (const change of [
    { saved: saved(1, '2026-11-30'), isNew: true },
    { saved: saved(2, '2026-12-01'), isNew: true },
    { saved: saved(3, '2027-01-01'), isNew: true },
    // Only its remark was changed, on a page that shows another month.
    { saved: saved(4, '2026-10-01') },
    { saved: saved(7, '2026-09-01') },
  ])
    appEventBus().fireEvent(new BillChangeEvent(change))
  await vi.advanceTimersByTimeAsync(0)
  expect(told.mock.calls.flat()).toEqual(['已记到11月', '已记到2027年1月', '已记到9月'])
})

test('a bill that the partner has entered ahead brings its month when that begins', async () => {
  vi.setSystemTime('2026-12-31T23:59')
  let latest = { year: 2026, month: 12 }
  await aHome({ 'GET /api/flows/latest': () => latest })
  latest = { year: 2027, month: 1 }
  await vi.advanceTimersByTimeAsync(65_000)
  expect(home.monthLabel.value).toBe('2027年01月')
})

test('the first bill of a new month brings that month, unless another one was picked', async () => {
  let latest = 12
  await aHome({ 'GET /api/flows/latest': () => ({ year: 2026, month: latest }) })
  const shown: string[] = []
  for (const { next, picked } of [{ next: 1 }, { next: 2, picked: 7 }]) {
    latest = next
    if (picked) void home.onMonthPicked(new Date(2026, picked - 1))
    appEventBus().fireEvent(new BillChangeEvent())
    await vi.advanceTimersByTimeAsync(600)
    shown.push(home.monthLabel.value)
  }
  expect(shown).toEqual(['2026年01月', '2026年07月'])
})

test('prepared behind the start picture, it opens with its bills and asks for nothing twice', async () => {
  const { calls } = await aHome()
  home.disposeViewModel()
  calls.length = 0
  const screen = new HomeScreenVM(0)
  screen.prepareViewModel()
  await vi.advanceTimersByTimeAsync(600)
  home = screen.home
  expect(home.monthSummary.value.total_expense).toBe(12)
  home.initViewModel()
  await vi.advanceTimersByTimeAsync(600)
  const journal = `/api/journal/${formatDate(new Date())}`
  for (const path of ['/api/flows', '/api/flows/latest', '/api/plan/profile', journal])
    expect(calls.filter((call) => call.path === path)).toHaveLength(1)
})

test('whoever pulls at the page gets new shortcuts too', async () => {
  const { calls } = await aHome()
  calls.length = 0
  void home.reloadHomeMonthAndWidgets({ isAsked: true })
  await vi.advanceTimersByTimeAsync(600)
  expect(calls.filter(({ path }) => path === '/feature/list')).toHaveLength(1)
})

test('another day asks for its wallets as soon as the month is loaded again', async () => {
  const { calls } = await aHome()
  vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  void home.reloadHomeMonth()
  await vi.advanceTimersByTimeAsync(600)
  expect(calls.map(({ path }) => path)).toContain(`/api/journal/${formatDate(new Date())}`)
})

test('the categories come with the first load, whatever reloads the month before it', async () => {
  const config = vi.fn()
  const home = aHome({ 'GET /api/configs/v2': config })
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await home
  expect(config).toHaveBeenCalledOnce()
})

test("today's wallets show before the server answers, follow the partner, and go with the pairing", async () => {
  const status = (desc: string) => ({ desc, self: {}, ta: {} })
  storeTodayJournalStatus(PairDayStatusModel.fromJson(status('我：瘪了')))
  let today: unknown
  const path = `GET /api/journal/${formatDate(new Date())}`
  userStore().saveMatchInfo({ id: 5 })
  const profile = { me: { id: 11 }, ta: { id: 33 }, match: { id: 6 } }
  await aHome({ [path]: () => today, 'GET /api/user/profile': profile })
  expect(home.dayStatus.value.desc).toBe('我：瘪了')
  today = status('我：瘪了，Ta：鼓鼓的')
  await imService().onCmdMessage('{"type": 13}')
  await vi.advanceTimersByTimeAsync(600)
  expect(home.dayStatus.value.desc).toBe('我：瘪了，Ta：鼓鼓的')
  today = undefined
  appEventBus().fireEvent(new MatchStateEvent(true))
  await vi.advanceTimersByTimeAsync(600)
  expect(home.dayStatus.value.desc).toBe('')
})

test('another book brings its categories', async () => {
  const config = vi.fn()
  await aHome({ 'GET /api/configs/v2': config })
  userStore().saveMatchInfo({ id: 6 })
  appEventBus().fireEvent(new MatchStateEvent(true))
  await vi.advanceTimersByTimeAsync(0)
  expect(config).toHaveBeenCalledTimes(2)
})

test('name and figures of a month change together, and a late answer counts for nothing', async () => {
  let latest = 12
  await aHome({ 'GET /api/flows/latest': () => ({ year: 2026, month: latest }) })
  const shown = () => [home.monthLabel.value, home.monthSummary.value.total_expense]
  const answer = month
  month = () => undefined
  const failed = home.onMonthPicked(new Date(2026, 0, 1))
  await vi.advanceTimersByTimeAsync(600)
  await failed
  expect(shown()).toEqual(['2026年12月', 12])
  // Nor does the home page stay there: it still follows the newest bill.
  month = answer
  latest = 11
  appEventBus().fireEvent(new BillChangeEvent())
  await vi.advanceTimersByTimeAsync(600)
  expect(shown()).toEqual(['2026年11月', 11])

  let answerLate = (_month: unknown) => {}
  month = () => new Promise((done) => (answerLate = done))
  void home.onMonthPicked(new Date(2026, 1, 1))
  await vi.advanceTimersByTimeAsync(600)
  month = () => ({ total_expense: 3 })
  void home.onMonthPicked(new Date(2026, 2, 1))
  await vi.advanceTimersByTimeAsync(600)
  answerLate({ total_expense: 2 })
  await vi.advanceTimersByTimeAsync(600)
  expect(shown()).toEqual(['2026年03月', 3])
})

test('without a server the months that were seen can be leafed through, and stay when it is back', async () => {
  await aHome()
  const kept = ({ query }: HttpRequest) => ({ total_expense: query.month })
  month = (request) => ({ code: 200, data: kept(request), msg: '', isKept: true })
  const labels: string[] = []
  for (const picked of [10, 11, 10]) {
    void home.onMonthPicked(new Date(2026, picked, 1))
    await vi.advanceTimersByTimeAsync(5000)
    labels.push(home.monthLabel.value)
  }
  month = kept
  await vi.advanceTimersByTimeAsync(60_000)
  expect([...labels, home.monthLabel.value]).toEqual(['2026年11月', '2026年12月', '2026年11月', '2026年11月'])
})

test.each([
  ['a word about a bill that shows', { type: 4, data: { flow_id: 7 } }, '2026年01月'],
  ['a word about a bill of another month', { type: 4, data: { flow_id: 1 } }, '2026年01月'],
  ["the partner's new bill", { type: 4, data: { flow_id: 1 }, isNew: true }, '2026年12月'],
  ["the partner's change of a savings plan", { type: 3, planId: 5, userId: 22, state: 2 }, '2026年01月'],
])(
  '%s leads from a picked month to that of the newest bill only when it brings one more',
  async (_, message, shown) => {
    await aHome()
    month = () => ({ list: [{ list: [{ id: 7 }] }] })
    void home.onMonthPicked(new Date(2026, 0, 1))
    await vi.advanceTimersByTimeAsync(600)
    await imService().onCmdMessage(JSON.stringify(message))
    await vi.advanceTimersByTimeAsync(600)
    expect(home.monthLabel.value).toBe(shown)
  },
)

test('another start day of the partner reloads the month, other notices do not', async () => {
  let startDay = 1
  const { months } = await aHome({ 'GET /api/settings/start-day': () => ({ start_day: startDay }) })
  const notice = async () => {
    await imService().onCmdMessage('{"type": 16}')
    await vi.advanceTimersByTimeAsync(600)
    return [commonStore().startDay, months().length]
  }
  expect(await notice()).toEqual([1, 1])
  startDay = 15
  expect(await notice()).toEqual([15, 2])
})

test.each([
  ['categories', 11, '/api/configs/v2'],
  ['the first day of a month', 16, '/api/settings/start-day'],
  ['notices', 16, '/api/notifications'],
  ['names', 1, '/api/user/profile'],
  ['the butler', 8, '/api/keeper'],
])('%s that a message asks for are asked for again until they have come', async (_, type, path) => {
  let answer: unknown = {}
  const { calls } = await aHome({ [`GET ${path}`]: () => answer })
  handleUserMessages()
  butlerService()
  const asked = () => calls.filter((call) => call.path === path).length
  const before = asked()
  answer = { code: -1, data: null, msg: '' }
  await imService().onCmdMessage(JSON.stringify({ type }))
  await vi.advanceTimersByTimeAsync(2500)
  answer = {}
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked()).toBe(before + 3)
})

test('a mascot whose term is over leaves the bills where they are', async () => {
  userStore().saveFriendInfoJson({ id: 22, is_virtual: true, is_expired: true })
  await aHome()
  expect(home.monthSummary.value.total_expense).toBe(12)
})

test('without a partner there is no month, and two cards', async () => {
  userStore().clearPartnerData()
  const { months } = await aHome()
  expect(months()).toEqual([])
  expect([home.isMonthEmpty, home.loadState.value]).toEqual([true, 'done'])
  expect(home.cards.cardScopeOptions.value).toEqual([BelongType.me, BelongType.all])

  // Somebody matched with this person while the phone was off.
  userStore().saveFriendInfoJson({ id: 22 })
  appEventBus().fireEvent(new UserProfileRefreshedEvent(null))
  await vi.advanceTimersByTimeAsync(0)
  expect(home.cards.cardScopeOptions.value).toContain(BelongType.other)
})

test('a page that is gone hears nothing more', async () => {
  const { calls } = await aHome()
  home.disposeViewModel()
  const before = calls.length
  appEventBus().fireEvent(new BillChangeEvent())
  await imService().onCmdMessage('{"type": 4}')
  await vi.advanceTimersByTimeAsync(600)
  expect(calls).toHaveLength(before)
})
