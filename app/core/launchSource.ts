import { trackEvent } from './analytics'
import { completer } from './completer'
import { single } from './single'

const timeForOtherSources = 100

/** How the app was started, and when what came from outside may open its page. */
export class LaunchSourceService {
  private readonly gate = completer<true>()
  private readonly rest = completer()
  private isHandled = false

  /** Done once the home page is there: links and push messages wait for it. */
  get launchGate(): Promise<true> {
    return this.gate.promise
  }

  /** Done once the home page has shown its month for a moment: what a start can do later waits for that. */
  get homeRests(): Promise<void> {
    return this.rest.promise
  }

  homeHasRested(): void {
    this.rest.complete()
  }

  homeIsOpen(): void {
    this.gate.complete(true)
    this.handleLaunchSource('')
  }

  /** "push", a link, or nothing for a start by hand, which counts only when no other source is named meanwhile. */
  handleLaunchSource(source: string, push_text = ''): void {
    if (source === 'push') {
      this.isHandled = true
      trackEvent('app_start_channel', { from: '推送', push_text })
    } else if (source.toLowerCase().includes('appwidget')) {
      this.isHandled = true
      trackEvent('app_start_channel', { from: '小组件' })
    } else {
      setTimeout(() => {
        if (!this.isHandled) trackEvent('app_start_channel', { from: '主动启动' })
        this.isHandled = false
      }, timeForOtherSources)
    }
  }
}

export const launchSourceService = single(() => new LaunchSourceService())
