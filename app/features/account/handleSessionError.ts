import { appEventBus } from '../../core/AppEventBus'
import { connectivityService } from '../../host/ConnectivityService'
import type { ApiResponse } from '../../net/ApiResponse'
import { notOfServer } from '../../net/envelope'
import { requestFailed } from '../../net/interceptors'
import { isLoadFailureShown, offlineText } from '../../ui/loadFailure'
import { dismissToast, showToast } from '../../ui/toast'
import { BillChangeEvent } from '../bill/events'
import { tooFewBills } from '../report/monthly/reportAnalysis'
import { lastSignOut, logout, pushedOut } from './logout'
import { userService } from './UserService'

const signedInElsewhere = 1005

/** Told of every failed call of the app: says so, or signs out. What runs by itself is quiet while the server is away. */
export function handleSessionError({ code, msg }: ApiResponse<unknown>, isAsked: boolean): void {
  // Where there are too few bills, a dialog says so.
  if (!msg || code === tooFewBills || !userService().isLoggedIn()) return
  if (code === -1) {
    const isOnline = connectivityService().isOnline.value
    const isUnanswered = [requestFailed, notOfServer].includes(msg)
    if (isAsked || !(isOnline || isLoadFailureShown()))
      showToast(isOnline && !isUnanswered ? msg : offlineText, { replace: true })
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
