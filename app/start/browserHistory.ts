import { appRouter, type RouteObserver } from '../core/router'

/**
 * The browser's back button as the phone's back key. The stack of pages is the truth: the browser's history is
 * brought after it, one step at a time, because `history.back` ends only with its popstate.
 */
class BrowserHistory implements RouteObserver {
  private index = 0
  private isBusy = false
  private hasTapped = false

  constructor(private readonly systemBack: () => boolean) {}

  /** After a reload the old entries still lie there: they are left first. */
  async start(): Promise<void> {
    const old = Number(history.state?.index ?? 0)
    if (old > 0) {
      await new Promise((done) => {
        window.addEventListener('popstate', done, { once: true })
        goBack(old)
      })
    }
    history.replaceState({ index: 0 }, '')
    window.addEventListener('popstate', (event) => this.onPopState(Number(event.state?.index ?? 0)))
    // Browsers pass over entries that were made before the person did anything.
    window.addEventListener(
      'pointerdown',
      () => {
        this.hasTapped = true
        this.follow()
      },
      { once: true },
    )
  }

  didPush(): void {
    queueMicrotask(() => this.follow())
  }

  willPop(): void {
    queueMicrotask(() => this.follow())
  }

  /** One entry more than there are pages, so that the back key reaches the last page too. */
  private get wanted(): number {
    return this.hasTapped ? appRouter().getSnapshot().length : 0
  }

  private follow(): void {
    if (this.isBusy) return
    if (this.index > this.wanted) {
      this.isBusy = true
      goBack(1)
      return
    }
    while (this.index < this.wanted) {
      this.index += 1
      history.pushState({ index: this.index }, '')
    }
    const location = appRouter().top?.state.location ?? '/'
    history.replaceState({ index: this.index }, '', location)
  }

  private onPopState(index: number): void {
    const isOwnStep = this.isBusy
    const isBack = index < this.index
    this.isBusy = false
    this.index = index
    // Forward after back draws nothing: the same way is gone back.
    if (!isOwnStep && isBack && !this.systemBack()) return
    this.follow()
  }
}

/** Web pages inside the app leave entries of their own: `history` counts them, and tells nobody of them. */
function goBack(steps: number): void {
  const { navigation } = window
  const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - steps]
  if (target) navigation.traverseTo(target.key)
  else history.go(-steps)
}

export function followBrowserHistory(systemBack: () => boolean): BrowserHistory {
  return new BrowserHistory(systemBack)
}
