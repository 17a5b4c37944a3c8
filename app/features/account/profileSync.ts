import { isJsonObject, readJsonString } from '../../../shared/json'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { hasExited } from '../../host/exitApp'
import { mxPush } from '../../host/push'
import { apiGet } from '../../net/apiRequest'
import { clearHttpCache } from '../../net/httpCache'
import { Retry } from '../../net/Retry'
import { loadLatestAsset } from '../asset/latestAsset'
import { butlerService } from '../butler/ButlerService'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { clearAllChatHistory } from '../chat/conversations'
import { connectMessageQueue, tellMessageQueue } from '../chat/messageQueue'
import { forgetJournals } from '../journal/journalStore'
import { resetReportAnalysisState } from '../report/monthly/reportAnalysis'
import { forgetBookSettings, refreshBookSettings } from './bookSettings'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from './events'
import { currentLoginToken } from './LoginAuthStore'
import { userService } from './UserService'
import { matchedWhenAppKilledSetting, shownBook, userStore } from './UserStore'

const refreshes = single(() => new AnswerOrder())
const retry = single(() => new Retry(refreshUserProfile))

/**
 * Brings user, partner and pairing on this phone up to date with the server. True when they are. `isChanged` when the
 * server has said that something is another.
 */
export async function refreshUserProfile({ isAsked = false, isChanged = false } = {}): Promise<boolean> {
  const token = currentLoginToken()
  const shown = shownBook()
  const answer = refreshes().ask()
  const response = await apiGet('/api/user/profile', null, undefined, { isAsked })
  retry().heed(response)
  const { dataOnSuccess: reply, isKept } = response
  // A late answer must not bring back somebody who has signed out meanwhile. What was kept is on this phone already.
  if (!reply || isKept || token !== currentLoginToken()) return false
  // Nor a partner who has gone since: what a newer answer said holds.
  if (answer.isLate()) return true
  answer.take()
  const store = userStore()
  const formerBook = shown.id
  const hadPartner = userService().hasRealPartner()
  const people = () => JSON.stringify([store.loadUserInfo(), store.loadFriendInfo()])
  const formerPeople = people()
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
  const book = store.readMatchInfo()?.id ?? 0
  shown.id = book
  // The partnership may have ended while this phone was off, and another one begun.
  if (formerBook && formerBook !== book) {
    leaveBook(formerBook)
    if (hadPartner && !userService().hasRealPartner()) tellPartnershipEnded()
  }
  appEventBus().fireEvent(new UserProfileRefreshedEvent(store.loadUserInfo()))
  if (isChanged || people() !== formerPeople) appEventBus().fireEvent(new UserInfoChangedEvent())
  tellMessageQueue((queue) => queue.setPairTopicSubscription(book, true))
  if (book !== formerBook) await refreshBookSettings()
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
export function leaveBook(pairId: number): void {
  appEventBus().fireEvent(new MatchStateEvent(false))
  tellMessageQueue((queue) => queue.setPairTopicSubscription(pairId, false))
  forgetBookSettings()
  butlerService().resetButlerState()
  forgetJournals()
  void clearHttpCache()
  void clearAllChatHistory()
}

/** The home page says so, once somebody looks at it. `msg_id` is that of the message which told it, if any did. */
export function tellPartnershipEnded(msg_id = ''): void {
  matchedWhenAppKilledSetting().writeStoredSetting(JSON.stringify({ matched: false, msg_id }))
}

/** The partnership has ended, whoever ended it. */
export function handlePartnerUnbound(): void {
  const shown = shownBook()
  const pairId = shown.id
  shown.id = 0
  userStore().clearPartnerData()
  void refreshUserProfile()
  leaveBook(pairId)
  void loadLatestAsset()
}
