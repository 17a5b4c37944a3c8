import { beforeEach, describe, expect, test, vi } from 'vitest'
import { JournalNoteModel } from '../../../shared/records/journal'
import { UserProfileModel } from '../../../shared/records/user'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { host } from '../../host/bridge'
import { connectivityService } from '../../host/ConnectivityService'
import { ApiResponse } from '../../net/ApiResponse'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { mxim } from '../chat/MXIM'
import { setSopConfig, sopConfig } from '../feedback/SopHostConfig'
import { sopStore } from '../feedback/SopStore'
import { journalDraft } from '../journal/journalStore'
import { refreshBookSettings } from './bookSettings'
import { MatchStateEvent } from './events'
import { handleSessionError } from './handleSessionError'
import { loginAuthStore } from './LoginAuthStore'
import { logout, pushedOut } from './logout'
import { MXAuthInfo } from './MXAuthInfo'
import { ProfileFormViewModel } from './ProfileFormViewModel'
import { handlePartnerUnbound, refreshUserProfile } from './profileSync'
import { UnsubscribeViewModel } from './UnsubscribeViewModel'
import { userService } from './UserService'
import { userStore } from './UserStore'
import { forgetUnsaved, hasUnsaved, unsavedText } from './unsaved'
import { handleUserMessages } from './userMessages'

const profile = (values: Partial<UserProfileModel>) =>
  UserProfileModel.toJson({ ...UserProfileModel.fromJson({}), ...values })

describe('who is signed in and matched', () => {
  test.each([
    [
      { is_virtual: false, is_expired: true },
      { matched: true, real: true },
    ],
    [
      { is_virtual: true, is_expired: false },
      { matched: true, real: false },
    ],
    [
      { is_virtual: true, is_expired: true },
      { matched: false, real: false },
    ],
  ])('a partner %o', (partner, expected) => {
    userStore().saveFriendInfoJson(profile(partner))
    expect({ matched: userService().isMatched(), real: userService().hasRealPartner() }).toEqual(expected)
  })

  test('a profile without a proper id counts as signed out', () => {
    userStore().saveUserInfoJson({ id: '12' })
    expect([userService().isLoggedIn(), userService().currentUserId()]).toEqual([false, 0])
    setStoreValue('null', 'user_info', userStore())
    expect([userService().isLoggedIn(), userService().currentUserId()]).toEqual([false, 0])
  })

  test('the server says who the partner is; without one the old one goes, and the start day of the two', async () => {
    const replies = [
      { me: { id: 1 }, ta: { id: 2 }, match: { id: 9, created_at: '2026-01-01' } },
      { me: { id: 1 } },
    ]
    answerCalls({ 'GET /api/user/profile': () => replies.shift() })
    expect(await refreshUserProfile()).toBe(true)
    expect([userService().getFriendInfo()?.id, userStore().readMatchInfo()?.id]).toEqual([2, 9])
    commonStore().startDay = 15
    expect(await refreshUserProfile()).toBe(true)
    expect([userService().getFriendInfo(), userStore().readMatchInfo()]).toEqual([null, null])
    expect(commonStore().startDay).toBe(1)
    expect(await refreshUserProfile()).toBe(false)
    expect(userService().isLoggedIn()).toBe(true)
  })

  test('a phone that started without the server asks who the partner is once it is there', async () => {
    userStore().saveFriendInfoJson({ id: 2 })
    answerCalls({ 'GET /api/user/profile': { me: { id: 1 } } })
    handleUserMessages()
    appEventBus().fireEvent(new LiveStreamOpenedEvent())
    await vi.waitFor(() => expect(userService().getFriendInfo()).toBeNull())
  })

  test('an older answer brings no former partner back', async () => {
    const answers: ((reply: unknown) => void)[] = []
    answerCalls({ 'GET /api/user/profile': () => new Promise((done) => answers.push(done)) })
    const both = Promise.all([refreshUserProfile(), refreshUserProfile()])
    await vi.waitFor(() => expect(answers).toHaveLength(2))
    answers[1]?.({ me: { id: 1 } })
    await vi.waitFor(() => expect(userService().isLoggedIn()).toBe(true))
    answers[0]?.({ me: { id: 1 }, ta: { id: 2 }, match: { id: 9 } })
    expect(await both).toEqual([true, true])
    expect(userService().getFriendInfo()).toBeNull()
  })

  test('a late answer brings back nobody who has signed out, nor what was set for the book', async () => {
    const account = { ID: 1, Token: 't1', Avatar: '', Nickname: '', IsNew: false }
    const signIn = () => {
      loginAuthStore().storeAuthInfo(MXAuthInfo.fromJson(account))
      userStore().saveFriendInfoJson({ id: 2 })
    }
    const afterLogout = (reply: unknown) => () => {
      logout('主动退出')
      return reply
    }
    answerCalls({
      'GET /api/user/profile': afterLogout({ me: { id: 1 } }),
      'GET /api/settings/start-day': afterLogout({ start_day: 15 }),
    })
    signIn()
    expect(await refreshUserProfile()).toBe(false)
    expect(userService().isLoggedIn()).toBe(false)
    signIn()
    await refreshBookSettings()
    expect(commonStore().startDay).toBe(1)
  })

  test('an older answer brings no former start day back', async () => {
    userStore().saveFriendInfoJson({ id: 2 })
    const answers: ((reply: unknown) => void)[] = []
    answerCalls({ 'GET /api/settings/start-day': () => new Promise((done) => answers.push(done)) })
    const both = Promise.all([refreshBookSettings(), refreshBookSettings()])
    await vi.waitFor(() => expect(answers).toHaveLength(2))
    answers[1]?.({ start_day: 15 })
    await vi.waitFor(() => expect(commonStore().startDay).toBe(15))
    answers[0]?.({ start_day: 1 })
    await both
    expect(commonStore().startDay).toBe(15)
  })
})

