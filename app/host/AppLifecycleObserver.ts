import { getLogger } from '../core/log'
import { single } from '../core/single'
import { appLifecycleTracker } from './AppLifecycleTracker'

const log = getLogger('atm')

/** What has to wait until somebody comes back to the app. It also tells the log when the app comes and goes. */
export class AppLifecycleObserver {
  private readonly tasks = new Map<string, () => void>()
  private readonly state = appLifecycleTracker().state

  constructor() {
    appLifecycleTracker().addLifecycleListener(() => this.follow())
  }

  /** At once while the app is in the foreground. A waiting task gives way to a newer one of its name. */
  schedule(name: string, task: () => void): void {
    if (this.state.value === 'resumed') task()
    else this.tasks.set(name, task)
  }

  cancelSchedule(name: string): void {
    log.info(`cancel schedule ${name}`)
    this.tasks.delete(name)
  }

  private follow(): void {
    log.info(`appstate change ${this.state.value}`)
    if (this.state.value !== 'resumed') return
    const waiting = [...this.tasks.values()]
    this.tasks.clear()
    for (const task of waiting) task()
  }
}

export const appLifecycleObserver = single(() => new AppLifecycleObserver())
