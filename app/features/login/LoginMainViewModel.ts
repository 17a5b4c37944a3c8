import { LoginType } from '../../../shared/records/loginType'
import { trackCmgoEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { exitApp } from '../../host/exitApp'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { hasConsent } from './consentStep'
import { loginWithSocialAccount } from './outsideLogin'

/** ms within which the back key has to come twice */
const secondBack = 800

/** Every way to sign in, each with a button. */
export class LoginMainViewModel extends BaseViewModel {
  readonly consentTicked = new Observable(false)
  private lastBack = Number.NEGATIVE_INFINITY

  override initViewModel(): void {
    trackCmgoEvent('DL.IM')
    this.watchObservables([this.consentTicked])
  }

  /** The back key leaves the app, and only when it is meant. */
  override onSystemBack(): boolean {
    const isSecond = performance.now() - this.lastBack < secondBack
    this.lastBack = performance.now()
    if (isSecond) exitApp()
    else showToast('再按一次退出应用', { replace: true })
    return true
  }

  async onLoginMethodTap(type: LoginType): Promise<void> {
    if (!(await hasConsent(this.consentTicked, type))) return
    if (type === LoginType.phone) void appRouter().push('/mxlogin/phoneinput')
    else await whileLoading(() => loginWithSocialAccount(type), '登录中...')
  }
}
