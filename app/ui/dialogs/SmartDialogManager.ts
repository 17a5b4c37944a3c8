import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { single } from '../../core/single'
import { overlayService } from '../overlay'

const priorities = ['high', 'normal', 'low'] as const
export type DialogPriority = (typeof priorities)[number]

interface QueuedDialog {
  priority: DialogPriority
  tag: string | undefined
  waitsForHome: boolean
  /** Shows it, and ends when it has closed or failed. */
  run(): Promise<void>
}

interface QueueOptions {
  /** A dialog whose tag waits or shows already isn't queued again. */
  tag?: string
  priority?: DialogPriority
  /** Nobody is kept from what they are doing: it comes once the home page is on top and nothing lies over it. */
  waitsForHome?: boolean
}

const pause = 100
const log = getLogger('SmartDialogManager')

/** Dialogs that come at moments nobody has chosen take turns: one at a time, the most important first. */
export class SmartDialogManager {
  private readonly waiting: QueuedDialog[] = []
  private readonly tags = new Set<string>()
  private isShowing = false
  /** One has just closed; a page that it opens doesn't bring the next one sooner. */
  private isPausing = false

  constructor() {
    const showNext = () => {
      if (!this.isPausing) void this.showNextDialog()
    }
    overlayService().subscribe(showNext)
    appRouter().subscribe(showNext)
  }

  /** Answers what the dialog was closed with; nothing at once when it wasn't queued. */
  async showQueuedDialog<Result>(
    show: () => Promise<Result>,
    { tag, priority = 'low', waitsForHome = false }: QueueOptions = {},
  ): Promise<Result | undefined> {
    if (tag !== undefined && this.tags.has(tag)) {
      log.info(`Duplicate dialog with tag: ${tag}`)
      return undefined
    }
    log.info(`show with tag ${tag ?? null}`)
    if (tag !== undefined) this.tags.add(tag)
    return new Promise<Result>((resolve, reject) => {
      const run = async () => {
        try {
          resolve(await show())
        } catch (error) {
          reject(error)
        }
      }
      this.add({ priority, tag, waitsForHome, run })
      void this.showNextDialog()
    })
  }

  /** Among equals the newest comes first. */
  private add(dialog: QueuedDialog): void {
    const rank = ({ priority }: QueuedDialog) => priorities.indexOf(priority)
    const place = this.waiting.findIndex((other) => rank(other) >= rank(dialog))
    this.waiting.splice(place < 0 ? this.waiting.length : place, 0, dialog)
  }

  private async showNextDialog(): Promise<void> {
    if (this.isShowing) return
    const dialog = this.waiting.find(({ waitsForHome }) => !waitsForHome || isHomeFree())
    if (!dialog) return
    this.isShowing = true
    this.waiting.splice(this.waiting.indexOf(dialog), 1)
    await dialog.run()
    this.isShowing = false
    if (dialog.tag !== undefined) this.tags.delete(dialog.tag)
    this.isPausing = true
    setTimeout(() => {
      this.isPausing = false
      void this.showNextDialog()
    }, pause)
  }
}

const isHomeFree = () =>
  appRouter().top?.state.path === '/home' && overlayService().getSnapshot().length === 0

const smartDialogManager = single(() => new SmartDialogManager())

export const showQueuedDialog = <Result>(show: () => Promise<Result>, options?: QueueOptions) =>
  smartDialogManager().showQueuedDialog(show, options)
