import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { formatPhoneNumber, isMainlandMobileNumber, phoneDigits } from '../account/phoneNumber'
import {
  resendWait,
  type SmsBussinessType,
  sendSmsCode,
  smsResendWaitSeconds,
  wasCodeSentTo,
} from './smsCodes'

const codePages = { login: '/mxlogin/codeinput', bind: '/mxlogin/bindcode' } as const

/** Takes the number to sign in with, or to bind to the account. */
export class PhoneInputViewModel extends BaseViewModel {
  /** As shown, in groups. */
  readonly phone = new Observable('')
  private isBusy = false

  constructor(
    readonly purpose: SmsBussinessType,
    /** The number that is bound so far. */
    readonly currentPhone = '',
    private readonly canPop = false,
  ) {
    super()
  }

  override initViewModel(): void {
    this.phone.value = formatPhoneNumber(this.currentPhone)
    this.watchObservables([this.phone])
  }

  override onSystemBack(): boolean {
    return !this.canPop
  }

  get isValid(): boolean {
    return isMainlandMobileNumber(this.phone.value)
  }

  typePhone(text: string): void {
    this.phone.value = formatPhoneNumber(text)
  }

  async submitPhoneNumber(): Promise<void> {
    if (!this.isValid) return showToast('请输入手机号', { replace: true })
    if (this.isBusy) return
    this.isBusy = true
    const digits = phoneDigits(this.phone.value)
    const hasCode = await this.hasCode(digits).finally(() => {
      this.isBusy = false
    })
    if (hasCode && !this.disposed) void appRouter().push(codePages[this.purpose], digits)
  }

  /** Whether a code is on its way to this number: the last one, or a new one. */
  private async hasCode(digits: string): Promise<boolean> {
    const wait = smsResendWaitSeconds(this.purpose)
    if (wait === resendWait) return sendSmsCode(this.purpose, digits)
    if (wasCodeSentTo(this.purpose, digits)) return true
    showToast(`请${wait}秒后重试`, { replace: true })
    return false
  }
}
