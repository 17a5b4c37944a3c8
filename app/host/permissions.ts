import { appLifecycleTracker } from './AppLifecycleTracker'
import { host } from './bridge'

/** The numbers by which the phone knows its permissions. */
export const Permission = { location: 3, microphone: 7, photos: 9, storage: 15, notifications: 17 } as const
export type Permission = (typeof Permission)[keyof typeof Permission]

export const PermissionStatus = {
  denied: 0,
  granted: 1,
  restricted: 2,
  limited: 3,
  permanentlyDenied: 4,
  provisional: 5,
} as const
export type PermissionStatus = (typeof PermissionStatus)[keyof typeof PermissionStatus]

export const permissionsChannelName = 'permissions'

/** As it stands; nobody is asked. */
export const readPermission = (permission: Permission) =>
  host.invoke<PermissionStatus>(permissionsChannelName, 'status', permission)

/** The phone asks the person, unless it has an answer for good. */
export const requestPermission = (permission: Permission) =>
  host.invoke<PermissionStatus>(permissionsChannelName, 'request', permission)

/** The app's page in the settings of the phone. */
export const openAppSettings = () => host.invoke(permissionsChannelName, 'openSettings')

/** The same until the person has come back. */
export async function visitAppSettings(): Promise<void> {
  const isBack = appLifecycleTracker().returnToApp()
  await openAppSettings()
  await isBack
}
