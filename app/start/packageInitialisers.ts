import { EventRecorder } from '../core/analytics'
import { ManifestRegistration } from '../core/manifest'
import { PackageModule, registerService } from '../core/serviceRegistry'
import { followAppLanguage } from '../core/texts/packageTexts'
import { appAnalysis } from '../host/analytics/AppAnalysis'
import { DeviceInfoModule } from '../host/DeviceInfoModule'
import { installApmErrorHooks } from '../host/globalErrors'
import { LaunchManageModule } from '../host/LaunchManageModule'
import { logService } from '../host/LogService'
import { shareManager } from '../host/ShareManager'
import { AppOnlineConfig, appOnlineConfig } from '../net/AppOnlineConfig'
import { registerHostAdapters } from './hostAdapters'
import { NetExtensionModule } from './NetExtensionModule'
import { NetModule } from './NetModule'

function registerAnalysis(): void {
  registerService(PackageModule, appAnalysis, 'mx_app_analysis')
  registerService(EventRecorder, appAnalysis)
}

function registerOnlineConfig(): void {
  registerService(PackageModule, appOnlineConfig, 'mx_online_config')
  registerService(AppOnlineConfig, appOnlineConfig)
}

/** Its texts follow the app's language together with those of the chat. */
const speaksLikeChat = () => {}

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
  ['mx_base_onlineconfig', registerOnlineConfig],
  ['mx_im', followAppLanguage],
  ['mx_launch_manage', module('mx_launch_manage', () => new LaunchManageModule())],
  ['mx_login', speaksLikeChat],
  ['mx_net', module('mx_net', () => new NetModule())],
  ['mx_net_extension', module('mx_net_extension', () => new NetExtensionModule())],
  ['mx_share', module('mx_share', shareManager)],
  ['mx_sop', speaksLikeChat],
  ['mx_upgrade', speaksLikeChat],
  ['fenmo/mx_injector', registerHostAdapters],
  ['fenmo/mx_manifest', () => registerService(ManifestRegistration, () => new ManifestRegistration())],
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