test.each([
  ['a sign-out', '主动退出', false],
  ['a sign-in elsewhere', pushedOut, true],
])('after %s what was left unsaved waits: %s %s', (_name, from, isKept) => {
  userStore().saveUserInfoJson(profile({ id: 1 }))
  setSopConfig({ ...sopConfig(), currentUserId: () => String(userService().currentUserId() || '') })
  const removed = vi.fn()
  host.provide('files', { remove: removed, removeFolder: removed, removeTemporary() {} })
  const typed = unsavedText('chat')
  const keepAll = [
    () => typed.keep('还没发出'),
    () => journalDraft().keep(JournalNoteModel.fromJson({ content: '没钱了' })),
    () =>
      setStoreValue({ desc: '打不开', sopFiles: [{ file_image: '/drafts/a.png' }] }, 'bug_sop', sopStore()),
  ]
  for (const keep of keepAll) {
    expect(hasUnsaved()).toBe(false)
    keep()
    expect(hasUnsaved()).toBe(true)
    forgetUnsaved()
  }
  for (const keep of keepAll) keep()
  removed.mockClear()
  logout(from)
  expect(hasUnsaved()).toBe(isKept)
  const left = Object.values(localStorage).join()
  for (const words of ['还没发出', '没钱了', '打不开']) expect(left.includes(words)).toBe(isKept)
  expect(removed.mock.calls.flat()).toEqual(isKept ? [] : ['/drafts/unsaved/1', '/drafts/a.png'])
})

describe('a failed call', () => {
  const fail = (code: number, msg: string) => handleSessionError(new ApiResponse(code, null, msg), false)
  beforeEach(() => userStore().saveUserInfoJson(profile({ id: 1 })))

  test('signs out on the one code for it, and only with a message', () => {
    const go = vi.spyOn(appRouter(), 'go')
    fail(500, '出错了')
    fail(1005, '')
    expect(userService().isLoggedIn()).toBe(true)
    fail(1005, '账号已在其他设备登录')
    expect(userService().isLoggedIn()).toBe(false)
    expect(go).toHaveBeenCalledExactlyOnceWith('/home')
  })

  test('without an answer leaves the user signed in', () => {
    connectivityService().isOnline.value = false
    fail(-1, '请求异常')
    expect(userService().isLoggedIn()).toBe(true)
  })
})

test('a name of six characters can be typed letter by letter', () => {
  const form = new ProfileFormViewModel()
  const type = (text: string, isComposing: boolean) => {
    form.typeNickname(text, isComposing)
    return form.nickname.value
  }
  type('一二三四五', false)
  expect(type('一二三四五liu', true)).toBe('一二三四五liu')
  expect(type('一二三四五六', false)).toBe('一二三四五六')
  type('一二三四五六qi', true)
  expect(type('一二三四五六七', false)).toBe('一二三四五六')
})

test('the end of a partnership takes what the partners shared', async () => {
  answerCalls({})
  const deleteAllMessages = vi.fn()
  host.provide('chat_sdk', { deleteAllMessages })
  mxim().ready.complete(true)
  userStore().saveFriendInfoJson(profile({ id: 2 }))
  commonStore().startDay = 15
  commonStore().saveCurrencyInfo({ national_flag: '', currency_code: 'USD', currency_symbol: '$' })
  handlePartnerUnbound()
  expect([userService().isMatched(), commonStore().startDay, commonStore().currencySymbol]).toEqual([
    false,
    1,
    '¥',
  ])
  await vi.waitFor(() => expect(deleteAllMessages).toHaveBeenCalledOnce())
})

test('a window leaves the former book also when another one has stored the next', async () => {
  const answer = (book: number) => ({
    me: { id: 1 },
    ta: { id: book, is_virtual: true },
    match: { id: book },
  })
  const answers = [answer(5), answer(6)]
  answerCalls({ 'GET /api/user/profile': () => answers.shift() })
  await refreshUserProfile()
  const heard = vi.fn()
  appEventBus().subscribeEvent(MatchStateEvent, ({ matched }) => heard(matched), 'test')
  userStore().saveMatchInfo({ id: 6 })
  await refreshUserProfile()
  expect(heard.mock.calls).toEqual([[false]])
})

test('the mascot that is back after a partnership brings the settings of its book', async () => {
  answerCalls({
    'GET /api/user/profile': { me: { id: 1 }, ta: { id: 3, is_virtual: true }, match: { id: 4 } },
    'GET /api/settings/currency': { national_flag: '', currency_code: 'USD', currency_symbol: '$' },
    'GET /api/settings/start-day': { start_day: 10 },
  })
  userStore().saveFriendInfoJson(profile({ id: 2 }))
  userStore().saveMatchInfo({ id: 5 })
  handlePartnerUnbound()
  const settings = () => [commonStore().startDay, commonStore().currencySymbol]
  await vi.waitFor(() => expect(settings()).toEqual([10, '$']))
})

test('an account closes only on a fresh word that no own vault is left; without one nobody reads that some are', async () => {
  const ofPartner = { id: 1, user_id: 2 }
  const answers = [undefined, { code: 200, data: { list: [] }, isKept: true }, { list: [ofPartner] }]
  answerCalls({ 'GET /api/vaults': () => answers.shift() })
  const told = vi.spyOn(toast, 'showToast').mockClear()
  const close = vi.spyOn(appRouter(), 'popPageOf')
  const page = new UnsubscribeViewModel()
  const closed = []
  while (answers.length > 0) {
    await page.confirm()
    closed.push(close.mock.calls.length)
  }
  expect([closed, told.mock.calls]).toEqual([[0, 0, 1], []])
})
