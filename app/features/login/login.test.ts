import { beforeEach, describe, expect, test, vi } from 'vitest'
import { LoginType } from '../../../shared/records/loginType'
import * as analytics from '../../core/analytics'
import { listenToLog } from '../../core/log'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { host } from '../../host/bridge'
import { HttpError } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { currentLoginToken, loginAuthStore } from '../account/LoginAuthStore'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { userService } from '../account/UserService'
import { assistantGoalStatus, storeAssistantGoalStatus } from '../assistant/goalStatus'
import { completeLogin } from './login'
import { loginApiClient, loginPost } from './loginApiClient'
import { prepareCarrier } from './OneTapCarrier'
import { loginWithOneTap, mapLoginErrorText } from './oneTapLogin'
import { oneTapPage } from './oneTapPage'
import { loginWithSocialAccount } from './outsideLogin'

const told: string[] = []
beforeEach(() => {
  told.length = 0
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void told.push(text))
})

describe('one tap', () => {
  const account = { token: 'account-token', user_id: '7', is_new: false, created_at: '' }
  const profile = { me: { id: 7 } }
  const carrierSays = async (answer: unknown) => {
    const ready = { 'sso:init': () => {}, 'sso:setUIConfig': () => {} }
    host.provide('mx_login_sso', { ...ready, 'sso:auth': () => answer })
    await prepareCarrier()
  }
  const accepted = JSON.stringify({ auth: { token: 'carrier-token' }, code: 200, msg: '' })

  test.each([
    ['the profile comes', { ...account, is_casual: true }, profile, true, '登录成功~'],
    ["the profile can't be loaded", account, { code: 500, msg: '出错了' }, true, '登录失败，请稍候重试'],
    ['the server refuses the device', { ...account, is_casual: true }, profile, false, '新设备确认失败'],
  ])('when %s', async (_, user, answer, confirms, words) => {
    const lines: string[] = []
    const stop = listenToLog(({ message }) => lines.push(message))
    await carrierSays(accepted)
    const calls = answerCalls({
      'POST /api/sso': { user_infos: [user], phone: '13800000001' },
      'POST /api/user/checktoken': { code: confirms ? 200 : 400, msg: '' },
      'GET /api/user/profile': answer,
    })
    expect(await loginWithOneTap()).toBe(false)
    stop()
    expect(told).toEqual([words])
    const isIn = words === '登录成功~'
    expect(loginAuthStore().readStoredToken()).toBe(isIn ? 'account-token' : '')
    expect(calls[0]?.body).toMatchObject({ token: 'carrier-token' })
    expect(lines.join()).not.toContain('carrier-token')
  })

  test.each([
    ['another number is wanted', '{"extra":{"clickOther":true},"code":700}', true, []],
    ['the answer has no token', '{"code":200}', false, ['参数错误']],
    ['it fails without a word', '{"code":700,"auth":{"token":"a"}}', false, ['系统繁忙，请稍后再试～']],
    ['the carrier fails', '{"code":500,"msg":"SocketException"}', false, ['系统繁忙，请稍后再试～']],
    ['the answer is no text', 5, false, ['登录失败']],
    ["the answer can't be read", '{', false, ['系统繁忙，请稍后再试～']],
  ])('when %s', async (_, answer, wantsOther, words) => {
    answerCalls({})
    await carrierSays(answer)
    expect(await loginWithOneTap()).toBe(wantsOther)
    expect(told).toEqual(words)
  })

  test("a server's own words are shown as they are, its name isn't", () => {
    answerCalls({})
    expect(mapLoginErrorText('验证码错误')).toBe('验证码错误')
    expect(mapLoginErrorText('no answer from Pocket.test')).toBe('系统繁忙，请稍后再试～')
  })

  test("the carrier's page is a sheet at the lower edge", () => {
    const { frame, numberFrame, privacyAlertUi } = oneTapPage(375, 812)
    expect([frame.y, frame.height, numberFrame.x, privacyAlertUi.alertFrame.y]).toEqual([414, 398, 122, 529])
  })
})

