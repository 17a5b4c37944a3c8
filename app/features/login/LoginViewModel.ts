import { LoginType } from '../../../shared/records/loginType'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { noAnswer } from '../../net/loginInterceptors'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { formatPhoneNumber, isMainlandMobileNumber, phoneDigits } from '../account/phoneNumber'
import { hasConsent, hasStoredConsent } from './consentStep'
import { signInWithPhoneCode } from './login'
import { prepareCarrier } from './OneTapCarrier'
import { loginWithOneTap } from './oneTapLogin'
import { isAppInstalled, tellConsent } from './outsideApps'
import { loginWithSocialAccount } from './outsideLogin'
import { ResendCountdown } from './ResendCountdown'
import {
  canSendSms,
  codeLength,
  resendWait,
  sendSmsCode,
  shownCode,
  smsResendWaitSeconds,
  typedCode,
} from './smsCodes'

const missingApps: Partial<Record<LoginType['name'], string>> = { wechat: '请先安装微信', qq: '请先安装QQ' }

export class LoginViewModel extends BaseViewModel {
  /** As shown, in groups. */
  readonly phone = new Observable('')
  readonly code = new Observable('')
  readonly consentTicked = new Observable(false)
  /** The phone's own number can sign in, so that no number has to be typed. */
  readonly oneTapAvailable = new Observable(false)
  /** That is offered now, in place of the form. */
  readonly oneTapMode = new Observable(false)
  /** The keyboard has been there and is gone. */
  readonly keyboardClosed = new Observable(false)
  private readonly countdown = new ResendCountdown('login')
  /** Until the next code may be asked for. */
  readonly secondsLeft = this.countdown.secondsLeft
  private isRequesting = false

  override initViewModel(): void {
    trackEvent('login_show')
    this.watchObservables([
      this.phone,
      this.code,
      this.consentTicked,
      this.oneTapAvailable,
      this.oneTapMode,
      this.secondsLeft,
    ])
    this.keep(
      this.countdown.stop,
      onScreenKeyboard().subscribe(() => {
        this.keyboardClosed.value = onScreenKeyboard().value.height === 0
      }),
    )
    void this.initLoginOptions()
  }

  get canRequestCode(): boolean {
    return [0, resendWait].includes(this.secondsLeft.value)
  }

  /** Where no message brings the code, it stands in the field until it is typed. */
  get shownCode(): string {
    return shownCode('login', phoneDigits(this.phone.value))
  }

  get loginEnabled(): boolean {
    return isMainlandMobileNumber(this.phone.value) && this.code.value.length === codeLength
  }

  typePhone(text: string): void {
    this.phone.value = formatPhoneNumber(text)
  }

  typeCode(text: string): void {
    this.code.value = typedCode(text)
  }

  async requestLoginSmsCode(): Promise<void> {
    if (this.isRequesting || !this.canRequestCode) return
    this.isRequesting = true
    try {
      await this.sendCode()
    } finally {
      this.isRequesting = false
    }
  }

  async loginWithSmsCode(): Promise<void> {
    if (!this.loginEnabled || !(await hasConsent(this.consentTicked))) return
    const signIn = () => signInWithPhoneCode(phoneDigits(this.phone.value), this.code.value)
    const failure = await whileLoading(signIn, '登录中...')
    if (failure) showToast(failure, { replace: true })
    // It is used up, also when the person comes back from a choice of accounts; without an answer it still counts.
    if (failure !== noAnswer) this.code.value = ''
  }

  /** By another app, or by the number of this phone. */
  async loginWithKind(type: LoginType): Promise<void> {
    if (type === LoginType.phone) return this.startOneTapLogin()
    if (!(await hasStoredConsent(this.consentTicked, type))) return
    tellConsent([type])
    const missing = missingApps[type.name]
    if (missing && !(await isAppInstalled(type))) return showToast(missing)
    await whileLoading(() => loginWithSocialAccount(type), '登录中...')
  }

  async startOneTapLogin(): Promise<void> {
    if (!(await hasConsent(this.consentTicked))) return
    if (await loginWithOneTap()) this.oneTapMode.value = false
  }

  private async initLoginOptions(): Promise<void> {
    const isAvailable = await prepareCarrier().then(
      (carrier) => carrier.isInstalled(),
      () => false,
    )
    this.oneTapAvailable.value = isAvailable
    this.oneTapMode.value = isAvailable
  }

  private async sendCode(): Promise<void> {
    if (!(await hasConsent(this.consentTicked, LoginType.phone))) return
    const phone = this.phone.value
    if (!isMainlandMobileNumber(phone)) {
      showToast(phone ? '请输入正确手机号' : '请输入手机号')
      return
    }
    const wait = smsResendWaitSeconds('login')
    // Who has had the last code of the day reads that at once, not after the wait.
    if (wait < resendWait && canSendSms('login')) showToast(`请${wait}秒后重试`)
    else if (await sendSmsCode('login', phoneDigits(phone))) this.countdown.start()
  }
}
