import { formatPlaceholders } from '../../../../shared/placeholders'
import {
  BillFlowModel,
  BillFlowRequest,
  type EmojiTextModel,
  type FlowCommentModel,
  FlowType,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import { generateCompactUuid, type TMMessage, TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { showAssetActionSheet } from '../../asset/showAssetActionSheet'
import { imService } from '../../chat/IMService'
import { HomeMonthBillRefreshEvent } from '../../home/events'
import { noticeIdOfFlow, notificationStore } from '../../notice/notificationStore'
import { confirmDeleteBill } from '../deleteBill'
import { billEditExtra } from '../entry/billEditArguments'
import {
  AddEmojiEvent,
  BillChangeEvent,
  DismissBillCommentRemindEvent,
  UpdateNewCommentsStatusEvent,
} from '../events'
import { billEmojiService } from '../talk/BillEmojiService'
import { BubbleFrom } from '../talk/BubbleFrom'
import { deleteFlowComment, openCommentInput, postFlowComment } from '../talk/flowComments'
import type { BillDetailArguments } from './billDetailArguments'

const fromReminder = '首页评论提醒'

/** One bill and what partners say about it. */
export class BillDetailViewModel extends BaseViewModel {
  /** None until it is loaded, when the page was opened by its address. */
  readonly bill: Observable<BillFlowModel | null>
  readonly isMissing = new Observable(false)
  readonly emojiChoices = new ObservableList<EmojiTextModel>()
  /** Counts the loads: a late answer must not bring an older state back. */
  private loads = 0
  /** Without a connection it stays unread; it is not tried again and again. */
  private readNotice: number | null = null

  constructor(private readonly given: BillDetailArguments) {
    super()
    this.bill = new Observable(given.item ? this.withTime(given.item) : null)
  }

  override initViewModel(): void {
    const { id, source = '', isAutoShowKeyboard } = this.given
    this.watchObservables([this.bill, this.isMissing, this.emojiChoices])
    trackCmgoEvent('LSXQ.IM')
    if (source) trackEvent('bill_flow_show', { from: source })
    if (isAutoShowKeyboard) this.showFlowCommentInput()
    appEventBus().fireEvent(new DismissBillCommentRemindEvent())
    if (!this.bill.hasValue) void this.fetchBillDetail()
    const readNotices = () => void this.refreshBillCommentsStatus()
    this.keep(
      notificationStore().listen(readNotices),
      imService().addMessageHandler(
        (message) => this.onBillStateMessage(message),
        // The same bill may be open twice, the second time from a notice.
        `bill_select_transaction_vm_${id}_${generateCompactUuid()}`,
      ),
    )
    readNotices()
    void this.loadReactionEmojiChoices()
  }

  /** The shown bill stays when it can't be loaded. Others who show it are told, also when the page has closed. */
  async fetchBillDetail(): Promise<void> {
    this.loads += 1
    const asked = this.loads
    const path = formatPlaceholders('/api/flows/%1', [this.given.id])
    const bill = (await apiGet(path, BillFlowModel)).dataOnSuccess
    if (asked !== this.loads) return
    this.isMissing.value = !bill && !this.bill.hasValue
    if (!bill) return
    const shown = this.withTime(bill)
    this.bill.value = shown
    void this.given.editSuccessCallback?.(BillFlowRequest.fromFlow(shown))
    appEventBus().fireEvent(new HomeMonthBillRefreshEvent())
  }

  showBillDetailActions(): void {
    const bill = this.bill.valueOrNull
    if (!bill) return
    showAssetActionSheet({
      onEdit: () => this.editBillFromDetail(bill),
      onDelete: () => confirmDeleteBill(bill, () => this.onDeleted()),
      showEdit: flowTypeFromValue(bill.flow_type) !== FlowType.store,
    })
  }

  showFlowCommentInput(): void {
    openCommentInput((text) => this.postFlowComment(text))
  }

  async confirmDeleteFlowComment({ id }: FlowCommentModel): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确定要删除该条评论吗？',
      confirmText: '确定完成',
      cancelText: '取消',
      buttons: 'both',
    })
    if (!confirmed || !(await deleteFlowComment(this.given.id, id))) return
    await this.fetchBillDetail()
  }

  /** The reaction bar sends it, as it does with those picked there. */
  pickEmoji(emoji: string): void {
    appEventBus().fireEvent(new AddEmojiEvent(emoji, this.given.id, BubbleFrom.detail))
  }

  openPhotos(initIndex: number): void {
    const list = this.bill.value.images.map((source, index) => ({ source, tag: `image_${index}` }))
    void appRouter().push('/photo_preview', { list, initIndex })
  }

  private async editBillFromDetail(bill: BillFlowModel): Promise<void> {
    trackEvent('manage_manual_show', { from: '编辑' })
    await appRouter().push('/bill', billEditExtra(bill))
    await this.fetchBillDetail()
  }

  private async postFlowComment(text: string): Promise<void> {
    const from = this.given.source === fromReminder ? BubbleFrom.homeRemindCard : BubbleFrom.detail
    if (!(await postFlowComment(this.given.id, text, from.value))) return
    await this.fetchBillDetail()
    appEventBus().fireEvent(new BillChangeEvent())
  }

  private onDeleted(): void {
    appRouter().popPageOf(this)
    this.given.deleteSuccessCallback?.()
    appEventBus().fireEvent(new BillChangeEvent())
  }

  private onBillStateMessage({ type }: TMMessage): void {
    if (type === TMMessageBodyType.billState) void this.fetchBillDetail()
  }

  /** What this page shows is no news any more; loading the bill tells the server so. */
  private async refreshBillCommentsStatus(): Promise<void> {
    const notice = noticeIdOfFlow(notificationStore().items, this.given.id)
    if (notice === null || notice === this.readNotice) return
    this.readNotice = notice
    await this.fetchBillDetail()
    appEventBus().fireEvent(new UpdateNewCommentsStatusEvent())
  }

  private async loadReactionEmojiChoices(): Promise<void> {
    this.emojiChoices.replaceObservableList(await billEmojiService().fetchReactionEmojis())
  }

  /** A bill without a time keeps the one it was opened with. */
  private withTime(bill: BillFlowModel): BillFlowModel {
    const openedTime = this.given.item?.flow_time || this.given.date
    return { ...bill, flow_time: bill.flow_time || openedTime }
  }
}
