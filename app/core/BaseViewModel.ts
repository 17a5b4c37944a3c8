import { Listeners, type ObservableSource, type Source } from './Observable'
import type { SharedScope } from './SharedScope'

/**
 * The base of every view model. The router makes it when its page is pushed, calls `initViewModel` once and
 * `disposeViewModel` when the page is popped.
 */
export class BaseViewModel implements Source<number> {
  private readonly listeners = new Listeners()
  private readonly watches = new Map<ObservableSource, () => void>()
  private readonly releases: (() => void)[] = []
  private changes = 0
  protected disposed = false

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): number => this.changes

  /** What a page that is drawn ahead shows. It may never open: all else waits for `initViewModel`. */
  prepareViewModel(): void {}

  /** First loads and subscriptions. */
  initViewModel(): void {}

  /** Everything that `keep` was given is let go; a late reply then changes nothing any more. */
  disposeViewModel(): void {
    for (const release of this.releases.splice(0)) release()
    this.disposeViewModelWatches()
  }

  /** The phone's back key while this page is on top. True when the page has dealt with it itself. */
  onSystemBack(): boolean {
    return false
  }

  /** Somebody has filled in something that would be lost with the page: the way back asks first. */
  get isHalfFilled(): boolean {
    return false
  }

  /** Keeps what ends a subscription, a handler, a timer or a controller until the page goes. */
  protected keep(...releases: (() => void)[]): void {
    this.releases.push(...releases)
  }

  /** What this page has in common with the others of its group, until it goes. The first of them may begin it anew. */
  protected share<Shared>(scope: SharedScope<Shared>, begins = false): Shared {
    const shared = scope.enter(begins)
    this.keep(() => scope.leave(shared))
    return shared
  }

  /** Any change of these redraws the page. Earlier ones are closed, unless a base class has watches of its own. */
  protected watchObservables(sources: ObservableSource[], cancelPrevious = true): void {
    if (cancelPrevious) this.cancelObservableWatches()
    for (const source of sources) this.watches.set(source, source.listen(this.safeNotifyListeners))
  }

  /** Closes what was watched: it keeps its value and ignores assignments from then on. */
  protected cancelObservableWatches(): void {
    for (const [source, cancel] of this.watches) {
      source.close()
      cancel()
    }
    this.watches.clear()
  }

  protected readonly safeNotifyListeners = (): void => {
    if (this.disposed) return
    this.changes += 1
    this.listeners.notify()
  }

  private disposeViewModelWatches(): void {
    this.disposed = true
    this.cancelObservableWatches()
    this.listeners.clear()
  }
}
