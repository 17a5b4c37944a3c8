import { beforeEach, expect, test, vi } from 'vitest'
import type { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter, type PageEntry } from '../../../core/router'
import { StoreBox, setStoreValue } from '../../../core/StoreBox'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { host } from '../../../host/bridge'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { handleNotifySwitchAfterSettings } from '../notifySwitch'
import { DailyReminderVM } from './DailyReminderVM'
import { NotifySetVM } from './NotifySetVM'
import { ReminderTarget } from './ReminderTarget'

const reminder = { enable: true, notify_user: null, time: '07:05', content: '记账啦' }
const settings = { enable: true, every_time: true, comment: false, birthday: false, daily: reminder }
type Settings = Record<string, unknown>

let stored: Settings
let saves: Settings[]
let isPermitted: boolean
/** Whether the server takes what is sent. */
let isOpen: boolean
let areAnswersLost: boolean
const way = 100

beforeEach(() => {
  vi.useFakeTimers()
  stored = settings
  saves = []
  isPermitted = true
  isOpen = true
  areAnswersLost = false
  host.provide('push/channel', { 'push:switch_state': () => isPermitted })
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  const onItsWay = () => new Promise((arrive) => setTimeout(arrive, way))
  answerCalls({
    async 'GET /api/settings/notify'() {
      await onItsWay()
      const seen = isOpen ? stored : { code: 500, data: null, msg: '' }
      await onItsWay()
      return seen
    },
    async 'PUT /api/settings/notify'({ body }: HttpRequest) {
      await onItsWay()
      if (isOpen) stored = body as Settings
      saves.push(body as Settings)
      await onItsWay()
      return isOpen && !areAnswersLost ? null : { code: 500, data: null, msg: '' }
    },
  })
})

const answers = () => vi.advanceTimersByTimeAsync(50 * way)

function open(viewModel: NotifySetVM): NotifySetVM {
  viewModel.initViewModel()
  vi.spyOn(appRouter(), 'top', 'get').mockReturnValue({ viewModel: viewModel as BaseViewModel } as PageEntry)
  return viewModel
}

async function openLoaded(): Promise<NotifySetVM> {
  const page = open(new NotifySetVM())
  await answers()
  return page
}

function comeBack(): void {
  appLifecycleTracker().state.value = 'paused'
  appLifecycleTracker().state.value = 'resumed'
}

test('no change takes back another, whichever page or check has made it', async () => {
  stored = { ...settings, enable: false }
  const main = await openLoaded()
  const below = await openLoaded()
  // Each of them has read the settings before the next one is touched, or still reads them.
  void handleNotifySwitchAfterSettings()
  await vi.advanceTimersByTimeAsync(way * 1.5)
  void main.setCommentNotify(true)
  void main.loadNotifySettings()
  await vi.advanceTimersByTimeAsync(way / 2)
  void below.setBirthdayNotify(true)
  void main.setAssistantNotify(true)
  expect(main.settings.value).toMatchObject({ comment: true, birthday: true, assistant: true })
  await answers()
  const all = { enable: true, comment: true, birthday: true, assistant: true, daily: reminder }
  expect(stored).toMatchObject(all)
  for (const page of [main, below]) expect(page.settings.value).toMatchObject(all)
})

test('before the settings have come nothing is saved, also by a return to the page', async () => {
  isOpen = false
  const page = open(new NotifySetVM({ autoEnablePush: true }))
  comeBack()
  expect(await page.saveNotifySettings()).toBe(false)
  void page.setCommentNotify(true)
  await answers()
  expect([saves.length, page.loadState.value]).toEqual([0, 'error'])
  isOpen = true
  comeBack()
  await answers()
  expect([stored, page.loadState.value]).toMatchObject([settings, 'done'])
})

test('a change whose answer got lost shows as the server has taken it', async () => {
  const page = await openLoaded()
  areAnswersLost = true
  void page.setCommentNotify(true)
  await answers()
  expect([saves.length, page.settings.value.comment]).toEqual([1, true])
})

