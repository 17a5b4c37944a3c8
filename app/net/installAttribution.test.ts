import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setBuildSettings } from '../core/manifest'
import { setStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'
import { host } from '../host/bridge'
import { connectivityService } from '../host/ConnectivityService'
import { deviceIdService } from '../host/DeviceIdService'
import type { HttpRequest } from './HttpClient'
import { attributionRequestParams, initInstallAttribution, triggerInstallReport } from './installAttribution'

const reports: HttpRequest[] = []
let answer: unknown
vi.mock('./xhrTransport', () => ({
  async xhrTransport(request: HttpRequest) {
    reports.push(request)
    return { request, status: 200, statusText: '', headers: {}, data: answer }
  },
}))

beforeEach(() => {
  vi.useFakeTimers()
  reports.length = 0
  answer = { code: 200, data: { status: '' } }
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  host.provide('mx_as', { getAndroidImei: () => null })
  host.provide('mx_as_juliang_platform', { report: () => {} })
  host.provide('package_info', { get: () => ({ packageName: 'app.fenmo' }) })
  setStoreValue('phone 1', 'deviceid', deviceInfoBox())
  deviceIdService().deviceInfoIsReady()
  deviceIdService().idsAreReady()
})
afterEach(() => vi.useRealTimers())

test('a phone is reported when something about it is new, until it is attributed', async () => {
  Object.assign(attributionRequestParams(), { token: 'pass', headers: { 'X-From': 'app' } })
  await Promise.all([initInstallAttribution(), triggerInstallReport()])
  await triggerInstallReport()
  expect(reports).toHaveLength(1)
  expect(reports[0]?.headers).toMatchObject({ Authorization: 'Bearer pass', 'X-From': 'app' })
  expect(reports[0]?.body).toMatchObject({ biz: 'fenmo', device_id: 'phone 1', imei: '', os: 'android' })

  answer = { code: 200, data: { status: 'activated' } }
  setStoreValue('an id', 'oaid', deviceInfoBox())
  await triggerInstallReport()
  expect(reports[1]?.body).toMatchObject({ device_id: 'phone 1', oaid: 'an id' })

  setStoreValue('another id', 'oaid', deviceInfoBox())
  await triggerInstallReport()
  expect(reports).toHaveLength(2)
})

test('it waits for a network, tries eight times, and again when the network returns', async () => {
  const { connection } = connectivityService()
  connection.value = 'none'
  answer = { code: 200, data: null }
  const ended = initInstallAttribution()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(reports).toHaveLength(0)

  connection.value = 'vpn'
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(reports).toHaveLength(8)

  answer = { code: 200, data: {} }
  connection.value = 'none'
  connection.value = 'vpn'
  await ended
  expect(reports).toHaveLength(9)
})
