import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import { clearStoreBox } from '../../core/StoreBox'
import { connectivityService } from '../../host/ConnectivityService'
import type { ApiResponse } from '../../net/ApiResponse'
import { clearHttpCache } from '../../net/httpCache'
import { overlayService } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { loadLatestAsset } from '../asset/latestAsset'
import { resetButlerState } from '../butler/butlerState'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { removeAppTypesConfig } from '../category/categoryConfig'
import { liveMessages } from '../chat/liveMessages'
import { setPairTopicSubscription } from '../chat/messageQueue'
import { notificationStore } from '../notice/notificationStore'
import { resetReportAnalysisState } from '../report/reportAnalysis'
import { MatchStateEvent } from './events'
import { loginAuthStore } from './LoginAuthStore'
import { forgetSharedSettings, refreshUserProfile } from './profileSync'
import { userService } from './UserService'
import { userStore } from './UserStore'

/** Signs out on this phone. `from` names the cause. */
export function logout(from: string): void {
  clearStoreBox(userStore())
  liveMessages().close()
  loginAuthStore().clearAuthInfo()
  void clearHttpCache()
  void refreshOcrJobs()
  resetReportAnalysisState()
  forgetSharedSettings()
  // The last remarks stand in them.
  removeAppTypesConfig()
  notificationStore().clearList()
  overlayService().dismissAll()
  trackEvent('c_logout', { from })
  // Nobody is signed in: this leads to the sign-in page.
  void appRouter().go('/home')
}

const signedInElsewhere = 1005

/** Told of every failed call of the app: shows the message, or signs out. */
export function handleSessionError({ code, msg }: ApiResponse<unknown>): void {
  if (!msg || !userService().isLoggedIn()) return
  if (code === -1) {
    if (!connectivityService().isOnline.value) showToast('请检查网络连接~', { replace: true })
    return
  }
  if (userService().isMatched()) showToast(msg, { replace: true })
  if (code === signedInElsewhere) logout('被挤下线')
}

/** The partnership has ended, whoever ended it. */
export function handlePartnerUnbound(): void {
  const pairId = userStore().readMatchInfo()?.id ?? 0
  userStore().clearPartnerData()
  // Or months of this book would stand in for those of the next one.
  void clearHttpCache()
  void refreshUserProfile()
  appEventBus().fireEvent(new MatchStateEvent(false))
  setPairTopicSubscription(pairId, false)
  forgetSharedSettings()
  resetButlerState()
  void loadLatestAsset()
}
