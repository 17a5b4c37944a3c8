import { beforeEach, expect, test, vi } from 'vitest'
import { setStoreValue } from '../../core/StoreBox'
import { deviceInfoBox, deviceStore } from '../../core/stores'
import { appLifecycleTracker, lifecycleChannelName } from '../../host/AppLifecycleTracker'
import { host } from '../../host/bridge'
import { Permission, PermissionStatus, permissionsChannelName } from '../../host/permissions'
// On a busy machine its code comes later than the tests wait.
import '../dialogs/CustomMessageDialog'
import { dismissOverlay, isOverlayShowing } from '../overlay'
import { readPermissionState, savePermissionState } from './permissionRecord'
import { photoPermissionForDevice } from './photoPermission'
import { requestPermissionWithGuide } from './requestPermissionWithGuide'

const { denied, granted, limited, restricted, permanentlyDenied } = PermissionStatus
const texts = { title: '请前往打开麦克风权限', explanation: '用于语音消息', nextText: '去打开' }
const dialog = 'CustomMessageDialog'

let phone: { answer: PermissionStatus; asked: number; settingsOpened: number }

beforeEach(() => {
  phone = { answer: granted, asked: 0, settingsOpened: 0 }
  host.provide(lifecycleChannelName, { watch() {}, current: () => 'resumed' })
  host.provide(permissionsChannelName, {
    status: () => phone.answer,
    request() {
      phone.asked += 1
      return phone.answer
    },
    openSettings() {
      phone.settingsOpened += 1
      void host.call(lifecycleChannelName, 'changed', 'paused')
    },
  })
  appLifecycleTracker()
})

const ask = () => requestPermissionWithGuide(Permission.microphone, texts)
const answerDialog = async (answer: boolean) => {
  await vi.waitFor(() => expect(isOverlayShowing(dialog)).toBe(true))
  dismissOverlay(dialog, answer)
}

test.each([
  // last answer, answer now, result, settings opened
  [denied, granted, 'granted', 0],
  [denied, denied, 'appsetting', 1],
  [granted, denied, 'denied', 0],
  [granted, restricted, 'appsetting', 1],
  [granted, limited, 'limited', 0],
  [granted, permanentlyDenied, 'appsetting', 0],
] as const)('after the answer %s, %s ends in "%s"', async (last, answer, result, settingsOpened) => {
  savePermissionState(deviceStore(), '7', last)
  savePermissionState(deviceStore(), '9', granted)
  phone.answer = answer
  const asked = ask()
  if (last === denied) await answerDialog(true)
  expect([await asked, phone.settingsOpened]).toEqual([result, settingsOpened])
  expect(readPermissionState(deviceStore(), '7')).toBe(answer)
  expect(readPermissionState(deviceStore(), '9')).toBe(granted)
})

test('who closes the explanation is not asked by the phone', async () => {
  const asked = ask()
  await answerDialog(false)
  expect([await asked, phone.asked]).toEqual(['denied', 0])
})

test.each([
  [granted, 'granted'],
  [permanentlyDenied, 'appsetting'],
] as const)('refused for good twice: %s in the settings decides on the way back', async (choice, result) => {
  savePermissionState(deviceStore(), '7', permanentlyDenied)
  phone.answer = permanentlyDenied
  const asked = ask()
  await answerDialog(true)
  await vi.waitFor(() => expect(phone.settingsOpened).toBe(1))
  phone.answer = choice
  await host.call(lifecycleChannelName, 'changed', 'resumed')
  expect(await asked).toBe(result)
})

test.each([
  [undefined, Permission.storage],
  [32, Permission.storage],
  [33, Permission.photos],
])('system version %s asks for permission %s', (version, permission) => {
  if (version) setStoreValue(version, 'osv', deviceInfoBox())
  expect(photoPermissionForDevice()).toBe(permission)
})
