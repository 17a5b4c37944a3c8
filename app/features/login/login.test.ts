import { beforeEach, describe, expect, test, vi } from 'vitest'
import { LoginType } from '../../../shared/records/loginType'
import { listenToLog } from '../../core/log'
import { host } from '../../host/bridge'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { loginAuthStore } from '../account/LoginAuthStore'
import { loginApiClient } from './loginApiClient'
import { loginErrorText, loginWithOneTap } from './oneTapLogin'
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
  const carrierSays = (answer: unknown) => host.provide('mx_login_sso', { 'sso:auth': () => answer })
  const accepted = JSON.stringify({ auth: { token: 'carrier-token' }, code: 200, msg: '' })

  test.each([
    ['the profile comes', { ...account, is_casual: true }, profile, true, '登录成功~'],
    ["the profile can't be loaded", account, { code: 500, msg: '出错了' }, true, '登录失败，请稍候重试'],
    ['the server refuses the device', { ...account, is_casual: true }, profile, false, '新设备确认失败'],
  ])('when %s', async (_, user, answer, confirms, words) => {
    const lines: string[] = []
    const stop = listenToLog(({ message }) => lines.push(message))
    carrierSays(accepted)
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
    ['the carrier fails', '{"code":500,"msg":"SocketException"}', false, ['系统繁忙，请稍后再试～']],
    ['the answer is no text', 5, false, ['登录失败']],
    ["the answer can't be read", '{', false, ['系统繁忙，请稍后再试～']],
  ])('when %s', async (_, answer, wantsOther, words) => {
    carrierSays(answer)
    expect(await loginWithOneTap()).toBe(wantsOther)
    expect(told).toEqual(words)
  })

  test("a server's own words are shown as they are", () => {
    expect(loginErrorText('验证码错误')).toBe('验证码错误')
  })

  test("the carrier's page is a sheet at the lower edge", () => {
    const { frame, numberFrame, privacyAlertUi } = oneTapPage(375, 812)
    expect([frame.y, frame.height, numberFrame.x, privacyAlertUi.alertFrame.y]).toEqual([414, 398, 122, 529])
  })
})

test.each([
  [{ success: false, errorCode: -3, msg: 'refused' }, [], '授权失败'],
  [{ success: false, errorCode: 1, msg: '网络繁忙' }, [], '网络繁忙'],
  [
    { success: true, rawData: { identityToken: 'i', userIdentifier: 'u', authorizationCode: 'a' } },
    [{ clienttoken: 'i', clientuserid: 'u', Authcode: 'a' }],
    '登录失败',
  ],
])('Apple answers %o', async (answer, bodies, words) => {
  host.provide('mxmid/channel', { 'mx_login:auth': () => answer })
  answerCalls({})
  const sent: unknown[] = []
  loginApiClient().transport = async (request) => {
    sent.push(request.body)
    return { request, status: 200, statusText: '', headers: {}, data: { code: 400, msg: '授权已失效' } }
  }
  await loginWithSocialAccount(LoginType.apple)
  expect([sent, told]).toEqual([bodies, [words]])
})
