import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { signInWithPhoneCode } from './login'
import { loginPatch } from './loginApiClient'
import { ResendCountdown } from './ResendCountdown'
import { codeLength, type SmsBussinessType, sendSmsCode } from './smsCodes'

/** Takes the code that was sent to a number. */
export class CodeInputViewModel extends BaseViewModel {
  readonly code = new Observable('')
  readonly secondsLeft: Observable<number>
  private readonly countdown: ResendCountdown
  private isChecking = false

  constructor(
    readonly purpose: SmsBussinessType,
    readonly digits: string,
  ) {
    super()
    this.countdown = new ResendCountdown(purpose)
    this.secondsLeft = this.countdown.secondsLeft
  }

  override initViewModel(): void {
    this.watchObservables([this.code, this.secondsLeft])
    this.keep(this.countdown.stop)
    this.countdown.start()
  }

  /** The page has its own way back, to the number. */
  override onSystemBack(): boolean {
    return true
  }

  /** Six digits are sent at once. */
  async typeCode(text: string): Promise<void> {
    if (this.isChecking) return
    const code = text.replaceAll(/\D/g, '').slice(0, codeLength)
    this.code.value = code
    if (code.length < codeLength) return
    this.isChecking = true
    const failure = await (this.purpose === 'login'
      ? signInWithPhoneCode(this.digits, code)
      : this.bind(code))
    this.isChecking = false
    this.code.value = ''
    if (failure) showToast(failure, { replace: true })
  }

  async resendSmsCode(): Promise<void> {
    if (this.secondsLeft.value === 0 && (await sendSmsCode(this.purpose, this.digits))) this.countdown.start()
  }

  /** The page that opened the binding gets true. */
  private async bind(code: string): Promise<string | null> {
    const body = { Phone: `+86${this.digits}`, PhoneCode: code }
    const reply = await whileLoading(() => loginPatch('/user/bind', body), '')
    if (reply.code !== 200) return reply.msg || '绑定失败'
    const router = appRouter()
    while (router.getSnapshot().length > 1 && router.top?.state.path.includes('mxlogin')) router.pop(true)
    return null
  }
}