test('another sign-in ends the one before, here and on the server; the first start counts once', async () => {
  const sent: string[] = []
  const events = vi.spyOn(analytics, 'trackEvent')
  answerCalls({ 'GET /api/user/profile': () => ({ me: { id: currentLoginToken() === 'anna' ? 1 : 2 } }) })
  loginApiClient().transport = async (request) => {
    sent.push(`${request.path} ${request.headers.Authorization}`)
    return { request, status: 200, statusText: '', headers: {}, data: { code: 200 } }
  }
  const signIn = (Token: string) =>
    completeLogin(MXAuthInfo.fromJson({ Token, Avatar: '', Nickname: '', IsNew: false }), LoginType.phone)
  expect([await signIn('anna'), sent]).toEqual(['ok', []])
  const open = vi.spyOn(appRouter(), 'go')
  // The guide was left on this phone, and finished on another.
  storeAssistantGoalStatus(commonStore(), 2, 1)
  expect(await signIn('ben')).toBe('ok')
  expect(assistantGoalStatus(2)).toBe(0)
  expect([sent, userService().currentUserId()]).toEqual([['/logout Bearer anna'], 2])
  // Once for the page that leaves the first book, once for the second.
  expect(open).toHaveBeenCalledTimes(2)
  expect(events.mock.calls.filter(([name]) => name === 'download_app_start')).toHaveLength(1)
})

test.each([
  [{ success: false, errorCode: -3, msg: 'refused' }, [], '授权失败'],
  [{ success: false, errorCode: 1, msg: '网络繁忙' }, [], '网络繁忙'],
  [
    { success: true, rawData: { identityToken: 'i', userIdentifier: 'u', authorizationCode: 'a' } },
    [{ clienttoken: 'i', clientuserid: 'u', Authcode: 'a' }],
    '登录失败',
  ],
  [{ success: true, rawData: { identityToken: 'unreadable' } }, [{ clienttoken: 'unreadable' }], '登录失败'],
])('Apple answers %o', async (answer, bodies, words) => {
  host.provide('mxmid/channel', { 'mx_login:auth': () => answer })
  answerCalls({})
  const sent: unknown[] = []
  loginApiClient().transport = async (request) => {
    sent.push(request.body)
    const isUnreadable = JSON.stringify(request.body).includes('unreadable')
    const data = isUnreadable ? { code: 200, data: { ID: 7 } } : { code: 400, msg: '授权已失效' }
    return { request, status: 200, statusText: '', headers: {}, data }
  }
  await loginWithSocialAccount(LoginType.apple)
  expect([sent, told]).toEqual([bodies, [words]])
})

test('a call before the sign-in ends with a reply, also without a server', async () => {
  answerCalls({})
  const lines: string[] = []
  const stop = listenToLog(({ message }) => lines.push(message))
  const headers = { 'x-server': 'one' }
  loginApiClient().transport = async (request) => {
    if (request.path === '/gone') throw new HttpError('connect', 'refused', request)
    return { request, status: 200, statusText: '', headers, data: '{"code":1000,"msg":"请稍候"}' }
  }
  const told = { code: 1000, data: null, msg: '请稍候', error: null, headers: { 'x-server': ['one'] } }
  expect(await loginPost('/there', {})).toEqual(told)
  expect(lines).toContain('请稍候')
  const error = expect.any(HttpError)
  expect(await loginPost('/gone', {})).toEqual({
    code: -1,
    data: null,
    msg: '连接异常',
    error,
    headers: null,
  })
  stop()
})

test('a call whose answer never came keeps its name until one comes', async () => {
  const names: unknown[] = []
  let isLost = true
  loginApiClient().transport = async (request) => {
    names.push(request.headers['X-Request-ID'])
    if (isLost) throw new HttpError('connect', 'lost', request)
    return { request, status: 200, statusText: '', headers: {}, data: '{"code":200}' }
  }
  const signIn = (code: string) => loginPost('/login/phone', { PhoneCode: code })
  await signIn('123456')
  isLost = false
  for (const code of ['123456', '123456', '654321']) await signIn(code)
  expect(names[1]).toBe(names[0])
  expect(new Set(names).size).toBe(3)
})
