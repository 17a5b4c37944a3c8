import type { BaseViewModel } from './BaseViewModel'
import { isPageRouteCurrent, type RouteAware } from './router'

/**
 * Writes a line to the console when a page becomes the visible one and when it stops being it:
 *
 *   this.keep(appRouteObserver.subscribeRouteAware(this, new PageVisibilityHooks(this)))
 */
export class PageVisibilityHooks implements RouteAware {
  private shown = false

  constructor(private readonly page: BaseViewModel) {}

  pushed(): void {
    if (isPageRouteCurrent(this.page)) this.show(true)
  }

  popped(): void {
    if (isPageRouteCurrent(this.page)) this.show(false)
  }

  covered(): void {
    if (!isPageRouteCurrent(this.page)) this.show(false)
  }

  uncovered(): void {
    if (!isPageRouteCurrent(this.page)) this.show(true)
  }

  private show(shown: boolean): void {
    if (shown === this.shown) return
    this.shown = shown
    console.debug(shown ? 'viewAppear' : 'viewDisAppear')
  }
}
