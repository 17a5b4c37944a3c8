import { expect, test } from 'vitest'
import type { RoutePath } from '../../shared/routes'
import { setBuildSettings } from '../core/manifest'
import { setStoreValue } from '../core/StoreBox'
import { appConfigBox, commonStore } from '../core/stores'
import { loginAuthStore } from '../features/account/LoginAuthStore'
import { MXAuthInfo } from '../features/account/MXAuthInfo'
import { userStore } from '../features/account/UserStore'
import { storeAssistantGoalStatus } from '../features/assistant/goalStatus'
import { appRouteRedirect } from './redirect'
import { startup } from './startup'

const redirected = (path: RoutePath) =>
  appRouteRedirect({ location: path, path, query: new URLSearchParams(), extra: undefined })
const account = { ID: 11, Token: 'token', Avatar: '', Nickname: '', IsNew: true }

test.each([
  [true, null],
  [false, '/home'],
])('the sample page is there only while developing (%s)', (debug, elsewhere) => {
  setBuildSettings({ origin: 'http://pocket.test', debug })
  expect(redirected('/debug/ui')).toBe(elsewhere)
})

test('a new phone leads by the feature pages and the sign-in, a new person by the guide, to every page', () => {
  startup.done = true
  expect(redirected('/bill')).toBe('/')
  setStoreValue(true, 'privacy_agree', appConfigBox())
  expect([redirected('/bill'), redirected('/login_page'), redirected('/mxlogin')]).toEqual([
    '/pre_guidance',
    null,
    null,
  ])
  setStoreValue(false, 'is_show_guide', commonStore())
  expect(redirected('/bill')).toBe('/login_page')

  userStore().saveUserInfoJson({ id: 11 })
  loginAuthStore().storeAuthInfo(MXAuthInfo.fromJson(account))
  storeAssistantGoalStatus(commonStore(), 11, 1)
  storeAssistantGoalStatus(commonStore(), 12, 0)
  const guide = '/assistant_target_guidance'
  expect([redirected('/home'), redirected('/bill'), redirected('/contact_customer')]).toEqual([
    guide,
    guide,
    null,
  ])
  storeAssistantGoalStatus(commonStore(), 11, 0)
  expect(redirected('/home')).toBeNull()
})
