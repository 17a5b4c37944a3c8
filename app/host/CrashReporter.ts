import { single } from '../core/single'
import { host } from './bridge'

const channel = 'mx_bugly'

/** Reports what went wrong unseen. It starts after the privacy consent; what comes earlier is dropped. */
export class CrashReporter {
  private isInitialised = false

  async initCrashReporter(appId: string, deviceId: string, debugMode: boolean): Promise<void> {
    await host.invoke(channel, 'bugly:init', { appId, deviceId, debugMode })
    this.isInitialised = true
  }

  setCrashReporterUserId(userId: string): void {
    this.send('bugly:setUserId', { userId })
  }

  submitCrashReport(message: string, stack: string): void {
    this.send('bugly:submitFlutterException', { crash_message: message, crash_detail: stack })
  }

  /** A report that fails must not be the next error to report. */
  private send(method: string, argument: object): void {
    if (this.isInitialised) host.invoke(channel, method, argument).catch(() => {})
  }
}

export const crashReporter = single(() => new CrashReporter())
