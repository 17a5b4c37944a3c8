import { Observable } from '../../core/Observable'
import { resendWait, type SmsBussinessType, smsResendWaitSeconds } from './smsCodes'

/** The seconds until another code may be asked for. */
export class ResendCountdown {
  /** The whole wait until it begins. */
  readonly secondsLeft = new Observable(resendWait)
  private timer: ReturnType<typeof setInterval> | undefined

  constructor(private readonly type: SmsBussinessType) {}

  start(): void {
    this.stop()
    this.secondsLeft.value = smsResendWaitSeconds(this.type)
    const end = Date.now() + this.secondsLeft.value * 1000
    this.timer = setInterval(() => {
      // Timers stand still while the person reads the message in another app.
      this.secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (this.secondsLeft.value === 0) this.stop()
    }, 1000)
  }

  readonly stop = (): void => clearInterval(this.timer)
}
