import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'
import { type LifecycleState, lifecycleChannelName } from './browser/lifecycle'

/** Whether the app is in the foreground. */
export class AppLifecycleTracker {
  readonly state = new ValueNotifier<LifecycleState>('resumed')
  readonly isForeground = new ValueNotifier(true)

  constructor() {
    const take = (state: unknown) => {
      this.state.value = state as LifecycleState
      this.isForeground.value = state === 'resumed'
    }
    host.handle(lifecycleChannelName, (_method, state) => take(state))
    void host.invoke(lifecycleChannelName, 'watch')
    void host.invoke(lifecycleChannelName, 'current').then(take)
  }
}

export const appLifecycleTracker = single(() => new AppLifecycleTracker())
