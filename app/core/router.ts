import type { ComponentType } from 'react'
import { isRoutePath, type Route, type RoutePath, routes } from '../../shared/routes'
import type { BaseViewModel } from './BaseViewModel'
import { getLogger } from './log'
import { Listeners, type Source, ValueNotifier } from './Observable'

/** What a page is opened with. */
export interface RouteState {
  /** The path and, behind "?", the query. */
  location: string
  path: RoutePath
  query: URLSearchParams
  extra: unknown
}

export interface PageDefinition<ViewModel extends BaseViewModel = BaseViewModel> {
  viewModel(state: RouteState): ViewModel
  view: ComponentType<{ viewModel: ViewModel }>
}

/** Pages of one feature, by their location. */
export type FeaturePages = Partial<Record<RoutePath, PageDefinition>>

export function definePage<ViewModel extends BaseViewModel>(page: PageDefinition<ViewModel>): PageDefinition {
  return page as unknown as PageDefinition
}

/** A page on the stack, from its push to its pop. */
export interface PageEntry {
  key: number
  state: RouteState
  route: Route
  view: ComponentType<{ viewModel: BaseViewModel }>
  viewModel: BaseViewModel
  complete(result: unknown): void
}

export interface RouteObserver {
  /** `index` is the page's place in the stack. */
  didPush?(page: PageEntry, below: PageEntry | undefined, index: number): void
  /** Before the page's view model is disposed. */
  willPop?(page: PageEntry, below: PageEntry | undefined, index: number): void
}

interface LoadedPage {
  state: RouteState
  page: PageDefinition
}

interface RouterSetUp {
  /** The code of a page comes when it is first opened; once it is there, the page is made at once. */
  loadPage(path: RoutePath): PageDefinition | Promise<PageDefinition>
  /** Another location to open instead, or none. */
  redirect(state: RouteState): string | null
  onLoadFailed(error: unknown): void
  /** Asked before a half-filled form is lost. */
  confirmLeaving?(): Promise<boolean>
}

const mostRedirects = 5
const homePath: RoutePath = '/home'

/** The stack of pages. Each page has one view model, made when it is pushed and disposed when it is popped. */
export class AppRouter implements Source<readonly PageEntry[]> {
  readonly observers: RouteObserver[] = []
  /** It lies below all others, and isn't open yet. */
  readonly prepared = new ValueNotifier<PageEntry | null>(null)
  private readonly listeners = new Listeners()
  private stack: readonly PageEntry[] = []
  private nextKey = 1
  /** Pages that are done with while others lie above them, and what they are popped with. */
  private readonly finished = new WeakMap<BaseViewModel, unknown>()
  /** A page whose code was still on its way when the stack was replaced doesn't open any more. */
  private replacements = 0
  private isClosed = false

