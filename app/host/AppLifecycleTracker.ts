import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'

export type LifecycleState = 'resumed' | 'paused'

export const lifecycleChannelName = 'lifecycle'

/** Whether the app is in the foreground, and what it was before: the one to ask. */
export class AppLifecycleTracker {
  readonly state = new ValueNotifier<LifecycleState>('resumed')
  /** Each state that the app has come into, oldest first. */
  readonly history: LifecycleState[] = []
  readonly isForeground = new ValueNotifier(true)

  constructor() {
    this.state.subscribe(() => {
      this.history.push(this.state.value)
      this.isForeground.value = this.state.value === 'resumed'
    })
    const take = (state: unknown) => {
      this.state.value = state as LifecycleState
    }
    host.handle(lifecycleChannelName, (_method, state) => take(state))
    void host.invoke(lifecycleChannelName, 'watch')
    void host.invoke(lifecycleChannelName, 'current').then(take)
  }

  /** Tells the present state at once, unless that is not wanted, and then each change. */
  addLifecycleListener(listener: () => void, isToldNow = true): () => void {
    if (isToldNow) listener()
    return this.state.subscribe(listener)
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
