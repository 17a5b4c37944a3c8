import { isJsonObject, readJsonString } from '../../../shared/json'
import { CurrencyModel, StartDayModel } from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { liveMessages } from '../chat/liveMessages'
import { loginMQ, setPairTopicSubscription } from '../chat/messageQueue'
import { resetReportAnalysisState } from '../report/reportAnalysis'
import { UserProfileRefreshedEvent } from './events'
import { currentLoginToken } from './LoginAuthStore'
import { userService } from './UserService'
import { userStore } from './UserStore'

/** Brings user, partner and pairing on this phone up to date with the server. */
export async function refreshUserProfile(): Promise<boolean> {
  const token = currentLoginToken()
  const reply = (await apiGet('/api/user/profile')).dataOnSuccess
  // A late answer must not bring back somebody who has signed out meanwhile.
  if (!reply || token !== currentLoginToken()) return false
  const store = userStore()
  const { me, ta, match } = reply
  if (isJsonObject(me)) store.saveUserInfoJson(me)
  if (isJsonObject(ta)) {
    store.saveFriendInfoJson(ta)
  } else {
    // The partnership may have ended while this phone was off.
    store.clearPartnerData()
    forgetSharedSettings()
  }
  if (isJsonObject(match)) {
    store.saveMatchTime(readJsonString(match, 'created_at'))
    store.saveMatchInfo(match)
  }
  appEventBus().fireEvent(new UserProfileRefreshedEvent(store.loadUserInfo()))
  setPairTopicSubscription(store.readMatchInfo()?.id ?? 0, true)
  return true
}

/** At the start of a signed-in run: also connects what depends on the user. */
export async function refreshUserSession(): Promise<boolean> {
  const isFresh = await refreshUserProfile()
  // Without an answer too: a stored user goes on hearing from the server as soon as it is there.
  if (userService().isLoggedIn()) liveMessages().open()
  if (!isFresh) return false
  void loginMQ(userService().currentUserId() ?? 0, currentLoginToken())
  void refreshOcrJobs()
  resetReportAnalysisState()
  return true
}

/** Currency and start day belong to the book of a partnership. */
export function forgetSharedSettings(): void {
  commonStore().saveCurrencyInfo(null)
  commonStore().startDay = 1
}

/** The currency of the book, also when the mascot's term is over. */
export async function fetchCurrency(): Promise<void> {
  if (!userService().getFriendInfo()) return
  const currency = (await apiGet('/api/settings/currency', CurrencyModel)).dataOnSuccess
  if (currency) commonStore().saveCurrencyInfo(currency)
}

/** The day on which the months of the book begin. */
export async function fetchStartDay(): Promise<void> {
  if (!userService().getFriendInfo()) return
  const reply = (await apiGet('/api/settings/start-day', StartDayModel)).dataOnSuccess
  if (reply) commonStore().startDay = reply.start_day ?? 1
}
