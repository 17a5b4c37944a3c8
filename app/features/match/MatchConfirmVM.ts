import { type JsonObject, readJsonInt, readJsonString } from '../../../shared/json'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { Observable } from '../../core/Observable'
import { apiPost } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { MatchStateEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { tellMessageQueue } from '../chat/messageQueue'
import { armHomeCardGuide } from '../home/guides/homeGuides'

export interface Face {
  avatar: string
  gender: number
  nickname: string
}

/** A live message names a picture without the server's address. */
function faceOf(json: JsonObject): Face {
  const avatar = readJsonString(json, 'avatar')
  return {
    avatar: avatar.startsWith('/') ? manifestValue('api/url') + avatar : avatar,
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

  /** The same for each try: a match whose answer was lost has happened. */
  private readonly requestId = generateCompactUuid()

  constructor(
    partner: JsonObject,
    private readonly code: string,
    /** The partner has confirmed already; the dialog plays by itself. */
    readonly autoStart: boolean,
    /** The partner is the mascot. */
    readonly isVirtual: boolean,
    private readonly virtualDays?: number,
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
    const { code, virtualDays: days, requestId } = this
    const reply = await whileLoading(() =>
      this.isVirtual
        ? apiPost('/api/match/virtual', days === undefined ? undefined : { days }, null, { requestId })
        : apiPost('/api/match', { code }, null, { requestId }),
    )
    if (reply.isSuccess) this.confirmed.value = true
  }
}

/** Brings the app into the matched state. */
export async function onUserMatch(byMascot = false): Promise<void> {
  getLogger('AppLog').info(`onUserMatch: ${byMascot}`)
  // It shows once the profile names the partner; armed later it would come back to whoever was quick.
  armHomeCardGuide()
  await refreshUserProfile()
  appEventBus().fireEvent(new MatchStateEvent(true, byMascot))
  const book = userStore().readMatchInfo()?.id ?? 0
  tellMessageQueue((queue) => queue.setPairTopicSubscription(book, true))
}
