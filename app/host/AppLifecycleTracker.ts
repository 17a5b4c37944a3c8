import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'
import { type LifecycleState, lifecycleChannelName } from './browser/lifecycle'

/** Whether the app is in the foreground. */
export class AppLifecycleTracker {
  readonly state = new ValueNotifier<LifecycleState>('resumed')

  constructor() {
    const take = (state: unknown) => {
      this.state.value = state as LifecycleState
    }
    host.handle(lifecycleChannelName, (_method, state) => take(state))
    void host.invoke(lifecycleChannelName, 'watch')
    void host.invoke(lifecycleChannelName, 'current').then(take)
  }

  /** The next time that the app comes to the foreground. */
  returnToApp(): Promise<void> {
    return new Promise((resolve) => {
      const end = this.state.subscribe(() => {
        if (this.state.value !== 'resumed') return
        end()
        resolve()
      })
    })
  }
}

export const appLifecycleTracker = single(() => new AppLifecycleTracker())
