import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { isMainlandMobileNumber, phoneDigits } from '../account/phoneNumber'
import { loginRoutePath } from './loginRoutes'
import {
  canSendSms,
  resendWait,
  type SmsBussinessType,
  sendSmsCode,
  smsResendWaitSeconds,
  wasCodeSentTo,
} from './smsCodes'

const codePages = { login: 'inputCode', bind: 'bindCode' } as const

/** Takes the number to sign in with, or to bind to the account. */
export class PhoneInputViewModel extends BaseViewModel {
  private isBusy = false

  constructor(
    readonly purpose: SmsBussinessType,
    /** The number that is bound so far. */
    readonly currentPhone = '',
    private readonly canPop = false,
  ) {
    super()
  }

  override onSystemBack(): boolean {
    return !this.canPop
  }

  async submitPhoneNumber(text: string): Promise<void> {
    if (!isMainlandMobileNumber(text)) {
      showToast(text ? '请输入正确手机号' : '请输入手机号', { replace: true })
      return
    }
    if (this.isBusy) return
    this.isBusy = true
    const digits = phoneDigits(text)
    const hasCode = await this.hasCode(digits).finally(() => {
      this.isBusy = false
    })
    if (hasCode && !this.disposed) void appRouter().push(loginRoutePath(codePages[this.purpose]), digits)
  }

  /** Whether a code is on its way to this number: the last one, or a new one. */
  private async hasCode(digits: string): Promise<boolean> {
    const wait = smsResendWaitSeconds(this.purpose)
    if (wait < resendWait && wasCodeSentTo(this.purpose, digits)) return true
    if (wait === resendWait || !canSendSms(this.purpose)) return sendSmsCode(this.purpose, digits)
    showToast(`请${wait}秒后重试`, { replace: true })
    return false
  }
}
