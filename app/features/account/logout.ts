import { trackEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { clearStoreBox } from '../../core/StoreBox'
import { single } from '../../core/single'
import { logService } from '../../host/LogService'
import { removeTemporaryFiles } from '../../host/phoneFiles'
import { mxPush } from '../../host/push'
import { clearHttpCache } from '../../net/httpCache'
import { overlayService } from '../../ui/overlay'
import { forgetAssetAccounts } from '../asset/AssetAccountsController'
import { butlerService } from '../butler/ButlerService'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { removeAppTypesConfig } from '../category/categoryConfig'
import { mxim } from '../chat/MXIM'
import { tellMessageQueue } from '../chat/messageQueue'
import { forgetJournals } from '../journal/journalStore'
import { loginPost } from '../login/loginApiClient'
import { forgetNotices } from '../notice/notificationStore'
import { resetReportAnalysisState } from '../report/monthly/reportAnalysis'
import { forgetBookSettings } from './bookSettings'
import { loginAuthStore } from './LoginAuthStore'
import { loginStateNotifier } from './LoginStateNotifier'
import { shownBook, userStore } from './UserStore'
import { forgetUnsaved } from './unsaved'

const loginLog = getLogger('mxlogin日志')

/** Has signed in elsewhere. */
export const pushedOut = '被挤下线'

export const lastSignOut = single(() => ({ from: '' }))

/** Signs out. The phone doesn't wait for the server. `from` names the cause. */
export function logout(from: string): void {
  lastSignOut().from = from
  const token = loginAuthStore().readStoredToken()
  clearStoreBox(userStore())
  shownBook().id = 0
  tellMessageQueue((queue) => queue.logoutMq())
  void mxim().logoutIm()
  mxPush().unbindUser()
  loginLog.info('删除authInfo')
  loginAuthStore().clearAuthInfo()
  loginLog.info('退出登录-更新路由状态')
  loginStateNotifier().notify()
  if (token) void loginPost('/logout', {}, token)
  void refreshOcrJobs()
  resetReportAnalysisState()
  void clearHttpCache()
  void removeTemporaryFiles()
  void logService().startNewLog()
  butlerService().resetButlerState()
  forgetBookSettings()
  // The last remarks stand in them.
  removeAppTypesConfig()
  forgetNotices()
  forgetJournals()
  // What isn't saved waits only for whoever hasn't left by themselves: the phone may be somebody else's.
  if (from !== pushedOut) forgetUnsaved()
  forgetAssetAccounts()
  overlayService().dismissAll()
  trackEvent('c_logout', { from })
  // Nobody is signed in: this leads to the sign-in page.
  void appRouter().go('/home')
}
