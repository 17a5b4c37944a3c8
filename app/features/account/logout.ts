import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { clearStoreBox } from '../../core/StoreBox'
import { single } from '../../core/single'
import { connectivityService } from '../../host/ConnectivityService'
import { logService } from '../../host/LogService'
import { mxPush } from '../../host/push'
import type { ApiResponse } from '../../net/ApiResponse'
import { clearHttpCache } from '../../net/httpCache'
import { isLoadFailureShown, offlineText } from '../../ui/loadFailure'
import { overlayService } from '../../ui/overlay'
import { dismissToast, showToast } from '../../ui/toast'
import { forgetAssetAccounts } from '../asset/AssetAccountsController'
import { loadLatestAsset } from '../asset/latestAsset'
import { BillChangeEvent } from '../bill/events'
import { butlerService } from '../butler/ButlerService'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { removeAppTypesConfig } from '../category/categoryConfig'
import { mxim } from '../chat/MXIM'
import { tellMessageQueue } from '../chat/messageQueue'
import { loginPost } from '../login/loginApiClient'
import { forgetNotices } from '../notice/notificationStore'
import { resetReportAnalysisState, tooFewBills } from '../report/monthly/reportAnalysis'
import { loginAuthStore } from './LoginAuthStore'
import { loginStateNotifier } from './LoginStateNotifier'
import { forgetSharedSettings, leaveBook, refreshUserProfile } from './profileSync'
import { userService } from './UserService'
import { userStore } from './UserStore'

const loginLog = getLogger('mxlogin日志')

const pushedOut = '被挤下线'
const lastSignOut = single(() => ({ from: '' }))

/** Signs out. The phone doesn't wait for the server. `from` names the cause. */
export function logout(from: string): void {
  lastSignOut().from = from
  const token = loginAuthStore().readStoredToken()
  clearStoreBox(userStore())
  void mxim().logoutIm()
  tellMessageQueue((queue) => queue.logoutMq())
  mxPush().unbindUser()
  loginLog.info('删除authInfo')
  loginAuthStore().clearAuthInfo()
  loginLog.info('退出登录-更新路由状态')
  loginStateNotifier().notify()
  if (token) void loginPost('/logout', {}, token)
  void clearHttpCache()
  void logService().startNewLog()
  void refreshOcrJobs()
  resetReportAnalysisState()
  butlerService().resetButlerState()
  forgetSharedSettings()
  // The last remarks stand in them.
  removeAppTypesConfig()
  forgetNotices()
  forgetAssetAccounts()
  overlayService().dismissAll()
  trackEvent('c_logout', { from })
  // Nobody is signed in: this leads to the sign-in page.
  void appRouter().go('/home')
}

const signedInElsewhere = 1005

/** Told of every failed call of the app: says so, or signs out. What runs by itself is quiet while the server is away. */
export function handleSessionError({ code, msg }: ApiResponse<unknown>, isAsked: boolean): void {
  // Where there are too few bills, a dialog says so.
  if (!msg || code === tooFewBills || !userService().isLoggedIn()) return
  if (code === -1) {
    const isOnline = connectivityService().isOnline.value
    if (isAsked || !(isOnline || isLoadFailureShown()))
      showToast(isOnline ? msg : offlineText, { replace: true })
    // It may have happened all the same: only the answer is missing.
    if (isAsked) appEventBus().fireEvent(new BillChangeEvent({ mayBeAnything: true }))
    return
  }
  if (code === signedInElsewhere) {
    logout(pushedOut)
    void tellOnSignInPage(msg)
  } else if (isAsked || userService().isMatched()) showToast(msg, { replace: true })
}

/** The phone may lie there unseen: it says so until somebody has read it. */
async function tellOnSignInPage(title: string): Promise<void> {
  const { showCustomMessageDialog } = await import('../../ui/dialogs/CustomMessageDialog')
  // Whoever closes the account ends its sign-ins, too.
  if (lastSignOut().from !== pushedOut) return
  // The chat has said the same.
  dismissToast()
  await showCustomMessageDialog({ title })
}

/** The partnership has ended, whoever ended it. */
export function handlePartnerUnbound(): void {
  const pairId = userStore().readMatchInfo()?.id ?? 0
  userStore().clearPartnerData()
  leaveBook()
  void refreshUserProfile()
  tellMessageQueue((queue) => queue.setPairTopicSubscription(pairId, false))
  void loadLatestAsset()
}
