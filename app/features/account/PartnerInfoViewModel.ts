import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { MatchStateEvent, UserProfileRefreshedEvent } from './events'

/** Follows what the partner changes while the page is open, and goes with the partner. */
export class PartnerInfoViewModel extends BaseViewModel {
  override initViewModel(): void {
    const redraw = () => this.safeNotifyListeners()
    const close = ({ matched }: MatchStateEvent) => matched || appRouter().popPageOf(this)
    this.keep(
      appEventBus().subscribeEvent(UserProfileRefreshedEvent, redraw, 'friendInfoRefreshUserInfo'),
      appEventBus().subscribeEvent(MatchStateEvent, close, 'friendInfoMatch'),
    )
  }
}
