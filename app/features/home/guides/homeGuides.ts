import { ValueNotifier } from '../../../core/Observable'
import { getStoreValue } from '../../../core/StoreBox'
import { StoredSetting } from '../../../core/StoredSetting'
import { single } from '../../../core/single'
import { commonStore } from '../../../core/stores'
import type { Rect } from '../../../ui/screen'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'

/** Leads to a part of the home page, until somebody has seen it. */
export class HomeGuide {
  private readonly isArmed: StoredSetting<boolean>
  /** Where that part lies; none while it can't be seen, or the page is scrolled. */
  readonly target = new ValueNotifier<Rect | null>(null)
  private isAnnounced = false

  constructor(key: string, isArmedAtFirst: boolean) {
    this.isArmed = new StoredSetting(commonStore(), key, isArmedAtFirst)
  }

  readonly subscribe = (onChange: () => void) => this.isArmed.notifier.subscribe(onChange)
  readonly getSnapshot = (): boolean => this.isArmed.value

  arm(): void {
    this.isAnnounced = false
    this.isArmed.writeStoredSetting(true)
  }

  /** Runs when the guide first comes to the eyes, not when it comes back from behind a page or a dialog. */
  announce(tell: () => void): void {
    if (this.isAnnounced) return
    this.isAnnounced = true
    tell()
  }

  dismiss(): void {
    this.isArmed.writeStoredSetting(false)
  }
}

/** To the month cards, for everybody with a partner. */
export const homeCardGuide = single(() => new HomeGuide('is_need_show_home_card_overlay_guide', true))
/** To the assistant, for those who have just told it what they want to reach. */
export const assistantEntranceGuide = single(
  () => new HomeGuide('is_need_show_assistant_overlay_guide', false),
)

/** Each new partner has figures of their own. */
export const armHomeCardGuide = () => homeCardGuide().arm()

/** After the assistant's first questions. */
export function armHomeGuides(): void {
  assistantEntranceGuide().arm()
  homeCardGuide().arm()
}

/** One at a time, the card's first. */
export function dueHomeGuide(): HomeGuide | null {
  if (homeCardGuide().getSnapshot() && userService().hasRealPartner()) return homeCardGuide()
  const hasSeenAssistant = getStoreValue(false, 'is_target_task_money', userStore())
  return assistantEntranceGuide().getSnapshot() && !hasSeenAssistant ? assistantEntranceGuide() : null
}