  constructor(private readonly setUp: RouterSetUp) {}

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): readonly PageEntry[] => this.stack

  get top(): PageEntry | undefined {
    return this.stack.at(-1)
  }

  /**
   * Replaces the stack. Pages that stand where they should be stay as they are, and a page below "/home" gets
   * the home page under it, so that the way back doesn't leave the app. False when the page didn't open.
   */
  async go(location: string, extra?: unknown): Promise<boolean> {
    this.replacements += 1
    const target = this.resolve(location, extra)
    if (!target) return false
    const wanted = target.path.startsWith(`${homePath}/`) ? [stateOf(homePath), target] : [target]
    const asked = this.replacements
    const pages = await this.load(wanted)
    if (!pages || asked !== this.replacements) return false

    const kept = wanted.findIndex((state, index) => !this.stands(state.location, index, state.extra))
    const stays = kept < 0 ? wanted.length : kept
    const entries = pages.slice(stays).map((page) => this.takePrepared(page.state) ?? this.make(page))
    if (entries.length > 0) this.dropPrepared()
    while (this.stack.length > stays) this.takeOff()
    for (const entry of entries) this.add(entry)
    this.listeners.notify()
    return true
  }

  /** Draws a page ahead, so that it stands at once when `go` opens it. Where that leads elsewhere it is dropped. */
  prepare(path: RoutePath, page: PageDefinition): void {
    if (this.isClosed) return
    const entry = this.make({ state: stateOf(path), page })
    entry.viewModel.prepareViewModel()
    this.prepared.value = entry
  }

  /** Adds a page. Completes with what the page is popped with; with nothing when it didn't open. */
  async push<Result = void>(location: string, extra?: unknown): Promise<Result | undefined> {
    const state = this.resolve(location, extra)
    if (!state) return undefined
    // There is one home page, and a location that only leads back to a page that stands opens no second one.
    const isRedirected = state.location !== location
    if (isRedirected && this.returnTo(state.location)) return undefined
    if (state.path === homePath) {
      await this.go(state.location, state.extra)
      return undefined
    }
    const asked = this.replacements
    const pages = await this.load([state])
    if (!pages?.[0] || asked !== this.replacements) return undefined
    const [page] = pages
    return new Promise((complete) => {
      this.add(this.make(page, (result) => complete(result as Result | undefined)))
      this.listeners.notify()
    })
  }

  /** Opens a page in the place of this view model's, if that is still on top by then. False when it didn't open. */
  async replacePageOf(viewModel: BaseViewModel, location: string, extra?: unknown): Promise<boolean> {
    const state = this.resolve(location, extra)
    const pages = state && (await this.load([state]))
    if (!pages?.[0] || this.top?.viewModel !== viewModel) return false
    const entry = this.make(pages[0])
    this.takeOff()
    this.add(entry)
    this.listeners.notify()
    return true
  }

  /** Takes the top page off, and with it what was only waiting for that; the last one stays. */
  pop(result?: unknown): void {
    if (this.stack.length < 2) return
    this.takeOff(result)
    while (this.stack.length > 1 && this.top && this.finished.has(this.top.viewModel)) this.takeOff()
    this.listeners.notify()
  }

  /** Takes off the page of this view model. Below another it waits for that one: a late answer must not close it. */
  popPageOf(viewModel: BaseViewModel, result?: unknown): void {
    if (this.top?.viewModel === viewModel) this.pop(result)
    else this.finished.set(viewModel, result)
  }

  /** Takes off what lies above a page that stands. False when there is none at this location. */
  returnTo(location: string): boolean {
    const index = this.stack.findLastIndex((_, place) => this.stands(location, place))
    if (index < 0) return false
    while (this.stack.length > index + 1) this.takeOff()
    this.listeners.notify()
    return true
  }

  /** Home, as something is done. On the way there a form stays open that somebody has half filled in. */
  async returnHome(): Promise<void> {
    const isOpenForm = ({ viewModel }: PageEntry) => viewModel.isHalfFilled && !this.finished.has(viewModel)
    const form = this.stack.findLast(isOpenForm)
    if (!form) {
      await this.go(homePath)
      return
    }
    while (this.top !== form) this.takeOff()
    this.listeners.notify()
  }

  /** The phone's back key. False when there is nothing to go back to. */
  systemBack(): boolean {
    if (this.top?.viewModel.onSystemBack()) return true
    if (this.stack.length < 2) return false
    void this.goBack()
    return true
  }

  /** The way back from the top page. One that a link has opened alone leads home. */
  async goBack(): Promise<void> {
    const page = this.top?.viewModel
    if (!page || (page.isHalfFilled && !(await this.setUp.confirmLeaving?.()))) return
    if (this.stack.length > 1) this.popPageOf(page)
    else await this.go(homePath)
  }

  /** The app was left: every page ends, and none opens any more. */
  close(): void {
    this.isClosed = true
    this.replacements += 1
    this.dropPrepared()
    while (this.stack.length > 0) this.takeOff()
    this.listeners.notify()
  }

  private takePrepared({ location, extra }: RouteState): PageEntry | null {
    const page = this.prepared.value
    if (page?.state.location !== location || extra !== undefined) return null
    this.prepared.value = null
    return page
  }

  private dropPrepared(): void {
    this.prepared.value?.viewModel.disposeViewModel()
    this.prepared.value = null
  }

  /** The same location about something else is another page. */
  private stands(location: string, index: number, extra?: unknown): boolean {
    const page = this.stack[index]
    if (!page || page.state.location !== location || this.finished.has(page.viewModel)) return false
    return extra === undefined || extra === page.state.extra
  }

  private resolve(location: string, extra: unknown): RouteState | null {
    if (this.isClosed) return null
    let state = parseLocation(location, extra)
    for (let count = 0; state; count += 1) {
      const other = this.setUp.redirect(state)
      if (other === null || other === state.location) return state
      if (count === mostRedirects) throw new Error(`too many redirects from ${location}`)
      state = parseLocation(other, undefined)
    }
    getLogger('AppLog').warning(`no page at "${location}"`)
    return null
  }

  private async load(states: RouteState[]): Promise<LoadedPage[] | null> {
    try {
      return await Promise.all(
        states.map(async (state) => ({ state, page: await this.setUp.loadPage(state.path) })),
      )
    } catch (error) {
      this.setUp.onLoadFailed(error)
      return null
    }
  }

  /** Before any other page goes for it: a page refuses what it can't be opened with. */
  private make({ state, page }: LoadedPage, complete = (_result: unknown) => {}): PageEntry {
    const viewModel = page.viewModel(state)
    return { key: this.nextKey++, state, route: routes[state.path], view: page.view, viewModel, complete }
  }

  private add(entry: PageEntry): void {
    const below = this.top
    this.stack = [...this.stack, entry]
    try {
      entry.viewModel.initViewModel()
    } catch (error) {
      getLogger('AppLog').severe(`the page "${entry.state.location}" started with an error: ${error}`, error)
    }
    for (const observer of this.observers) observer.didPush?.(entry, below, this.stack.length - 1)
  }

  private takeOff(result?: unknown): void {
    const page = this.top
    if (!page) return
    for (const observer of this.observers) observer.willPop?.(page, this.stack.at(-2), this.stack.length - 1)
    this.stack = this.stack.slice(0, -1)
    page.viewModel.disposeViewModel()
    page.complete(result ?? this.finished.get(page.viewModel))
  }
}

