import { beforeEach, expect, test, vi } from 'vitest'
import { NoticeItemModel, NotificationSummary, NotificationType } from '../../../../shared/records/notice'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { host } from '../../../host/bridge'
import { answerCalls } from '../../../net/testing'
import { showToast } from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { SwitchHomeTabEvent } from '../../home/events'
import { HomeStartDayEvent } from '../../mine/events'
import { newestNotices } from '../notificationStore'
import { HomeNotificationVM } from './HomeNotificationVM'

vi.mock('../../../ui/toast', () => ({ showToast: vi.fn() }))

const { message, system, campaign } = NotificationType
const billRoute = '/bill/select_transaction_details'
const bill = { id: 7, datetime: '2026-12-05', reactions: [{ id: '3', emoji: '👍', user_ids: [2] }] }

let calls: ReturnType<typeof answerCalls>
let push: ReturnType<typeof vi.spyOn>
beforeEach(() => {
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  host.provide('push/channel', { 'push:switch_state': () => false })
  userStore().saveUserInfoJson({ id: 1 })
  userStore().saveFriendInfoJson({ id: 2 })
  push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  calls = answerCalls({ 'GET /api/notifications': {}, 'GET /api/flows/7': bill })
})

/** What a tap on a notice opens, marks as read and says. */
async function tap(notice: object, type: NotificationType) {
  const viewModel = new HomeNotificationVM()
  viewModel.initViewModel()
  const heard: unknown[] = []
  const bus = appEventBus()
  bus.subscribeEvent(SwitchHomeTabEvent, ({ tab }) => heard.push(tab.name), 'tab')
  bus.subscribeEvent(HomeStartDayEvent, () => heard.push('start day'), 'startDay')
  await viewModel.openNotice(NoticeItemModel.fromJson({ id: 5, title: '题', content: '文', ...notice }), type)
  await vi.waitFor(() =>
    expect(calls.filter(({ path }) => path === '/api/notifications').length).toBeGreaterThan(0),
  )
  const marked = calls.filter(({ method }) => method === 'PUT').map(({ path }) => path)
  const toasts = vi
    .mocked(showToast)
    .mock.calls.splice(0)
    .map(([text]) => text)
  viewModel.disposeViewModel()
  return { opened: push.mock.calls.map(([location]: unknown[]) => location), marked, toasts, heard }
}

const billPage = '/bill/select_transaction_details?id=7&date=2026-12-05'
const nothing = { opened: [], marked: ['/api/notification/5'], toasts: [], heard: [] }

test.each<[string, object, NotificationType, object]>([
  ['a bill', { route: billRoute, flow_id: 7 }, message, { ...nothing, opened: [billPage] }],
  ['a bill without a route', { flow_id: 7 }, message, { ...nothing, opened: [billPage] }],
  ['a bill that is gone', { route: billRoute, flow_id: 8 }, message, { ...nothing, toasts: ['账单不存在!'] }],
  [
    'an emoji that is still there',
    { route: billRoute, flow_id: 7, reaction_id: '3' },
    message,
    { ...nothing, opened: [billPage] },
  ],
  [
    'an emoji that was taken back',
    { route: billRoute, flow_id: 7, reaction_id: '4' },
    message,
    { ...nothing, opened: [billPage], toasts: ['已撤回表情'] },
  ],
  ['nothing', {}, message, { ...nothing, marked: [] }],
  ['nothing, of the app', {}, system, nothing],
  ['a script in place of a link', { link: 'javascript:alert(1)' }, system, nothing],
  ['a web page', { link: 'https://a.test', route: '/asset' }, system, { ...nothing, opened: ['/web'] }],
  ['the start day', { route: '/home?tab=4' }, system, { ...nothing, heard: ['start day', 'mine'] }],
  ['no tab of the home page', { route: '/home?tab=9' }, system, nothing],
  [
    'a page, of a campaign that was seen',
    { route: '/asset', status: 1 },
    campaign,
    { ...nothing, marked: [], opened: ['/asset'] },
  ],
  ['a campaign', {}, campaign, { ...nothing, marked: ['/api/notification/campaign/5'] }],
])('a tap on a notice about %s', async (_about, notice, type, expected) => {
  expect(await tap(notice, type)).toEqual(expected)
})

test('the list stays as it is while the partner does something', async () => {
  const viewModel = new HomeNotificationVM()
  viewModel.initViewModel()
  await vi.waitFor(() => expect(viewModel.loadState.value).toBe('done'))
  const shown = viewModel.summary.value
  newestNotices().value = NotificationSummary.fromJson({ user_message: { unread: 1 } })
  expect(viewModel.summary.value).toBe(shown)
  viewModel.disposeViewModel()
})
