import { host } from './bridge'
import { openAppSettings } from './permissions'

/** A permission page that only some makers' phones have; the app's page in the settings stands in for it. */
async function openMakerPage(method: string): Promise<false> {
  const isOpen = await host.invoke('app.fenmo/commonChannel', method).catch(() => false)
  if (isOpen !== true) await openAppSettings()
  // Nobody knows yet what the person allows there.
  return false
}

export const openHuaweiAppDetails = () => openMakerPage('appDetails')
export const openXiaomiAutoStart = () => openMakerPage('miAutoStartManager')
export const openXiaomiPermissionEditor = () => openMakerPage('miPermitEditor')
