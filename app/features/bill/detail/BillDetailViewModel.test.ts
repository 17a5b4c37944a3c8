import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BillFlowModel } from '../../../../shared/records/bill'
import { NoticeItemModel } from '../../../../shared/records/notice'
import type { RoutePath } from '../../../../shared/routes'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, appRouter, definePage, type FeaturePages, setAppRouter } from '../../../core/router'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import * as toast from '../../../ui/toast'
import { MatchStateEvent } from '../../account/events'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { HomeMonthBillRefreshEvent } from '../../home/events'
import { notificationStore } from '../../notice/notificationStore'
import { BillEditVM } from '../entry/BillEditVM'
import { billEditExtra, readBillEditArguments } from '../entry/billEditArguments'
import { BillChangeEvent, UpdateNewCommentsStatusEvent } from '../events'
import { BillEmojiBubbleVM } from '../talk/BillEmojiBubbleVM'
import { BubbleFrom } from '../talk/BubbleFrom'
import { BillDetailViewModel } from './BillDetailViewModel'
import type { BillDetailArguments } from './openBillDetail'

const bill = BillFlowModel.fromJson({ id: 7, amount: 100, datetime: '2026-12-05' })
const billMessage = () => imService().onCmdMessage('{"type": 4, "data": {"flow_id": 7}}')
/** Replies and events need a few turns. */
const settle = () => vi.advanceTimersByTimeAsync(300)

let page: BillDetailViewModel
let loaded: unknown
let calls: HttpRequest[]
const loads = () => calls.filter(({ method, path }) => method === 'GET' && path === '/api/flows/7').length

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  loaded = { ...bill, amount: 200 }
  calls = answerCalls({
    'GET /api/flows/7': () => loaded,
    'POST /api/flows/reaction': {},
    'GET /api/flows/reaction/emoji': { list: [{ emoji: '👍', text: '赞' }] },
  })
})
afterEach(() => {
  page.disposeViewModel()
  vi.useRealTimers()
})

async function open(given: Partial<BillDetailArguments> = { item: bill }) {
  page = new BillDetailViewModel({ id: 7, date: '2026-12-05', ...given })
  page.initViewModel()
  await settle()
}

test('the page follows the bill, and keeps what it shows when it cannot be loaded', async () => {
  const changed = vi.fn()
  await open({ item: bill, editSuccessCallback: changed })
  expect([page.bill.value.amount, page.bill.value.flow_time]).toEqual([200, '2026-12-05'])
  expect(changed).toHaveBeenLastCalledWith(expect.objectContaining({ id: '7', amount: 200 }))
  await billMessage()
  await settle()
  expect([loads(), changed.mock.calls.length]).toEqual([2, 2])
  loaded = { code: 500, data: null, msg: '' }
  await billMessage()
  await settle()
  expect([page.bill.value.amount, page.loadState.value]).toEqual([200, 'done'])
})

test('a bill that the partner deletes says so and closes, also below its editor', async () => {
  const home = definePage({ viewModel: () => new BaseViewModel(), view: () => null })
  const detail = definePage({
    viewModel: () => (page = new BillDetailViewModel({ id: 7, date: '2026-12-05', item: bill })),
    view: () => null,
  })
  const editor = definePage({
    viewModel: ({ extra }) => new BillEditVM(readBillEditArguments(extra)),
    view: () => null,
  })
  const pages: FeaturePages = { '/home': home, '/bill/select_transaction_details': detail, '/bill': editor }
  const loadPage = (path: RoutePath) => pages[path] ?? home
  setAppRouter(new AppRouter({ loadPage, redirect: () => null, onLoadFailed() {} }))
  const told = vi.spyOn(toast, 'showToast')
  await appRouter().go('/home')
  void appRouter().push('/bill/select_transaction_details')
  await settle()
  void appRouter().push('/bill', billEditExtra(bill))
  await settle()
  expect(appRouter().getSnapshot().length).toBe(3)
  loaded = undefined
  await billMessage()
  await settle()
  expect(
    appRouter()
      .getSnapshot()
      .map(({ state }) => state.path),
  ).toEqual(['/home'])
  expect(new Set(told.mock.calls.flat())).toEqual(new Set(['账单不存在!']))
})

