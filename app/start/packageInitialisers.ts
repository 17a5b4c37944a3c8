import { EventRecorder } from '../core/analytics'
import { PackageModule, registerService } from '../core/serviceRegistry'
import { followAppLanguage } from '../core/texts/packageTexts'
import { currentLoginToken } from '../features/account/LoginAuthStore'
import { handleSessionError } from '../features/account/logout'
import { userService } from '../features/account/UserService'
import { AnalyticsHostAdapter, appAnalysis } from '../host/analytics/AppAnalysis'
import { DeviceInfoModule } from '../host/DeviceInfoModule'
import { installApmErrorHooks } from '../host/globalErrors'
import { LaunchManageModule } from '../host/LaunchManageModule'
import { logService } from '../host/LogService'
import { shareManager } from '../host/ShareManager'
import { appOnlineConfig } from '../net/AppOnlineConfig'
import { NetHostAdapter } from '../net/NetHostAdapter'
import { handleExternalLink } from './externalLinks'
import { NetExtensionModule } from './NetExtensionModule'
import { NetModule } from './NetModule'
import { reportRequestTrace } from './reportRequestTrace'

class AppNetHostAdapter extends NetHostAdapter {
  bearerToken = currentLoginToken
  handleSessionError = handleSessionError
  handleRequestTrace = reportRequestTrace
}

class AppAnalyticsHostAdapter extends AnalyticsHostAdapter {
  userId = () => (userService().isLoggedIn() ? String(userService().currentUserId()) : '')
}

function registerHostAdapters(): void {
  registerService(NetHostAdapter, () => new AppNetHostAdapter())
  registerService(AnalyticsHostAdapter, () => new AppAnalyticsHostAdapter())
}

function registerAnalysis(): void {
  registerService(PackageModule, appAnalysis, 'mx_app_analysis')
  registerService(EventRecorder, appAnalysis)
}

/** A package that has its place in the order and nothing to set up. */
const nothingYet = () => {}

const module =
  (name: string, make = () => new PackageModule()) =>
  () =>
    registerService(PackageModule, make, name)

/**
 * What each package sets up before the app's own start, in this order. They only register; their modules begin to
 * work after the privacy consent.
 */
const initialisers: [tag: string, run: () => unknown][] = [
  ['mx_apm', installApmErrorHooks],
  ['mx_base_analysis', registerAnalysis],
  ['mx_base_deviceinfo', module('mx_base_deviceinfo', () => new DeviceInfoModule())],
  ['mx_base_log', logService],
  ['mx_base_onlineconfig', module('mx_online_config', appOnlineConfig)],
  ['mx_im', followAppLanguage],
  ['mx_launch_manage', module('mx_launch_manage', () => new LaunchManageModule(handleExternalLink))],
  ['mx_login', nothingYet],
  ['mx_net', module('mx_net', () => new NetModule())],
  ['mx_net_extension', module('mx_net_extension', () => new NetExtensionModule())],
  ['mx_share', module('mx_share', shareManager)],
  ['mx_sop', nothingYet],
  ['mx_upgrade', nothingYet],
  ['fenmo/mx_injector', registerHostAdapters],
  ['fenmo/mx_manifest', nothingYet],
]

/** Without one of them the app can't run: its failure ends the start, and names the package. */
export function runPackageInitialisers(): void {
  for (const [tag, run] of initialisers) {
    try {
      run()
    } catch (error) {
      console.error(`crash at [${tag}]: ${error}\n${error instanceof Error ? error.stack : ''}`)
      throw error
    }
  }
}
