import { refreshUserSession } from '../features/account/profileSync'
import { userService } from '../features/account/UserService'
import { handleUserMessages } from '../features/account/userMessages'
import { host } from '../host/bridge'
import { connectivityService } from '../host/ConnectivityService'
import { guarded } from '../host/PrivacyInitCoordinator'

/** The app's own services, once the person has agreed. One that fails doesn't hold up the next. */
export async function onPrivacyGranted(): Promise<void> {
  await guarded('host ready', () => host.invoke('fplugin.base/channel', 'initOK'))
  await guarded('connectivity', () => connectivityService().startConnectivityMonitor())
  await guarded('messages', handleUserMessages)
  if (userService().isLoggedIn()) await guarded('stored user', refreshUserSession)
  await guarded('system bars', () => host.invoke('device', 'systemBars', 'both shown'))
}
