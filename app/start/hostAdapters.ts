import { manifestValue } from '../core/manifest'
import { registerService } from '../core/serviceRegistry'
import { handleSessionError } from '../features/account/handleSessionError'
import { currentLoginToken } from '../features/account/LoginAuthStore'
import { userService } from '../features/account/UserService'
import { userStore } from '../features/account/UserStore'
import { AppIdentity } from '../host/AppIdentity'
import { AnalyticsHostAdapter } from '../host/analytics/AppAnalysis'
import { DeviceIdHolder } from '../host/DeviceInfoModule'
import { LaunchHostAdapter } from '../host/LaunchManageModule'
import { ShareHostAdapter } from '../host/ShareManager'
import { OnlineConfigHostAdapter } from '../net/AppOnlineConfig'
import { NetHostAdapter } from '../net/NetHostAdapter'
import { tellOtherWindows } from './otherWindows'
import { reportRequestTrace } from './reportRequestTrace'

class AppNetHostAdapter extends NetHostAdapter {
  bearerToken = currentLoginToken
  pairId = () => userStore().readMatchInfo()?.id ?? 0
  handleSessionError = handleSessionError
  override handleSaved = tellOtherWindows
  handleRequestTrace = reportRequestTrace
}

class AppAnalyticsHostAdapter extends AnalyticsHostAdapter {
  userId = () => (userService().isLoggedIn() ? String(userService().currentUserId()) : '')
}

class AppLaunchHostAdapter extends LaunchHostAdapter {
  scheme = manifestValue('applink/scheme')
  openLink = async (link: string) => (await import('./externalLinks')).handleExternalLink(link)
}

/** What the packages ask of the app. Each is made when its package first asks. */
export function registerHostAdapters(): void {
  registerService(AppIdentity, () => new AppIdentity())
  registerService(DeviceIdHolder, () => new DeviceIdHolder())
  registerService(NetHostAdapter, () => new AppNetHostAdapter())
  registerService(ShareHostAdapter, () => new ShareHostAdapter())
  registerService(AnalyticsHostAdapter, () => new AppAnalyticsHostAdapter())
  registerService(LaunchHostAdapter, () => new AppLaunchHostAdapter())
  registerService(OnlineConfigHostAdapter, () => new OnlineConfigHostAdapter())
}
