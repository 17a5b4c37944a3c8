import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { userService } from '../account/UserService'

/** The page closes with true once the person has confirmed. */
export class UnmatchViewModel extends BaseViewModel {
  readonly isWithMascot = userService().isPartnerVirtual()

  override initViewModel(): void {
    trackEvent('match_cancel_show', { type: this.isWithMascot ? '啾朵' : '真人' })
  }

  confirm(): void {
    appRouter().popPageOf(this, true)
  }
}
