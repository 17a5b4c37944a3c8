import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onlineConfigBox } from '../core/onlineConfig'
import { setStoreValue } from '../core/StoreBox'
import { registerService } from '../core/serviceRegistry'
import { deviceInfoBox } from '../core/stores'
import { host } from './bridge'
import { deviceIdService } from './DeviceIdService'
import { DeviceIdHolder, DeviceInfoModule } from './DeviceInfoModule'
import { deviceInfoMap } from './device'

const syncOaid = vi.fn<(argument: unknown) => void>()
const syncDeviceInfo = vi.fn<(argument: unknown) => void>()

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  registerService(DeviceIdHolder, () => new DeviceIdHolder())
  host.provide('package_info', { get: () => ({}) })
  host.provide('mx_oaid', { syncOaid })
  host.provide('mx_base_deviceinfo', { syncDeviceInfo })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('whoever asked early gets the advertising ids that the phone delivers', async () => {
  setStoreValue('a certificate', 'oaid_certificate', onlineConfigBox)
  const early = [deviceIdService().getDeviceIds(), deviceIdService().getDeviceIds()]
  await new DeviceInfoModule().prepare()
  expect(syncOaid).toHaveBeenCalledExactlyOnceWith({ oaidCert: 'a certificate' })
  await host.call('mx_oaid', 'syncOaidResult', { oaid: 'o', adid: 'a' })
  expect(await Promise.all(early)).toEqual(Array(2).fill({ oaid: 'o', aaid: 'a', vaid: '' }))
})

test('a certificate is downloaded once; an empty one is asked for again', async () => {
  const answers = ['', 'a certificate']
  const fetch = vi.fn(async () => new Response(answers.shift()))
  vi.stubGlobal('fetch', fetch)
  setStoreValue('http://pocket.test/certificate', 'oaid_certificate', onlineConfigBox)
  await new DeviceInfoModule().prepare()
  expect([syncOaid.mock.calls.length, syncDeviceInfo.mock.calls.length]).toEqual([0, 1])
  for (let start = 0; start < 2; start += 1) await new DeviceInfoModule().prepare()
  expect(syncOaid.mock.calls).toEqual(Array(2).fill([{ oaidCert: 'a certificate' }]))
  expect(fetch).toHaveBeenCalledTimes(2)
})

test.each<[string, string, () => void]>([
  ['there is no certificate', '', () => {}],
  [
    'the certificate cannot be downloaded',
    'http://pocket.test/certificate',
    () => vi.stubGlobal('fetch', () => Promise.reject(new Error('no connection'))),
  ],
  [
    'the phone refuses',
    'a certificate',
    () => {
      syncOaid.mockImplementation(() => {
        throw new Error('refused')
      })
    },
  ],
])('the start goes on when %s, and nobody waits for ids for ever', async (_name, certificate, arrange) => {
  setStoreValue(certificate, 'oaid_certificate', onlineConfigBox)
  arrange()
  await new DeviceInfoModule().prepare()
  expect(syncDeviceInfo).toHaveBeenCalledExactlyOnceWith({ oldDeviceId: '', defaultChannel: '' })
  const ids = deviceIdService().getDeviceIds()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await ids).toEqual({ oaid: '', aaid: '', vaid: '' })
})

test('facts travel with each call as the phone tells them; empty ones stay away', () => {
  expect(deviceInfoMap()).toEqual({ os: 'android', osv: '0', appc: 0, sw: 0, sh: 0 })
  setStoreValue('ohos', 'os', deviceInfoBox())
  setStoreValue(15, 'osv', deviceInfoBox())
  expect(deviceInfoMap()).toMatchObject({ os: 'ohos', osv: '15' })
})
