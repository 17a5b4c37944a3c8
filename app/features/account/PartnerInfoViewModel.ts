import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { UserProfileRefreshedEvent } from './events'

/** Follows what the partner changes while the page is open. */
export class PartnerInfoViewModel extends BaseViewModel {
  override initViewModel(): void {
    const redraw = () => this.safeNotifyListeners()
    this.keep(appEventBus().subscribeEvent(UserProfileRefreshedEvent, redraw, 'friendInfoRefreshUserInfo'))
  }
}
