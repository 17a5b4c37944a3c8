import { beforeEach, expect, test, vi } from 'vitest'
import { AppRouter, setAppRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore, deviceInfoBox } from '../../../core/stores'
import { autoSaveChannelName, autoSaveSwitch } from '../../../host/autoSave'
import { host } from '../../../host/bridge'
import { appSettingsChannelName, commonChannelName } from '../../../host/makerPages'
import { permissionsChannelName } from '../../../host/permissions'
import { urlLauncherChannelName } from '../../../host/urlLauncher'
import { answerCalls } from '../../../net/testing'
import { autoSavePermissionSteps, guideVideoForStep } from './AndroidAutoSave'
import { AutoRecordGuideViewModel } from './AutoRecordGuideViewModel'
import { AutoSaveViewModel } from './AutoSaveViewModel'

const question = { question: '会自动保存吗？', answer: '不会。' }
let opened: string[]
let isServiceOn: boolean

beforeEach(() => {
  opened = []
  isServiceOn = false
  const pages = (...names: string[]) =>
    Object.fromEntries(names.map((name) => [name, () => opened.push(name) > 0]))
  host.provide('lifecycle', { watch() {}, current: () => 'resumed' })
  host.provide(autoSaveChannelName, {
    ...pages('openAccessibility'),
    isAutoSaveAccessibilityOpen: () => isServiceOn,
  })
  host.provide('fplugin.base/channel', pages('permission:autostart:open', 'permission:systemSetting'))
  host.provide(commonChannelName, {
    ...pages('appDetails', 'miAutoStartManager', 'miPermitEditor'),
    isAppIntentsSupported: () => false,
  })
  host.provide(permissionsChannelName, pages('openSettings'))
  host.provide(appSettingsChannelName, pages('device'))
  answerCalls({ 'GET /api/auto/qa/android': { qas: [question] } })
  setAppRouter(
    new AppRouter({
      loadPage: () => Promise.reject(),
      redirect: ({ location }) => {
        opened.push(decodeURIComponent(location))
        return null
      },
      onLoadFailed() {},
    }),
  )
})

function aPhone(brand: string, version = 0) {
  setStoreValue(brand, 'brand', deviceInfoBox())
  setStoreValue(version, 'osv', deviceInfoBox())
  const viewModel = new AutoSaveViewModel()
  viewModel.initViewModel()
  return viewModel
}

// Each step with its place in the tutorial and the page that it opens.
test.each([
  ['OnePlus', 13, '0 , 3 permission:autostart:open'],
  ['iQOO', 33, '0 , 1 openSettings, 2 permission:systemSetting, 3 permission:autostart:open'],
  ['vivo', 34, '0 , 1 openSettings, 2 permission:systemSetting, 3 openSettings'],
  ['NOVA', 12, '0 , 1 appDetails, 2 permission:systemSetting, 3 permission:autostart:open'],
  ['Honor', 12, '0 , 2 permission:systemSetting, 3 device'],
  ['Redmi', 12, '0 , 1 miPermitEditor, 2 openSettings, 3 miAutoStartManager'],
  ['Samsung', 12, ''],
])('a phone of %s with version %i shows its own steps', async (brand, version, expected) => {
  const viewModel = aPhone(brand, version)
  const shown: string[] = []
  for (const { step, place } of autoSavePermissionSteps()) {
    await viewModel.openPermissionStep(step)
    // A film of its own makers.
    expect(guideVideoForStep(step)).toMatch(/android-(?!other)/)
    shown.push(`${place} ${opened.splice(0).join()}`)
  }
  expect(shown.join(', ')).toBe(expected)
})

test('the tutorial of Honor is that of Huawei', async () => {
  void aPhone('honor').openStepTutorial(2)
  await vi.waitFor(() => expect(opened[0]).toContain('mxredirect=/tutorial?brand=huawei^^^type=2'))
})

test('only with the phone’s service on it can be switched on, and without it a later visit switches it off', async () => {
  const viewModel = aPhone('vivo')
  await vi.waitFor(() => expect(viewModel.questions.items).toEqual([question]))
  viewModel.onAutoSaveSwitchTap()
  expect(viewModel.isOn.value).toBe(false)
  await viewModel.openAccessibilitySettings()
  expect(opened).toEqual(['openAccessibility'])

  isServiceOn = true
  const second = aPhone('vivo')
  await vi.waitFor(() => expect(second.isServiceOn.value).toBe(true))
  second.onAutoSaveSwitchTap()
  expect([second.isOn.value, getStoreValue(false, autoSaveSwitch, commonStore())]).toEqual([true, true])

  isServiceOn = false
  const third = aPhone('vivo')
  expect(third.isOn.value).toBe(true)
  await vi.waitFor(() => expect(third.isOn.value).toBe(false))
})

test('an iPhone’s guide goes on once the shortcut could be opened', async () => {
  let hasShortcuts = false
  const links: string[] = []
  host.provide(urlLauncherChannelName, {
    canLaunch: () => hasShortcuts,
    launch: (link: string) => links.push(link) > 0,
  })
  const viewModel = new AutoRecordGuideViewModel()
  viewModel.initViewModel()
  await viewModel.addShortcut()
  viewModel.goOn()
  expect(viewModel.step.value).toBe(0)
  hasShortcuts = true
  await viewModel.addShortcut()
  viewModel.goOn()
  expect([viewModel.step.value, links]).toEqual([1, ['shortcuts://import/auto-record-by-link']])
})
