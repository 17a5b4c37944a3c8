import { LoginType } from '../../../shared/records/loginType'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import type { MXAuthInfo } from '../account/MXAuthInfo'
import { completeLogin, confirmChoice } from './login'
import { loginRoutePath } from './loginRoutes'

/** One number, several accounts. */
export class AccountChoiceViewModel extends BaseViewModel {
  constructor(
    readonly accounts: MXAuthInfo[],
    readonly digits: string,
  ) {
    super()
  }

  /** Only `goBack` leaves the page. */
  override onSystemBack(): boolean {
    return true
  }

  async choose(account: MXAuthInfo): Promise<void> {
    await whileLoading(async () => {
      const isConfirmed = !(await confirmChoice(account, this.digits))
      const isIn = isConfirmed && (await completeLogin(account, LoginType.phone)) === 'ok'
      if (!isIn) showToast('登录失败', { replace: true })
    }, '登录中...')
  }

  /** To the number, past the page of the code that is used up. */
  goBack(): void {
    const router = appRouter()
    do router.pop()
    while (router.getSnapshot().length > 1 && router.top?.state.path !== loginRoutePath('inputPhone'))
  }
}