function stateOf(path: RoutePath): RouteState {
  return { location: path, path, query: new URLSearchParams(), extra: undefined }
}

function parseLocation(location: string, extra: unknown): RouteState | null {
  const [path = '', query = ''] = location.split(/\?(.*)/s)
  return isRoutePath(path) ? { location, path, query: new URLSearchParams(query), extra } : null
}

let current: AppRouter | null = null

export function setAppRouter(router: AppRouter): void {
  current = router
}

export function appRouter(): AppRouter {
  if (!current) throw new Error('the router is asked for before the app has started')
  return current
}

/** The view model of the page on top, none before the first page. */
export function topRoutePage(): BaseViewModel | null {
  return current?.top?.viewModel ?? null
}

/** Whether this page is the one that the person sees. */
export function isPageRouteCurrent(page: BaseViewModel): boolean {
  return topRoutePage() === page
}

/** What a page can be told of itself: it came or goes, another one came over it or goes from it. */
export interface RouteAware {
  pushed?(): void
  popped?(): void
  covered?(): void
  uncovered?(): void
}

/** Tells pages after a page was added and before one is taken off. */
export const appRouteObserver = new (class implements RouteObserver {
  private readonly listeners = new Set<{ page: BaseViewModel; listener: RouteAware }>()

  /** Whoever is new is told at once that the page is there. */
  subscribeRouteAware(page: BaseViewModel, listener: RouteAware): () => void {
    const known = [...this.listeners].find((one) => one.page === page && one.listener === listener)
    const subscription = known ?? { page, listener }
    this.listeners.add(subscription)
    if (!known) listener.pushed?.()
    return () => this.listeners.delete(subscription)
  }

  didPush(_page: PageEntry, below: PageEntry | undefined): void {
    this.tell(below, 'covered')
  }

  willPop(page: PageEntry, below: PageEntry | undefined): void {
    this.tell(page, 'popped')
    this.tell(below, 'uncovered')
  }

  private tell(told: PageEntry | undefined, change: keyof RouteAware): void {
    for (const { page, listener } of this.listeners) if (page === told?.viewModel) listener[change]?.()
  }
})()
