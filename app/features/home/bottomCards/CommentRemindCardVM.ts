import { formatPlaceholders } from '../../../../shared/placeholders'
import { BillFlowModel, type EmojiTextModel, HomeFlowCard } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { amountText } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { billStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { replyOwner } from '../../../net/NetHostAdapter'
import { runWithDelayedLoading, whileLoading } from '../../../ui/loading'
import { speak } from '../../../ui/speak'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { billIsGone, fromReminder, openBillDetail } from '../../bill/detail/openBillDetail'
import { BottomCardAddEmojiEvent, DismissBillCommentRemindEvent } from '../../bill/events'
import { billEmojiService } from '../../bill/talk/BillEmojiService'
import { trackHomeCardClick } from '../../bill/talk/trackHomeCardClick'
import { BookFollower } from '../../book/BookFollower'
import { HomeMonthBillRefreshEvent, WidgetVisibilityEvent } from '../events'

const loadingShownAfter = 1000
/** As long as the card takes to come. */
const leaveTime = 300

/** A bill of the partner that waits for a word: one a day, unless the server wants more. */
export class CommentRemindCardVM extends BaseViewModel {
  readonly card = new Observable<HomeFlowCard | null>(null)
  /** The card shows once its bill is there. */
  readonly bill = new Observable<BillFlowModel | null>(null)
  readonly isLeaving = new Observable(false)
  emojiChoices: readonly EmojiTextModel[] = []
  private leaveTimer: ReturnType<typeof setTimeout> | undefined
  private readonly follower = new BookFollower<BillFlowModel>({
    question: () => this.path,
    ask: (options) => this.fetchRemindBill(options),
    show: (bill) => this.showBill(bill),
    forget: () => void this.loadHomeFlowCard(),
  })

  override initViewModel(): void {
    this.watchObservables([this.card, this.bill, this.isLeaving])
    this.keep(
      this.follower.follow(),
      () => clearTimeout(this.leaveTimer),
      this.bill.subscribe(() =>
        appEventBus().fireEvent(new WidgetVisibilityEvent('comment_remind', this.bill.hasValue)),
      ),
      appEventBus().subscribeEvent(
        DismissBillCommentRemindEvent,
        () => this.dismissCommentRemind(),
        'HomeCommentRemindWidgetDismissBillCommentRemindEvent',
      ),
    )
    void this.loadHomeFlowCard()
  }

  /** Each card that comes counts as one of today's, whether it still shows or not. */
  async loadHomeFlowCard(): Promise<void> {
    this.forgetCard()
    if (!userService().hasRealPartner()) return
    const owner = replyOwner()
    const emojiChoices = await billEmojiService().pickReactionEmojis()
    const store = billStore()
    setStoreValue(getOnlineConfig('home_flow_card_times', 1), store.commentRemindLimit, store)
    const reply = await apiGet('/api/flow/card', HomeFlowCard)
    if (!reply.dataOnSuccess) getLogger('AppLog').info(`load billCardInfoerror: ${reply.msg}`)
    const card = reply.dataOnSuccess
    if (!card?.flow_id || owner !== replyOwner()) return
    if (card.flow_id === getStoreValue(0, store.commentRemindDismissed, store)) return
    store.commentRemindShows.countUp()
    if (store.commentRemindShows.today > getStoreValue(1, store.commentRemindLimit, store)) return
    this.emojiChoices = emojiChoices
    this.card.value = card
    await runWithDelayedLoading(loadingShownAfter, () => this.follower.load())
  }

  /** The reactions may have changed. */
  reloadBill(): void {
    void this.follower.load()
  }

  /** The reaction bar sends it. */
  pickEmoji(emoji: string): void {
    trackHomeCardClick('emoji')
    appEventBus().fireEvent(new BottomCardAddEmojiEvent(emoji, this.card.value.flow_id))
  }

  onReactionChanged(bill: BillFlowModel): void {
    if (this.bill.valueOrNull?.id === bill.id) this.bill.value = bill
    appEventBus().fireEvent(new HomeMonthBillRefreshEvent())
  }

  async openCommentRemindFlow(): Promise<void> {
    trackHomeCardClick('去评论')
    trackEvent('home_bottomcard_ck', { content: '流水评论' })
    const reply = await whileLoading(() => this.fetchRemindBill({ isAsked: true }))
    const item = reply.dataOnSuccess
    if (item)
      await openBillDetail({ date: item.datetime, item, source: fromReminder, isAutoShowKeyboard: true })
    else if (reply.code === 404 && !reply.msg) showToast(billIsGone)
  }

  dismissCommentRemind(): void {
    const card = this.card.valueOrNull
    if (!card || this.isLeaving.value) return
    setStoreValue(card.flow_id, billStore().commentRemindDismissed, billStore())
    this.isLeaving.value = true
    this.leaveTimer = setTimeout(() => this.forgetCard(), leaveTime)
  }

  private get path(): string | null {
    const card = this.card.valueOrNull
    return card && formatPlaceholders('/api/flows/%1', [card.flow_id])
  }

  /** A glance: what the partner wrote about the bill stays new until somebody opens it. */
  private async fetchRemindBill(options: { isAsked: boolean }) {
    const reply = await apiGet(this.path ?? '', BillFlowModel, { glance: 1 }, options)
    if (reply.code === 404) this.dismissCommentRemind()
    return reply
  }

  private showBill(bill: BillFlowModel): void {
    if (!this.bill.hasValue) {
      trackEvent('home_bottomcard_show', { content: '流水评论' })
      trackEvent('notice_home_card_show')
      speak(`${this.card.value.title} ${bill.amount_type} ${amountText(bill.amount)}`)
    }
    this.bill.value = bill
  }

  private forgetCard(): void {
    clearTimeout(this.leaveTimer)
    this.card.value = null
    this.bill.value = null
    this.isLeaving.value = false
  }
}
