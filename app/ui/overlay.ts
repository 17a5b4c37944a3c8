import type { ReactNode } from 'react'
import { Listeners, type Source } from '../core/Observable'
import { appRouter } from '../core/router'
import { single } from '../core/single'

export interface OverlayOptions {
  /** By it the dialog is closed, and found. */
  tag?: string
  align?: 'center' | 'bottom'
  /** With `none` it moves by itself. */
  animation?: 'scale' | 'fade' | 'slideUp' | 'none'
  /** ms in which it comes. */
  enterTime?: number
  /** Behind the dialog; black at 40 % unless told. */
  maskColor?: string
  /** A tap beside the dialog closes it. */
  maskDismiss?: boolean
  /** So does the phone's back key; otherwise it does nothing while the dialog is open. */
  backDismiss?: boolean
  /** The back key is first offered to the page below, which may close the dialog in its own way. */
  backReachesPage?: boolean
  /** Only says something: a dialog below it keeps the focus, and with it the phone's keyboard. */
  isNotice?: boolean
  /** While a dialog with its tag is open, no other one opens. */
  keepSingle?: boolean
  /** Two that are asked for within a moment are one: the second never opens. */
  debounce?: boolean
  /** Pages opened from the dialog lie above it. Every other dialog lies above all pages. */
  belowNewPages?: boolean
}

export interface OverlayEntry extends Required<Omit<OverlayOptions, 'tag'>> {
  key: number
  tag: string | undefined
  view: View
  /** The number of pages below it, for a dialog that new pages cover. */
  pages: number
  isLeaving: boolean
  close(result: unknown): void
}

/** What a dialog shows. It may be given the function that closes this very dialog, and no other. */
type View = ReactNode | ((close: (result?: unknown) => void) => ReactNode)

const defaults = {
  align: 'center',
  animation: 'scale',
  enterTime: 240,
  maskColor: 'rgb(0 0 0 / 40%)',
  maskDismiss: true,
  backDismiss: true,
  backReachesPage: false,
  isNotice: false,
  keepSingle: false,
  debounce: false,
  belowNewPages: false,
} as const

export const leavingTime = 240
const debounceTime = 300

/** What lies above the pages: dialogs, sheets, the loading view. */
export class OverlayService implements Source<readonly OverlayEntry[]> {
  private readonly listeners = new Listeners()
  private entries: readonly OverlayEntry[] = []
  private nextKey = 1
  private lastDebounced = 0

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): readonly OverlayEntry[] => this.entries

  /** Completes with what the dialog is closed with; with nothing when it was only put away, or never opened. */
  async showOverlay<Result>(view: View, options: OverlayOptions = {}): Promise<Result | undefined> {
    if (this.isOneTooMany(options)) return undefined
    return new Promise((resolve) => {
      const entry: OverlayEntry = {
        ...defaults,
        ...(options.align === 'bottom' && { animation: 'slideUp' as const }),
        ...options,
        tag: options.tag,
        key: this.nextKey++,
        view,
        pages: appRouter().getSnapshot().length,
        isLeaving: false,
        close: (result) => resolve(result as Result | undefined),
      }
      this.set([...this.entries, entry])
    })
  }

  /** The dialog with that tag, or the topmost one. Nothing when there is none. */
  dismissOverlay(tag?: string, result?: unknown): void {
    const entry = this.open.findLast((one) => tag === undefined || one.tag === tag)
    if (entry) this.close(entry.key, result)
  }

  /** One certain dialog. Nothing when it has been closed already. */
  close(key: number, result?: unknown): void {
    const entry = this.open.find((one) => one.key === key)
    if (!entry) return
    entry.close(result)
    this.set(this.entries.map((one) => (one === entry ? { ...one, isLeaving: true } : one)))
    setTimeout(() => this.set(this.entries.filter((one) => one.key !== key)), leavingTime)
  }

  dismissAll(): void {
    for (const { key } of this.open) this.close(key)
  }

  /** What a tap beside it would close, closes: the person goes elsewhere. */
  putAside(): void {
    for (const { key, maskDismiss } of this.open) if (maskDismiss) this.close(key)
  }

  isOverlayShowing(tag: string): boolean {
    return this.open.some((one) => one.tag === tag)
  }

  /** The phone's back key. True when a dialog took it. */
  systemBack(): boolean {
    const top = this.open.findLast((one) => !this.isCovered(one))
    if (top?.backReachesPage && appRouter().top?.viewModel.onSystemBack()) return true
    if (top?.backDismiss) this.close(top.key)
    return top !== undefined
  }

  /** True of a dialog, or of the pages (none given), when another dialog lies above that isn't only a notice. */
  isBelowDialog(entry?: OverlayEntry): boolean {
    const above = this.open.slice(entry ? this.open.indexOf(entry) + 1 : 0)
    return above.some((one) => !one.isNotice && !this.isCovered(one))
  }

  /** Whose turn it is to have the focus; with none it is the top page's. A notice leaves it to a dialog. */
  get focused(): OverlayEntry | undefined {
    const reached = this.open.filter((entry) => !this.isCovered(entry))
    return reached.findLast(({ isNotice }) => !isNotice) ?? reached.at(-1)
  }

  /** By a page that was opened from it. */
  isCovered(entry: OverlayEntry): boolean {
    return entry.belowNewPages && entry.pages < appRouter().getSnapshot().length
  }

  private isOneTooMany({ tag, keepSingle, debounce }: OverlayOptions): boolean {
    if (keepSingle && tag !== undefined && this.isOverlayShowing(tag)) return true
    if (!debounce) return false
    const last = this.lastDebounced
    this.lastDebounced = Date.now()
    return this.lastDebounced - last < debounceTime
  }

  private get open(): readonly OverlayEntry[] {
    return this.entries.filter((entry) => !entry.isLeaving)
  }

  private set(entries: readonly OverlayEntry[]): void {
    this.entries = entries
    this.listeners.notify()
  }
}

export const overlayService = single(() => new OverlayService())

export const showOverlay = <Result>(view: View, options?: OverlayOptions) =>
  overlayService().showOverlay<Result>(view, options)
export const dismissOverlay = (tag?: string, result?: unknown) => overlayService().dismissOverlay(tag, result)
export const isOverlayShowing = (tag: string) => overlayService().isOverlayShowing(tag)
