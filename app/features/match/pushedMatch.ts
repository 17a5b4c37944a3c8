import { isJsonObject, type JsonObject } from '../../../shared/json'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { dismissOverlay } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { refreshUserSession, tellPartnershipEnded } from '../account/profileSync'
import { userService } from '../account/UserService'
import { matchedWhenAppKilledSetting, userStore } from '../account/UserStore'
import { butlerService } from '../butler/ButlerService'

/** The partner has confirmed. Nobody would see the dialog in the background: there it waits for the person. */
export function receiveMatch(partner: JsonObject): void {
  if (appLifecycleTracker().state.value !== 'resumed') keepMatch(partner)
  else if (isFirstToShow(partner)) void playMatch(partner)
}

/** At the start of a signed-in run: partners may have changed while the app was closed. */
export async function resumeUserSession(): Promise<void> {
  const bookOfTwo = () => (userService().hasRealPartner() ? (userStore().readMatchInfo()?.id ?? 0) : null)
  const former = bookOfTwo()
  await refreshUserSession()
  const book = bookOfTwo()
  if (book === null || book === former) return
  if (former !== null) tellPartnershipEnded()
  keepMatch({ ...userService().getFriendInfo() })
}

/** What waited for somebody to see it, if anything: a match, or its end. It never plays twice. */
export function playKeptMatch(): void {
  const kept = matchedWhenAppKilledSetting()
  const partner: unknown = JSON.parse(kept.readStoredSetting())
  if (!isJsonObject(partner) || typeof partner.matched !== 'boolean') return
  if (isFirstToShow(partner)) {
    if (!partner.matched || partner.hasParted) showToast('你们的匹配已解除')
    if (partner.matched) void playMatch(partner)
  }
  // At this the home page looks again, and may say that the mascot is back.
  kept.writeStoredSetting('{}')
  if (partner.matched) void butlerService().fetchButlerState()
}

/** Each window of a phone hears the message of a match or its end, and one shows it. */
function isFirstToShow({ msg_id }: JsonObject): boolean {
  if (!msg_id) return true
  const key = 'shown_match_message'
  const isFirst = getStoreValue('', key, userStore()) !== msg_id
  setStoreValue(msg_id, key, userStore())
  return isFirst
}

/** The end of the match before may wait as well. */
function keepMatch({ avatar, gender, nickname, msg_id }: JsonObject): void {
  const kept = matchedWhenAppKilledSetting()
  const before: unknown = JSON.parse(kept.readStoredSetting())
  const hasParted = isJsonObject(before) && (before.matched === false || before.hasParted === true)
  kept.writeStoredSetting(JSON.stringify({ matched: true, hasParted, avatar, gender, nickname, msg_id }))
}

/** Plays by itself. A question that is still open is answered by it. */
async function playMatch(partner: JsonObject): Promise<void> {
  const { matchConfirmTag, showMatchConfirmDialog } = await import('./MatchConfirmDialog')
  dismissOverlay(matchConfirmTag)
  await showQueuedDialog(() => showMatchConfirmDialog(partner, '', { autoStart: true }), { priority: 'high' })
}
