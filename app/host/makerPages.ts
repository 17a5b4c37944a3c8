import { host } from './bridge'
import { openAppSettings } from './permissions'

export const commonChannelName = 'app.fenmo/commonChannel'
export const appSettingsChannelName = 'app_settings'

/** A permission page that only some makers' phones have; the app's page in the settings stands in for it. */
async function openMakerPage(method: string): Promise<false> {
  const isOpen = await host.invoke(commonChannelName, method).catch(() => false)
  if (isOpen !== true) await openAppSettings()
  // Nobody knows yet what the person allows there.
  return false
}

export const openHuaweiAppDetails = () => openMakerPage('appDetails')
export const openXiaomiAutoStart = () => openMakerPage('miAutoStartManager')
export const openXiaomiPermissionEditor = () => openMakerPage('miPermitEditor')

const openPermissionPage = (kind: string, newTask: boolean) =>
  host.invoke('fplugin.base/channel', `permission:${kind}`, { newTask }).then(
    (isOpen) => isOpen === true,
    () => false,
  )

/** Where the phone says which apps may start by themselves. */
export const requestAutoStartPermission = () => openPermissionPage('autostart:open', true)
export const openSystemSettingPermission = () => openPermissionPage('systemSetting', false)

/** The phone's settings as a whole, not those of this app. */
export const openDeviceSettings = () => host.invoke(appSettingsChannelName, 'device')
