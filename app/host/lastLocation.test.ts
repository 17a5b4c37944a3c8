import { beforeEach, expect, test, vi } from 'vitest'
import { appLifecycleTracker, lifecycleChannelName } from './AppLifecycleTracker'
import { host } from './bridge'
import { locationService } from './LocationService'
import { initWithLocation, LastLocation, lastLocationJson } from './lastLocation'
import { PermissionStatus, permissionsChannelName } from './permissions'

const { denied, granted, permanentlyDenied } = PermissionStatus
const updates = { start: vi.fn(), stop: vi.fn() }
let answer: PermissionStatus
let afterSettings: PermissionStatus

beforeEach(() => {
  vi.clearAllMocks()
  answer = granted
  host.provide('mx_location', { 'mx_location:start': updates.start, 'mx_location:stop': updates.stop })
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  host.provide(permissionsChannelName, {
    status: () => answer,
    request: () => answer,
    async openSettings() {
      await host.call(lifecycleChannelName, 'changed', 'paused')
      answer = afterSettings
      await host.call(lifecycleChannelName, 'changed', 'resumed')
    },
  })
})

const moveTo = (position: object) => host.call('mx_location', 'mx_location:loc', position)

test('the last place is known as soon as one was told, and followed until the last page has gone', async () => {
  const [endLower, endUpper] = [initWithLocation(), initWithLocation()]
  await vi.waitFor(() => expect(updates.start).toHaveBeenCalledTimes(2))
  expect(lastLocationJson()).toEqual({})
  await moveTo({ lat: 31, lng: 121.5, time: 1, type: 'gps' })
  endUpper()
  await expect(moveTo({ lat: '31', lng: 121.5 })).rejects.toThrow('"lat"')
  await moveTo({ lat: 32, lng: 121.5 })
  expect([lastLocationJson(), updates.stop.mock.calls.length]).toEqual([{ lat: 32, lng: 121.5 }, 0])
  endLower()
  expect(updates.stop).toHaveBeenCalledOnce()
})

test('who follows under another name hears only what is told meanwhile, and ends nobody else', async () => {
  const endPage = initWithLocation()
  await vi.waitFor(() => expect(updates.start).toHaveBeenCalledOnce())
  await moveTo({ lat: 31, lng: 121.5 })
  const other = new LastLocation('location_helper')
  const endOther = other.follow()
  await vi.waitFor(() => expect(updates.start).toHaveBeenCalledTimes(2))
  expect(other.toJson()).toEqual({})
  await moveTo({ lat: 32, lng: 121.5 })
  endOther()
  expect([other.toJson(), updates.stop.mock.calls.length]).toEqual([{ lat: 32, lng: 121.5 }, 0])
  endPage()
  expect(updates.stop).toHaveBeenCalledOnce()
})

test('without the permission nothing is followed', async () => {
  answer = denied
  const end = initWithLocation()
  await new Promise((done) => setTimeout(done))
  end()
  expect([updates.start.mock.calls, updates.stop.mock.calls]).toEqual([[], []])
})

test.each([
  [granted, granted, 'granted'],
  [denied, granted, 'denied'],
  [permanentlyDenied, granted, 'granted'],
  [permanentlyDenied, permanentlyDenied, 'appsetting'],
] as const)('%i, and %i after the settings, is "%s"', async (now, later, result) => {
  appLifecycleTracker()
  answer = now
  afterSettings = later
  expect(await locationService().requestLocationPermission()).toBe(result)
})
