import { beforeEach, describe, expect, test } from 'vitest'
import { setBuildSettings } from '../../core/manifest'
import { setStoreValue } from '../../core/StoreBox'
import { loginAuthStore } from '../account/LoginAuthStore'
import { formatPhoneNumber, isMainlandMobileNumber } from '../account/phoneNumber'
import { canSendSms, recordSmsSend, smsResendWaitSeconds } from './smsCodes'

test.each([
  ['13800000001', true],
  ['138 0000 0001', true],
  ['12800000001', false],
  ['1380000000', false],
  ['', false],
])('the number "%s" is valid: %s', (text, isValid) => {
  expect(isMainlandMobileNumber(text)).toBe(isValid)
})

test.each(['138000000012', '+86 138-0000-0001', '008613800000001'])('%s is taken as a number', (text) => {
  expect(formatPhoneNumber(text)).toBe('138 0000 0001')
})

describe('codes by SMS', () => {
  const at = (secondsAgo: number, count = 1) =>
    setStoreValue(
      `${count}+${Math.floor(Date.now() / 1000) - secondsAgo}`,
      'kPhoneLoginKey',
      loginAuthStore(),
    )
  beforeEach(() => setBuildSettings({ origin: 'http://pocket.test', debug: false }))

  test('the next one waits for a minute', () => {
    expect(smsResendWaitSeconds('login')).toBe(60)
    at(0)
    expect(smsResendWaitSeconds('login')).toBe(59)
    at(10)
    expect(smsResendWaitSeconds('login')).toBe(50)
    at(60)
    expect(smsResendWaitSeconds('login')).toBe(60)
    setStoreValue('damaged', 'kPhoneLoginKey', loginAuthStore())
    expect([smsResendWaitSeconds('login'), canSendSms('login')]).toEqual([60, true])
  })

  test('there are ten in a window', () => {
    at(100, 9)
    expect(canSendSms('login')).toBe(true)
    recordSmsSend('login')
    expect(canSendSms('login')).toBe(false)
    at(86_400, 10)
    expect(canSendSms('login')).toBe(true)
  })
})