test('what the editor saved shows before the bill is loaded anew', async () => {
  await open()
  loaded = new Promise(() => {})
  for (const id of [7, 8])
    appEventBus().fireEvent(new BillChangeEvent({ saved: { ...bill, id, amount: id } }))
  await settle()
  expect(page.bill.value.amount).toBe(7)
})

test('a bill of a former book shows no longer', async () => {
  await open()
  loaded = undefined
  userStore().saveMatchInfo({ id: 9 })
  appEventBus().fireEvent(new MatchStateEvent(true))
  await settle()
  expect([page.bill.hasValue, page.loadState.value]).toEqual([false, 'error'])
})

test('an older answer that comes late changes nothing', async () => {
  await open()
  let answerLate = (_bill: unknown) => {}
  loaded = new Promise((done) => (answerLate = done))
  await billMessage()
  loaded = { ...bill, amount: 300 }
  await billMessage()
  answerLate({ ...bill, amount: 200 })
  await settle()
  expect(page.bill.value.amount).toBe(300)
})

test('opened by its address alone it loads the bill, or says that there is none', async () => {
  await open({})
  expect(page.bill.value.amount).toBe(200)
  page.disposeViewModel()
  loaded = undefined
  await open({})
  expect([page.bill.hasValue, page.loadState.value]).toEqual([false, 'error'])
})

test('news about the bill counts as read once it is on the page', async () => {
  await open()
  const read = vi.fn()
  appEventBus().subscribeEvent(UpdateNewCommentsStatusEvent, read, 'test')
  const notice = (id: number, flow_id: number) => ({ ...NoticeItemModel.fromJson({}), id, flow_id })
  notificationStore().replaceObservableList([notice(2, 8)])
  await settle()
  expect(read).not.toHaveBeenCalled()
  notificationStore().replaceObservableList([notice(3, 7), notice(2, 8)])
  await settle()
  notificationStore().replaceObservableList([notice(3, 7)])
  await settle()
  expect([read.mock.calls.length, loads()]).toEqual([1, 2])
})

test('a page that is gone hears nothing more', async () => {
  await open()
  page.disposeViewModel()
  const before = loads()
  await billMessage()
  notificationStore().replaceObservableList([{ ...NoticeItemModel.fromJson({}), id: 1, flow_id: 7 }])
  await settle()
  expect(loads()).toBe(before)
})

test('who picks an emoji and leaves at once finds it on the home page', async () => {
  await open()
  const reload = vi.fn()
  appEventBus().subscribeEvent(HomeMonthBillRefreshEvent, reload, 'test')
  void page.fetchBillDetail()
  page.disposeViewModel()
  await settle()
  expect(reload).toHaveBeenCalledOnce()
})

test('an emoji is sent once, by the bar of its bill in its place, which then shows it', async () => {
  await open()
  const onReactionChanged = vi.fn()
  const options = { bill, width: 300, onReactionChanged }
  const bars = [BubbleFrom.detail, BubbleFrom.home].map(
    (place) => new BillEmojiBubbleVM({ ...options, place }),
  )
  const other = new BillEmojiBubbleVM({ ...options, bill: { ...bill, id: 8 }, place: BubbleFrom.detail })
  for (const bar of [...bars, other]) bar.initViewModel()
  loaded = { ...bill, reactions: [{ id: '1', emoji: '👍', user_ids: [11] }] }
  page.pickEmoji('👍')
  await settle()
  expect(calls.filter(({ method }) => method === 'POST').map(({ body }) => body)).toEqual([
    { emoji: '👍', id: 7, from: 'flow_detail' },
  ])
  expect(bars.map((bar) => bar.layout.value.rows.length)).toEqual([1, 0])
  expect(onReactionChanged.mock.calls).toMatchObject([[{ id: 7, reactions: [{ emoji: '👍' }] }]])
  for (const bar of [...bars, other]) bar.disposeViewModel()
})
