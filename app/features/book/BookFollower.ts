import { generateCompactUuid, type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { Debouncer } from '../../core/Debouncer'
import { Observable } from '../../core/Observable'
import { today } from '../../host/today'
import type { ApiResponse } from '../../net/ApiResponse'
import { Retry } from '../../net/Retry'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { BillChangeEvent } from '../bill/events'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { ChangeCurrencyEvent } from './events'

interface Load {
  /** Without waiting for the end of a burst of changes. */
  now?: boolean
  /** Somebody waits for it, and hears of it when it fails. */
  isAsked?: boolean
}

interface Followed<Data> {
  ask(options: { isAsked: boolean }): Promise<ApiResponse<Data>>
  show(data: Data): void
  /** There is no answer to show. Another try follows, unless the server has refused. */
  fail?(): void
  /** The server has it no longer, although the page is still open. It may say why. */
  gone?(why: string): void
  /** Another book has begun, or none: nothing of the former one may show. null for what belongs to no book. */
  forget: (() => void) | null
  /** What is asked about just now, such as a month: an answer about anything else comes too late. Nothing while null. */
  question?(): string | null
  /** Whether a message of the server tells of a change; without it every word about bills does. */
  concerns?(message: TMMessage): boolean
  /** False for what no bill changes, here or there. */
  followsBills?: boolean
  /** A burst of changes is one load. The first load waits for no change. */
  isDebounced?: boolean
}

const { billState, saveChange } = TMMessageBodyType
const isAboutBills = ({ type }: TMMessage) => type === billState || type === saveChange

const bookId = () => userStore().readMatchInfo()?.id ?? 0

/**
 * Keeps what a page shows of the book true. It is loaded when the page opens, after each change here or on the partner's
 * phone, when the connection is back, and when another day begins; a load that fails is tried again. The newest answer wins, and one that was
 * kept for times without a server never takes the place of newer data. What belongs to one person, such as earnings, is
 * followed in the same way.
 *
 *   private readonly bill = new BookFollower({ ask: () => apiGet(path, BillFlowModel), show: …, forget: … })
 *   this.keep(this.bill.follow())
 */
export class BookFollower<Data> {
  /** A page is only called empty once it has been loaded, and what has come stays when a later load fails. */
  readonly loadState: Observable<NetLoadState>
  private readonly debouncer = new Debouncer()
  private waiting: ((isLoaded: boolean) => void)[] = []
  private isAsked = false
  private readonly retry = new Retry(() => this.load())
  private isFollowing = false
  private isFirst: boolean
  /** Its page may close only with the one above: until then nobody hears of it again, unless somebody asks. */
  private isGone = false
  private book = bookId()
  private readonly order = new AnswerOrder()
  /** To which question the server's own answer shows; none while it is one that was kept. */
  private answered: { question: string | null | undefined } | null

  /** `given` says that the page was opened with data from the server: nothing that was kept may replace them. */
  constructor(
    private readonly followed: Followed<Data>,
    given = false,
  ) {
    this.isFirst = !given
    this.answered = given ? { question: followed.question?.() } : null
    this.loadState = new Observable<NetLoadState>(given ? 'done' : 'loading')
  }

  /** Loads now and from then on. The returned function ends it. */
  follow(): () => void {
    this.isFollowing = true
    const load = () => void this.load()
    const { followsBills = true, concerns = (message) => followsBills && isAboutBills(message) } =
      this.followed
    const key = `book_${generateCompactUuid()}`
    const bus = appEventBus()
    const ends = [
      bus.subscribeEvent(
        BillChangeEvent,
        ({ change }) => (followsBills || change.mayBeAnything) && load(),
        `${key}BillChange`,
      ),
      bus.subscribeEvent(LiveStreamOpenedEvent, load, `${key}LiveStreamOpened`),
      // Both stand among the bills.
      bus.subscribeEvent(UserInfoChangedEvent, load, `${key}UserState`),
      bus.subscribeEvent(ChangeCurrencyEvent, load, `${key}Currency`),
      today.subscribe(load),
      bus.subscribeEvent(MatchStateEvent, () => this.lookAtBook(), `${key}Match`),
      bus.subscribeEvent(UserProfileRefreshedEvent, () => this.lookAtBook(), `${key}RefreshUserInfo`),
      imService().addMessageHandler((message) => {
        if (concerns(message)) load()
      }, key),
    ]
    load()
    return () => {
      this.isFollowing = false
      this.retry.stop()
      this.debouncer.cancelDebounce()
      for (const done of this.waiting.splice(0)) done(false)
      for (const end of ends) end()
    }
  }

  /** True once the server has answered. */
  load({ now = !this.followed.isDebounced || this.isFirst, isAsked = false }: Load = {}): Promise<boolean> {
    this.isAsked ||= isAsked
    if (isAsked && this.loadState.value === 'error') this.loadState.value = 'loading'
    if (now) return this.loadNow()
    return new Promise((done) => {
      this.waiting.push(done)
      this.debouncer.debounce(async () => {
        const waiting = this.waiting.splice(0)
        const isLoaded = await this.loadNow()
        for (const end of waiting) end(isLoaded)
      })
    })
  }

  /** What this phone has saved shows before the next load. Answers that were asked for earlier don't take it away. */
  showSaved(data: Data): void {
    this.order.ask().take()
    this.answered = { question: this.followed.question?.() }
    this.followed.show(data)
  }

  private async loadNow(): Promise<boolean> {
    this.retry.stop()
    const { book, isAsked } = this
    const question = this.followed.question?.()
    if (question === null || (this.isGone && !isAsked)) return false
    this.isFirst = false
    this.isAsked = false
    const answer = this.order.ask()
    const reply = await this.followed.ask({ isAsked })
    const isLate = answer.isLate() || book !== this.book || question !== this.followed.question?.()
    if (!this.isFollowing || isLate) return false
    const isFresh = reply.isSuccess && !reply.isKept
    const data = reply.dataOnSuccess
    const isAnswered = this.answered !== null && this.answered.question === question
    if (data !== null && (isFresh || !isAnswered)) {
      answer.take()
      this.answered = isFresh ? { question } : null
      this.isGone = false
      this.followed.show(data)
      this.loadState.value = 'done'
    } else {
      if (this.loadState.value === 'loading') this.loadState.value = 'error'
      this.followed.fail?.()
      if (reply.code === 404 && this.followed.gone) {
        this.isGone = true
        this.followed.gone(reply.msg)
      }
    }
    this.retry.heed(reply)
    return isFresh
  }

  private lookAtBook(): void {
    if (bookId() === this.book) return
    this.book = bookId()
    this.answered = null
    this.isGone = false
    if (this.followed.forget) this.loadState.value = 'loading'
    this.followed.forget?.()
    // The page may have closed.
    if (this.isFollowing) void this.load()
  }
}
