import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { MatchStateEvent } from '../account/events'
import { userService } from '../account/UserService'

/** The page closes with true once the person has confirmed, and without when the other one has ended the match. */
export class UnmatchViewModel extends BaseViewModel {
  readonly isWithMascot = userService().isPartnerVirtual()

  override initViewModel(): void {
    trackEvent('match_cancel_show', { type: this.isWithMascot ? '啾朵' : '真人' })
    const close = ({ matched }: MatchStateEvent) => matched || appRouter().popPageOf(this)
    this.keep(appEventBus().subscribeEvent(MatchStateEvent, close, 'unmatchMatch'))
  }

  confirm(): void {
    appRouter().popPageOf(this, true)
  }
}
