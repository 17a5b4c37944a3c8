import { beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { clearStoreBox } from '../../core/StoreBox'
import { host } from '../../host/bridge'
import { ChatSdkError } from '../../host/chatSdk'
import { answerCalls } from '../../net/testing'
import { UserProfileRefreshedEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { initIMService, loginImAccount } from './imSignIn'
import { mxim } from './MXIM'

/** The phone's side: who is signed in there, and which logins fail. */
const phone = {
  user: null as string | null,
  failures: [] as number[],
  logins: [] as string[],
  profileDelay: 0,
}

beforeEach(() => {
  Object.assign(phone, { user: null, failures: [], logins: [], profileDelay: 0 })
  vi.useFakeTimers()
  const nothing = () => {}
  host.provide('lifecycle', { watch: nothing, current: () => 'resumed' })
  host.provide('mx_im', { initChannel: nothing, loginSuccess: nothing })
  host.provide('chat_sdk', {
    ...{
      initialise: nothing,
      startCallback: nothing,
      updateImPushStyle: nothing,
      updatePushNickname: nothing,
    },
    unreadCount: () => 0,
    async fetchProfiles() {
      if (phone.profileDelay) await new Promise((done) => setTimeout(done, phone.profileDelay))
      return []
    },
    currentUser: () => phone.user,
    isLoggedInBefore: () => phone.user !== null,
    login({ userId }: { userId: string }) {
      phone.logins.push(userId)
      const code = phone.failures.shift()
      if (code) throw new ChatSdkError(code, 'no')
      phone.user = userId
    },
    logout() {
      phone.user = null
    },
  })
  return () => vi.useRealTimers()
})

const account = { id: 1, im_name: 'u_a', im_token: 'a' }

test('somebody without an account gets one, and is signed in by the profile that follows', async () => {
  const profiles = [{ me: account }]
  userStore().saveUserInfoJson({ id: 1, im_name: 'u_a' })
  const calls = answerCalls({
    'POST /api/user/im/register': account,
    'GET /api/user/profile': () => profiles.shift() ?? { me: account },
  })
  await initIMService()
  await vi.waitFor(() => expect(mxim().chatUser?.userId).toBe('u_a'))
  const paths = calls.map(({ path }) => path).filter((path) => path !== '/risk/rule')
  expect(paths).toEqual(['/api/user/im/register', '/api/user/profile'])
  expect([phone.logins, await mxim().ensureImLogin()]).toEqual([['u_a'], true])
})

test('a login is tried again after 1, 2 and 4 seconds; another user on the phone is signed out first', async () => {
  answerCalls({})
  await initIMService()
  phone.user = 'u_former'
  phone.failures = [300, 218]
  const told = vi.fn()
  void loginImAccount('u_a', 'a', told)
  await vi.advanceTimersByTimeAsync(999)
  expect(phone.logins).toEqual([])
  await vi.advanceTimersByTimeAsync(2001)
  expect([phone.logins.length, told.mock.calls]).toEqual([2, []])
  await vi.advanceTimersByTimeAsync(4000)
  expect([phone.user, told.mock.calls]).toEqual(['u_a', [[true]]])
})

test('a sign-out ends a login that waits for its next try, and the next user stays signed in', async () => {
  answerCalls({})
  await initIMService()
  phone.failures = [300]
  const told = vi.fn()
  void loginImAccount('u_a', 'a', told)
  await vi.advanceTimersByTimeAsync(10)
  await mxim().logoutIm()
  await loginImAccount('u_c', 'c')
  await vi.advanceTimersByTimeAsync(300_000)
  expect(told.mock.calls).toEqual([[false]])
  expect([phone.user, phone.logins, mxim().chatUser?.userId]).toEqual(['u_c', ['u_a', 'u_c'], 'u_c'])
})

function signIn(id: number, name: string): void {
  userStore().saveUserInfoJson({ id, im_name: `u_${name}`, im_token: name })
  appEventBus().fireEvent(new UserProfileRefreshedEvent(userStore().loadUserInfo()))
}

function signOut(): Promise<boolean> {
  clearStoreBox(userStore())
  return mxim().logoutIm()
}

test.each([
  ['still fails', { failures: Array(9).fill(300) }],
  ['waits for the own profile', { profileDelay: 10_000 }],
])('a sign-out ends a login that %s, also after a refresh of the profile', async (_case, state) => {
  answerCalls({})
  await initIMService()
  Object.assign(phone, state)
  signIn(1, 'a')
  await vi.advanceTimersByTimeAsync(100)
  signIn(1, 'a')
  await vi.advanceTimersByTimeAsync(100)
  await signOut()
  Object.assign(phone, { failures: [], profileDelay: 0 })
  await vi.advanceTimersByTimeAsync(300_000)
  expect([phone.logins, mxim().chatUser]).toEqual([['u_a'], null])
  signIn(2, 'b')
  await vi.advanceTimersByTimeAsync(100)
  expect([phone.user, mxim().chatUser?.userId]).toEqual(['u_b', 'u_b'])
})
