import { Listeners, type Source } from '../core/Observable'
import type { PageEntry, RouteObserver } from '../core/router'

interface MovingPage {
  page: PageEntry
  /** Its place in the stack. */
  index: number
  isLeaving: boolean
}

/** Pages that are still coming in or going out on the screen, although the stack is settled. */
class PageMoves implements RouteObserver, Source<readonly MovingPage[]> {
  private readonly listeners = new Listeners()
  private moving: readonly MovingPage[] = []

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): readonly MovingPage[] => this.moving

  didPush(page: PageEntry, _below: PageEntry | undefined, index: number): void {
    this.add({ page, index, isLeaving: false })
  }

  willPop(page: PageEntry, _below: PageEntry | undefined, index: number): void {
    this.add({ page, index, isLeaving: true })
  }

  private add(move: MovingPage): void {
    this.set([...this.moving.filter(({ page }) => page !== move.page), move])
    const duration = move.isLeaving ? 300 : move.page.route.duration
    setTimeout(() => this.set(this.moving.filter((one) => one !== move)), duration)
  }

  private set(moving: readonly MovingPage[]): void {
    this.moving = moving
    this.listeners.notify()
  }
}

export const pageMoves = new PageMoves()
