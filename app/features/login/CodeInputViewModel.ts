import { BaseViewModel } from '../../core/BaseViewModel'
import type { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { signInWithPhoneCode } from './login'
import { loginPatch } from './loginApiClient'
import { ResendCountdown } from './ResendCountdown'
import { type SmsBussinessType, sendSmsCode } from './smsCodes'

/** Takes the code that was sent to a number. */
export class CodeInputViewModel extends BaseViewModel {
  readonly secondsLeft: Observable<number>
  private readonly countdown: ResendCountdown

  constructor(
    readonly purpose: SmsBussinessType,
    readonly digits: string,
  ) {
    super()
    this.countdown = new ResendCountdown(purpose)
    this.secondsLeft = this.countdown.secondsLeft
  }

  override initViewModel(): void {
    this.watchObservables([this.secondsLeft])
    this.keep(this.countdown.stop)
    this.countdown.start()
  }

  /** The page has its own way back, to the number. */
  override onSystemBack(): boolean {
    return true
  }

  /** Nothing covers the page meanwhile: the field keeps the focus, and with it the keyboard, for another try. */
  async submitSmsCode(code: string): Promise<void> {
    const { purpose, digits } = this
    const failure = await (purpose === 'login' ? signInWithPhoneCode(digits, code) : this.bind(code))
    if (failure) showToast(failure, { replace: true })
  }

  async resendSmsCode(): Promise<void> {
    if (this.secondsLeft.value === 0 && (await sendSmsCode(this.purpose, this.digits))) this.countdown.start()
  }

  /** The page that opened the binding gets true. */
  private async bind(code: string): Promise<string | null> {
    const reply = await loginPatch('/user/bind', { Phone: `+86${this.digits}`, PhoneCode: code })
    if (reply.code !== 200) return reply.msg || '绑定失败'
    const router = appRouter()
    while (router.getSnapshot().length > 1 && router.top?.state.path.includes('mxlogin')) router.pop(true)
    return null
  }
}
