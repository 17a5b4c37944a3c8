import { isJsonObject, readJsonString } from '../../../shared/json'
import { CurrencyModel, StartDayModel } from '../../../shared/records/category'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import { hasExited } from '../../host/exitApp'
import { mxPush } from '../../host/push'
import { apiGet, type Reader } from '../../net/apiRequest'
import { clearHttpCache } from '../../net/httpCache'
import { replyOwner } from '../../net/NetHostAdapter'
import { showToast } from '../../ui/toast'
import { takeStartDay } from '../book/events'
import { butlerService } from '../butler/ButlerService'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { connectMessageQueue, tellMessageQueue } from '../chat/messageQueue'
import { resetReportAnalysisState } from '../report/monthly/reportAnalysis'
import { MatchStateEvent, UserProfileRefreshedEvent } from './events'
import { currentLoginToken } from './LoginAuthStore'
import { userService } from './UserService'
import { matchedWhenAppKilledSetting, userStore } from './UserStore'

const refreshes = single(() => new AnswerOrder())

/** Brings user, partner and pairing on this phone up to date with the server. True when they are. */
export async function refreshUserProfile({ isAsked = false } = {}): Promise<boolean> {
  const token = currentLoginToken()
  const answer = refreshes().ask()
  const { dataOnSuccess: reply, isKept } = await apiGet('/api/user/profile', null, undefined, { isAsked })
  // A late answer must not bring back somebody who has signed out meanwhile. What was kept is on this phone already.
  if (!reply || isKept || token !== currentLoginToken()) return false
  // Nor a partner who has gone since: what a newer answer said holds.
  if (answer.isLate()) return true
  answer.take()
  const store = userStore()
  const formerBook = store.readMatchInfo()?.id ?? 0
  const hadPartner = userService().hasRealPartner()
  const { me, ta, match } = reply
  if (isJsonObject(me)) store.saveUserInfoJson(me)
  if (isJsonObject(ta)) {
    store.saveFriendInfoJson(ta)
  } else {
    store.clearPartnerData()
  }
  if (isJsonObject(match)) {
    store.saveMatchTime(readJsonString(match, 'created_at'))
    store.saveMatchInfo(match)
  }
  // The partnership may have ended while this phone was off, and another one begun.
  if (formerBook && formerBook !== store.readMatchInfo()?.id) {
    leaveBook()
    tellMessageQueue((queue) => queue.setPairTopicSubscription(formerBook, false))
    if (hadPartner && !userService().hasRealPartner()) tellPartnershipEnded()
  }
  appEventBus().fireEvent(new UserProfileRefreshedEvent(store.loadUserInfo()))
  const book = store.readMatchInfo()?.id ?? 0
  tellMessageQueue((queue) => queue.setPairTopicSubscription(book, true))
  return true
}

/** At the start of a signed-in run: also connects what depends on the user. */
export async function refreshUserSession(): Promise<boolean> {
  const isFresh = await refreshUserProfile()
  // Without an answer too.
  if (userService().isLoggedIn() && !hasExited.value) mxPush().bindUser(currentLoginToken())
  if (!isFresh) return false
  void connectMessageQueue()
  void refreshOcrJobs()
  resetReportAnalysisState()
  return true
}

/** Nothing that belongs to a partnership outlives it, nor passes for something of the next one. */
export function leaveBook(): void {
  void clearHttpCache()
  forgetSharedSettings()
  butlerService().resetButlerState()
  appEventBus().fireEvent(new MatchStateEvent(false))
}

/** One whose beginning nobody has seen yet isn't played any more. */
export function tellPartnershipEnded(): void {
  matchedWhenAppKilledSetting().writeStoredSetting('{}')
  showToast('你们的匹配已解除')
}

/** Currency and start day belong to the book of a partnership. */
export function forgetSharedSettings(): void {
  commonStore().saveCurrencyInfo(null)
  takeStartDay(1)
}

/** What is set for the book, also when the mascot's term is over. Nothing when that book has ended meanwhile. */
async function fetchSetting<Setting>(path: string, type: Reader<Setting>): Promise<Setting | null> {
  if (!userService().getFriendInfo()) return null
  const owner = replyOwner()
  const setting = (await apiGet(path, type)).dataOnSuccess
  return owner === replyOwner() ? setting : null
}

export async function fetchCurrency(): Promise<void> {
  const currency = await fetchSetting('/api/settings/currency', CurrencyModel)
  if (currency) commonStore().saveCurrencyInfo(currency)
}

/** The day on which the months of the book begin. */
export async function fetchStartDay(): Promise<void> {
  const reply = await fetchSetting('/api/settings/start-day', StartDayModel)
  if (reply) takeStartDay(reply.start_day ?? 1)
}
