import { beforeEach, expect, test, vi } from 'vitest'
import { FeatureEntryModel } from '../../../../shared/records/home'
import { appEventBus } from '../../../core/AppEventBus'
import { appRouter } from '../../../core/router'
import { setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { BottomNavigatorType } from '../BottomNavigatorType'
import { SwitchHomeTabEvent } from '../events'
import { FeatureEntriesVM } from './FeatureEntriesVM'

const entry = (id: number, more = {}) => ({
  id,
  name: `entry ${id}`,
  route: '/asset',
  tracking_name: 'ck',
  is_show: true,
  ...more,
})
const settled = () => vi.waitFor(() => expect(calls.some(({ path }) => path === '/feature/list')).toBe(true))

let list: object[]
let calls: ReturnType<typeof answerCalls>
let push: ReturnType<typeof vi.spyOn>

beforeEach(() => {
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  list = []
  calls = answerCalls({
    'GET /feature/list': () => ({ list }),
    'GET /api/assistant/exists': { exists: true },
  })
})

async function aStart(): Promise<FeatureEntriesVM> {
  const entries = new FeatureEntriesVM()
  entries.initViewModel()
  await settled()
  await vi.waitFor(() => expect(entries.features.value).toHaveLength(list.length))
  return entries
}

test('shows what the server lists, at the next start at once, and what it lists from now on', async () => {
  list = [entry(1)]
  const entries = await aStart()
  list = [entry(1, { is_show: false }), entry(2), entry(3, { route: '/report/analysis_year' })]
  list.push(entry(4, { is_show: undefined }), entry(5, { route: 'app://fenmo/report/analysis_year' }))
  await imService().onCmdMessage('{"type": 17}')
  await vi.waitFor(() => expect(entries.features.value.map(({ id }) => id)).toEqual([2, 4]))
  expect(new FeatureEntriesVM().features.value.map(({ name }) => name)).toEqual(['entry 2', 'entry 4'])
  entries.disposeViewModel()
})

test('a tag goes with the first tap when it should, for this person alone', async () => {
  list = [0, 1, 2].map((tag_disappear, index) => entry(index + 20, { tag: '新', tag_disappear }))
  const entries = await aStart()
  const tagged = () => entries.features.value.map((one) => entries.featureTagVisible(one))
  expect(tagged()).toEqual([true, true, true])
  for (const one of entries.features.value) await entries.openFeatureEntry(one)
  expect(tagged()).toEqual([true, false, true])
  userStore().saveUserInfoJson({ id: 12 })
  expect(tagged()).toEqual([true, true, true])
  entries.disposeViewModel()
})

test('somebody new sees marks from the second start on', async () => {
  setStoreValue(true, 'is_new_user', userStore())
  list = [entry(1, { tag: '新', route: '/home/multiple' })]
  for (const isSecond of [false, true]) {
    const entries = await aStart()
    const [lazy] = entries.features.value
    if (isSecond) await vi.waitFor(() => expect(entries.showUnreadBadge.value).toBe(true))
    expect(lazy && [entries.featureTagVisible(lazy), entries.featureRedDotVisible(lazy)]).toEqual([
      isSecond,
      isSecond,
    ])
    entries.disposeViewModel()
  }
})

test.each([
  ['a page', { route: '/asset' }, ['/asset', undefined]],
  ['a web page first', { link: 'https://a.test', route: '/asset' }, [expect.stringMatching(/^\/web\?/)]],
  [
    'a page that is told where one comes from',
    { route: '/home/multiple' },
    ['/home/multiple', { from: 'home' }],
  ],
  ['nothing without a name for its event', { tracking_name: '' }, undefined],
  ['nothing for a tab that is none', { route: '/home?tab=9' }, undefined],
])('a shortcut opens %s', async (_, more, opened) => {
  await new FeatureEntriesVM().openFeatureEntry(FeatureEntryModel.fromJson(entry(7, more)))
  expect(push.mock.calls).toEqual(opened ? [opened] : [])
})

test('the budget opens with the month of the book that today belongs to', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 10), toFake: ['Date'] })
  commonStore().startDay = 15
  await new FeatureEntriesVM().openFeatureEntry(
    FeatureEntryModel.fromJson(entry(7, { route: '/bill/month_budget' })),
  )
  expect(push.mock.calls).toEqual([['/bill/month_budget', { date: '2025年12月' }]])
  vi.useRealTimers()
})

test('a shortcut leads to another tab, and without a partner to matching unless it needs none', async () => {
  const open = (route: string) =>
    new FeatureEntriesVM().openFeatureEntry(FeatureEntryModel.fromJson(entry(7, { route })))
  const switched = vi.fn()
  appEventBus().subscribeEvent(SwitchHomeTabEvent, ({ tab }) => switched(tab), 'test')
  await open('/home?tab=4')
  await vi.waitFor(() => expect(switched).toHaveBeenCalledWith(BottomNavigatorType.mine))

  userStore().clearPartnerData()
  await open('/asset')
  await open('/welfare_center')
  expect(push.mock.calls.map(([location]: unknown[]) => location)).toEqual([
    '/home/match_with_friend',
    '/welfare_center',
  ])
})
