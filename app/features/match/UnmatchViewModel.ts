import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'

/** Who ends a partnership types this, to the letter. */
export const unmatchStatement = '我已阅读上文并确认解除匹配'

/** The page closes with true once the statement is right. */
export class UnmatchViewModel extends BaseViewModel {
  readonly typed = new Observable('')
  readonly isWithMascot = userService().isPartnerVirtual()

  override initViewModel(): void {
    this.watchObservables([this.typed])
    trackEvent('match_cancel_show', { type: this.isWithMascot ? '啾朵' : '真人' })
  }

  get isRight(): boolean {
    return this.typed.value === unmatchStatement
  }

  confirmStatement(): void {
    if (this.isRight) appRouter().popPageOf(this, true)
    else showToast('声明输入有误，请重新输入')
  }
}