test('a refused change goes back alone; the main switch takes the bookkeeping along, there and back', async () => {
  const page = await openLoaded()
  void page.setCommentNotify(true)
  await answers()
  isOpen = false
  void page.setBirthdayNotify(true)
  void page.setNotifyEnabled(false)
  expect(page.settings.value).toMatchObject({ enable: false, every_time: false, daily: { enable: false } })
  await answers()
  expect(saves.at(-1)).toMatchObject({
    enable: false,
    every_time: false,
    daily: { ...reminder, enable: false },
  })
  expect(page.settings.value).toMatchObject({ ...settings, comment: true })
})

test('whoever comes back from the settings of the phone finds here what was chosen there', async () => {
  isPermitted = false
  stored = { ...settings, enable: false, every_time: false }
  const page = await openLoaded()
  page.switchKind(true, page.setCommentNotify)
  isPermitted = true
  comeBack()
  await answers()
  expect([stored, page.settings.value]).toMatchObject([{ enable: true, comment: false }, { enable: true }])
  isPermitted = false
  comeBack()
  await answers()
  expect(stored).toMatchObject({ enable: false, every_time: false, daily: { enable: false, time: '07:05' } })
  expect(saves.length).toBe(2)
})

test('a change that waits when somebody signs out is not made for the next one', async () => {
  const page = await openLoaded()
  void page.setCommentNotify(true)
  void page.setBirthdayNotify(true)
  await vi.advanceTimersByTimeAsync(way)
  setStoreValue('of somebody else', 'mxMidLoginToken', new StoreBox('mxlogin.store'))
  await answers()
  expect(saves.map(({ birthday }) => birthday)).toEqual([false])
})

test('the daily reminder is changed by what is chosen, and by nothing else', async () => {
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  stored = { ...settings, daily: { ...reminder, notify_user: 22 } }
  const page = new DailyReminderVM()
  open(page)
  await answers()
  const choose = async (edit: () => unknown, tag: string, choice?: unknown) => {
    void edit()
    dismissOverlay(tag, choice)
    await answers()
    return saves.splice(0).map(({ daily }) => daily)
  }
  const editTime = () => page.editTime()
  expect(await choose(editTime, 'ReminderTimeSheet')).toEqual([])
  expect(await choose(editTime, 'ReminderTimeSheet', '07:05')).toEqual([])
  expect(await choose(editTime, 'ReminderTimeSheet', '21:30')).toMatchObject([
    { time: '21:30', notify_user: 22 },
  ])

  expect(page.target.label).toBe('仅对方')
  expect(await choose(() => page.editTarget(), 'DayPickerSheet', 0)).toMatchObject([{ notify_user: 11 }])
  // Partners part: the one who was named counts as both.
  void page.setDailyReminderTarget(ReminderTarget.ta)
  await answers()
  userStore().clearPartnerData()
  expect(page.target.label).toBe('双方')

  void page.setDailyReminderEnabled(false)
  await answers()
  saves = []
  expect(await choose(editTime, 'ReminderTimeSheet', '08:00')).toEqual([])
})

test.each([
  [{ autoEnablePush: true }, true, { enable: true, every_time: false, daily: { enable: false } }],
  [
    { autoEnablePush: true, autoEnableKeeping: true },
    true,
    { enable: true, every_time: true, daily: { enable: true, time: '07:05' } },
  ],
  [{ autoEnablePush: true, autoEnableKeeping: true }, false, { enable: false, every_time: false }],
])('opened by a prompt with %o, the phone allowing it: %s', async (options, isAllowed, expected) => {
  isPermitted = isAllowed
  stored = { ...settings, enable: false, every_time: false, daily: { ...reminder, enable: false } }
  open(new NotifySetVM(options))
  await answers()
  expect(stored).toMatchObject(expected)
})
