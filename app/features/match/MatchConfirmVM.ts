import { type JsonObject, readJsonInt, readJsonString } from '../../../shared/json'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { apiPost } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { MatchStateEvent } from '../account/events'
import { fetchCurrency, fetchStartDay, refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { setPairTopicSubscription } from '../chat/messageQueue'

export interface Face {
  avatar: string
  gender: number
  nickname: string
}

function faceOf(json: JsonObject): Face {
  return {
    avatar: readJsonString(json, 'avatar'),
    gender: readJsonInt(json, 'gender'),
    nickname: readJsonString(json, 'nickname'),
  }
}

const autoStartAfter = 300

/** The dialog in which two people become partners. */
export class MatchConfirmVM extends BaseViewModel {
  readonly own: Face = faceOf({ ...userService().getUserInfo() })
  readonly partner: Face
  /** The partnership is made: the two move together. */
  readonly confirmed = new Observable(false)

  constructor(
    partner: JsonObject,
    private readonly code: string,
    /** The partner has confirmed already; the dialog plays by itself. */
    readonly autoStart: boolean,
    /** The partner is the mascot, for so many days. */
    readonly mascotDays: number | null,
  ) {
    super()
    this.partner = faceOf(partner)
  }

  override initViewModel(): void {
    this.watchObservables([this.confirmed])
    if (!this.autoStart) return
    const timer = setTimeout(() => {
      this.confirmed.value = true
    }, autoStartAfter)
    this.keep(() => clearTimeout(timer))
  }

  async confirmMatch(): Promise<void> {
    const { code, mascotDays: days } = this
    const reply = await whileLoading(() =>
      days === null ? apiPost('/api/match', { code }) : apiPost('/api/match/virtual', { days }),
    )
    if (reply.isSuccess) this.confirmed.value = true
    else showToast(reply.msg, { replace: true })
  }
}

/** Brings the app into the matched state. */
export async function onUserMatch(byMascot = false): Promise<void> {
  await refreshUserProfile()
  // The mascot's book may have had others.
  await Promise.all([fetchCurrency(), fetchStartDay()])
  setStoreValue(true, 'is_need_show_home_card_overlay_guide', commonStore())
  appEventBus().fireEvent(new MatchStateEvent(true, byMascot))
  setPairTopicSubscription(userStore().readMatchInfo()?.id ?? 0, true)
}
