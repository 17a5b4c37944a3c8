import { EventProperties, setUserProperties, trackAnalysisEvent } from '../../core/analytics'
import { appLifecycleDetector } from '../AppLifecycleDetector'
import { host } from '../bridge'
import { guarded } from '../PrivacyInitCoordinator'

const channel = 'fplugin.base/channel'

/** Measures how long the app is used each time it comes to the front. This one believes the phone's own measure. */
export class AppLifeAnalysis {
  private isFirst = true

  /** `next` is the start of the app's own services. */
  async start(next: () => Promise<void>): Promise<void> {
    await guarded('host ready', () => host.invoke(channel, 'initOK'))
    await guarded('use in earlier runs', () => this.reportEarlierRuns())
    appLifecycleDetector().listen((isInBackground) => {
      if (isInBackground) void this.reportAppEnd()
      else this.trackAppStart()
    })
    await next()
  }

  /** The reason is told when the report fails. */
  async reportAppEnd(_reason?: string): Promise<void> {
    const duration = Math.trunc(await host.invoke<number>(channel, 'app_use_duration'))
    trackAnalysisEvent({ name: 'ta_app_end', parameters: { duration_ms: duration, version: 207 } })
    setUserProperties({ total_online_time_ms: duration })
  }

  protected async reportEarlierRuns(): Promise<void> {}

  protected trackAppStart(): void {
    const { parameters } = new EventProperties().addBoolProperty('resume_from_background', !this.isFirst)
    trackAnalysisEvent({ name: 'ta_app_start', parameters })
    this.isFirst = false
  }
}
