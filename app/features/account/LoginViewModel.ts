import { trackCmgoEvent, trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { privacyInitCoordinator } from '../../host/PrivacyInitCoordinator'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { completeLogin, loginWithPhoneCode } from './login'
import { askPrivacyConsent } from './PrivacyConsentPrompt'
import { formatPhoneNumber, isMainlandMobileNumber, phoneDigits } from './phoneNumber'
import { resendWait, sendSmsCode, smsResendWaitSeconds } from './smsCodes'

const codeLength = 6
const phoneKind = { key: 'phone', label: '手机号登录' }

export class LoginViewModel extends BaseViewModel {
  /** As shown, in groups. */
  readonly phone = new Observable('')
  readonly code = new Observable('')
  readonly consentTicked = new Observable(false)
  /** Until the next code may be asked for. */
  readonly secondsLeft = new Observable(0)
  private isRequesting = false
  private timer: ReturnType<typeof setInterval> | undefined

  override initViewModel(): void {
    trackEvent('login_show')
    this.watchObservables([this.phone, this.code, this.consentTicked, this.secondsLeft])
    this.keep(() => clearInterval(this.timer))
  }

  get canRequestCode(): boolean {
    return this.secondsLeft.value === 0
  }

  get loginEnabled(): boolean {
    return isMainlandMobileNumber(this.phone.value) && this.code.value.length === codeLength
  }

  typePhone(text: string): void {
    this.phone.value = formatPhoneNumber(text)
  }

  typeCode(text: string): void {
    this.code.value = text.replaceAll(/\D/g, '').slice(0, codeLength)
  }

  tickConsent(): void {
    this.consentTicked.value = !this.consentTicked.value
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
    if (!this.loginEnabled || !(await this.hasConsent())) return
    const failure = await whileLoading(async () => {
      const accounts = await loginWithPhoneCode(phoneDigits(this.phone.value), this.code.value)
      if (typeof accounts === 'string') return accounts
      const [account] = accounts
      if (accounts.length === 1 && account) await completeLogin(account, phoneKind.label)
      else void appRouter().push('/mxlogin/account', { list: accounts, phone: phoneDigits(this.phone.value) })
      return null
    }, '登录中...')
    if (failure === null) return
    showToast(failure)
    this.code.value = ''
  }

  private async sendCode(): Promise<void> {
    if (!(await this.hasConsent())) return
    const phone = this.phone.value
    if (!isMainlandMobileNumber(phone)) {
      showToast(phone ? '请输入正确手机号' : '请输入手机号')
      return
    }
    const wait = smsResendWaitSeconds('login')
    if (wait < resendWait) showToast(`请${wait}秒后重试`)
    else if (await sendSmsCode('login', phoneDigits(phone))) this.startCodeCountdown()
  }

  /** Asks when the box isn't ticked, and ticks it. */
  private async hasConsent(): Promise<boolean> {
    trackCmgoEvent('DL.DL.CK', { type: phoneKind.key })
    if (!this.consentTicked.value && !(await askPrivacyConsent())) return false
    this.consentTicked.value = true
    void privacyInitCoordinator()
      .agreePrivacy()
      .then((agreed) => getLogger('mxlogin日志').info(`agree privacy on login dialog: ${agreed}`))
    return true
  }

  private startCodeCountdown(): void {
    clearInterval(this.timer)
    this.secondsLeft.value = smsResendWaitSeconds('login')
    this.timer = setInterval(() => {
      this.secondsLeft.value -= 1
      if (this.secondsLeft.value === 0) clearInterval(this.timer)
    }, 1000)
  }
}
