import { LoginType } from '../../../shared/records/loginType'
import { trackCmgoEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { exitOnSecondBack } from '../../ui/exitOnSecondBack'
import { whileLoading } from '../../ui/loading'
import { hasConsent } from './consentStep'
import { loginRoutePath } from './loginRoutes'
import { loginWithSocialAccount } from './outsideLogin'

/** Every way to sign in, each with a button. Only links lead here: the app itself opens `LoginPage`. */
export class LoginMainViewModel extends BaseViewModel {
  readonly consentTicked = new Observable(false)

  override initViewModel(): void {
    trackCmgoEvent('DL.IM')
    this.watchObservables([this.consentTicked])
  }

  override onSystemBack(): boolean {
    exitOnSecondBack()
    return true
  }

  async onLoginMethodTap(type: LoginType): Promise<void> {
    if (!(await hasConsent(this.consentTicked, type))) return
    if (type === LoginType.phone) void appRouter().push(loginRoutePath('inputPhone'))
    else await whileLoading(() => loginWithSocialAccount(type), '登录中...')
  }
}
