import { isToday } from '../../../../shared/dates'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ValueNotifier } from '../../../core/Observable'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { MatchStateEvent, UserProfileRefreshedEvent } from '../../account/events'
import { userService } from '../../account/UserService'
import { imService } from '../../chat/IMService'
import { openPartnerMatch } from '../../match/openPartnerMatch'
import { WidgetVisibilityEvent } from '../events'
import { CommentRemindCardVM } from './CommentRemindCardVM'

const closedTimeKey = 'home_matched_scope_closed_time'
/** After that nobody is new any more. */
const isNewFor = 48 * 3_600_000

/** What lies over the bottom of the home page: an invitation to find a partner, or a bill of the partner. */
export class HomeMatchScopeVM extends BaseViewModel {
  readonly remindCard = new CommentRemindCardVM()
  readonly showMatchCard = new ValueNotifier(false)

  override initViewModel(): void {
    const recompute = () => this.recomputeMatchScope()
    const bus = appEventBus()
    this.remindCard.initViewModel()
    this.keep(
      () => this.remindCard.disposeViewModel(),
      bus.subscribeEvent(MatchStateEvent, recompute, 'HomeMatchScopeMatch'),
      bus.subscribeEvent(WidgetVisibilityEvent, recompute, 'HomeMatchScopeWidgetVisibilityEvent'),
      bus.subscribeEvent(UserProfileRefreshedEvent, recompute, 'HomeMatchScopeRefreshUserInfo'),
      imService().addMessageHandler((message) => {
        const match = message.bodyOf('match')
        if (match) this.recomputeMatchScope(match.matched)
      }, 'mq_refresh_match_scope'),
    )
    recompute()
  }

  openMatch(): void {
    trackEvent('home_bottomcard_ck', { content: '匹配搭子' })
    void openPartnerMatch('首页底部匹配搭子')
  }

  closeMatchPartnerCard(): void {
    setStoreValue(Date.now(), closedTimeKey, commonStore())
    this.recomputeMatchScope()
  }

  /** A message about a match tells more than is stored yet. */
  private recomputeMatchScope(hasPartner = userService().hasRealPartner()): void {
    const isShown = !hasPartner && canShowMatchPartnerCard()
    if (isShown && !this.showMatchCard.value) trackEvent('home_bottomcard_show', { content: '匹配搭子' })
    this.showMatchCard.value = isShown
  }
}

/** Once closed it is gone for the day, and comes back only to somebody who is new. */
function canShowMatchPartnerCard(): boolean {
  const closedAt = getStoreValue(0, closedTimeKey, commonStore())
  if (closedAt === 0) return true
  if (isToday(new Date(closedAt))) return false
  const registeredAt = userService().userCreatedAt()
  return !registeredAt || registeredAt.getTime() + isNewFor > Date.now()
}
