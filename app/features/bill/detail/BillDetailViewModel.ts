import { formatPlaceholders } from '../../../../shared/placeholders'
import {
  BillFlowModel,
  BillFlowRequest,
  type EmojiTextModel,
  type FlowCommentModel,
  FlowType,
  flowTypeFromValue,
  isAssetEntry,
} from '../../../../shared/records/bill'
import { generateCompactUuid, TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { dismissToast, showToast } from '../../../ui/toast'
import { BookFollower } from '../../book/BookFollower'
import { imService } from '../../chat/IMService'
import { HomeMonthBillRefreshEvent } from '../../home/events'
import { noticeIdOfFlow, notificationStore } from '../../notice/notificationStore'
import { confirmDeleteBill, confirmTakingOffAccount } from '../deleteBill'
import { billEditExtra } from '../entry/billEditArguments'
import { trackManageManualShow } from '../entry/trackManageManualShow'
import {
  AddEmojiEvent,
  BillChangeEvent,
  DismissBillCommentRemindEvent,
  HomeBillRefreshEvent,
  UpdateNewCommentsStatusEvent,
} from '../events'
import { billEmojiService } from '../talk/BillEmojiService'
import { BubbleFrom } from '../talk/BubbleFrom'
import { deleteFlowComment, openCommentInput, postFlowComment } from '../talk/flowComments'
import { type BillDetailArguments, billIsGone, fromAccount, fromReminder } from './openBillDetail'

/** One bill and what partners say about it. */
export class BillDetailViewModel extends BaseViewModel {
  /** None until it is loaded, when the page was opened by its address. */
  readonly bill: Observable<BillFlowModel | null>
  readonly emojiChoices = new ObservableList<EmojiTextModel>()
  readonly loadState: Observable<NetLoadState>
  private readonly follower: BookFollower<BillFlowModel>
  private readNotice: number | null = null

  constructor(private readonly given: BillDetailArguments) {
    super()
    this.bill = new Observable(given.item ? this.withTime(given.item) : null)
    const path = formatPlaceholders('/api/flows/%1', [given.id])
    this.follower = new BookFollower(
      {
        ask: (options) => apiGet(path, BillFlowModel, undefined, options),
        show: (bill) => {
          void this.applyBillDetail(bill)
          // Names and currency may be new around the same bill.
          this.safeNotifyListeners()
        },
        forget: () => {
          closeGonePage(this)
          // It is still there when another page lies above it.
          this.bill.value = null
        },
        // Opened by its address alone, the page itself says so.
        gone: (why) => {
          if (!this.bill.hasValue) return
          const bill = this.bill.value
          closeGonePage(this, why || billIsGone)
          if (!why || given.source !== fromAccount) return
          // The question says the same.
          dismissToast()
          void confirmTakingOffAccount(bill)
        },
        concerns: ({ type }) => type === TMMessageBodyType.billState,
      },
      given.item !== undefined,
    )
    this.loadState = this.follower.loadState
  }

  override initViewModel(): void {
    const { source = '', isAutoShowKeyboard } = this.given
    this.watchObservables([this.bill, this.loadState, this.emojiChoices])
    trackCmgoEvent('LSXQ.IM')
    if (source) trackEvent('bill_flow_show', { from: source })
    if (isAutoShowKeyboard) this.showFlowCommentInput()
    appEventBus().fireEvent(new DismissBillCommentRemindEvent())
    const readNotices = () => void this.refreshBillCommentsStatus()
    const key = `bill_select_transaction_vm_${this.given.id}_${generateCompactUuid()}`
    this.keep(
      // Both before the follower asks anew.
      appEventBus().subscribeEvent(
        BillChangeEvent,
        ({ change: { saved } }) => saved?.id === this.given.id && this.follower.showSaved(saved),
        key,
      ),
      // The same bill may be open twice, the second time from a notice.
      imService().addMessageHandler((message) => {
        const { flow_id } = message.bodyOf('billState') ?? {}
        if (flow_id !== undefined) appEventBus().fireEvent(new HomeBillRefreshEvent(flow_id))
      }, key),
      this.follower.follow(),
      notificationStore().listen(readNotices),
    )
    readNotices()
    void this.loadReactionEmojiChoices()
  }

  /** The shown bill stays when it can't be loaded. */
  async fetchBillDetail({ isAsked = false } = {}): Promise<void> {
    await this.follower.load({ isAsked })
    // Whoever has left already looks at the home page.
    if (this.disposed) appEventBus().fireEvent(new HomeMonthBillRefreshEvent())
  }

  /** As it was just loaded. Others who show the bill are told each time. */
  async applyBillDetail(loaded: BillFlowModel): Promise<void> {
    const bill = this.withTime(loaded)
    this.bill.value = bill
    await this.given.editSuccessCallback?.(BillFlowRequest.fromFlow(bill))
    appEventBus().fireEvent(new HomeMonthBillRefreshEvent())
  }

  async showBillDetailActions(): Promise<void> {
    const bill = this.bill.valueOrNull
    if (!bill) return
    const { showAssetActionSheet } = await import('../../../ui/sheets/showAssetActionSheet')
    showAssetActionSheet({
      // As it is then: the partner may change it while the sheet is open.
      onEdit: () => this.editBillFromDetail(this.bill.value),
      onDelete: () => confirmDeleteBill(bill, () => this.onDeleted()),
      showEdit: flowTypeFromValue(bill.flow_type) !== FlowType.store && !isAssetEntry(bill),
    })
  }

  showFlowCommentInput(): void {
    const comments = this.bill.valueOrNull?.comments ?? []
    openCommentInput({ id: this.given.id, comments }, (text) => this.postFlowComment(text))
  }

  async confirmDeleteFlowComment({ id }: FlowCommentModel): Promise<void> {
    const { showCustomMessageDialog } = await import('../../../ui/dialogs/CustomMessageDialog')
    const confirmed = await showCustomMessageDialog({
      title: '确定要删除该条评论吗？',
      confirmText: '确定完成',
      buttons: 'both',
    })
    if (!confirmed || !(await deleteFlowComment(this.given.id, id))) return
    await this.fetchBillDetail()
  }

  /** The reaction bar sends it, as it does with those picked there. */
  pickEmoji(emoji: string): void {
    appEventBus().fireEvent(new AddEmojiEvent(false, emoji, this.given.id, BubbleFrom.detail))
  }

  openPhotos(initIndex: number): void {
    const list = this.bill.value.images.map((source, index) => ({ source, tag: `image_${index}` }))
    void appRouter().push('/photo_preview', { list, initIndex })
  }

  private async editBillFromDetail(bill: BillFlowModel): Promise<void> {
    if (flowTypeFromValue(bill.flow_type) === FlowType.store) return showToast('暂不支持编辑攒钱记录')
    trackManageManualShow('编辑')
    const { editSuccessCallback } = this.given
    const extra = { ...billEditExtra(bill), needPop: editSuccessCallback !== undefined }
    const edited = await appRouter().push<BillFlowRequest>('/bill', extra)
    await this.fetchBillDetail()
    if (edited) void editSuccessCallback?.(edited)
  }

  private async postFlowComment(text: string): Promise<void> {
    const from = this.given.source === fromReminder ? BubbleFrom.homeRemindCard : BubbleFrom.detail
    const tellOthers = async () => {
      await this.fetchBillDetail()
      appEventBus().fireEvent(new BillChangeEvent())
    }
    const isSent = await postFlowComment(this.given.id, text, from.value, tellOthers)
    // Perhaps there is no such bill any more.
    if (!isSent) await this.follower.load()
  }

  private onDeleted(): void {
    appRouter().popPageOf(this)
    this.given.deleteSuccessCallback?.()
  }

  /** What this page shows is no news any more; loading the bill tells the server so. */
  private async refreshBillCommentsStatus(): Promise<void> {
    const notice = noticeIdOfFlow(notificationStore().items, this.given.id)
    if (!notice || notice === this.readNotice) return
    this.readNotice = notice
    // Whoever has left the page has read it all the same.
    if ((await this.follower.load()) || this.disposed)
      appEventBus().fireEvent(new UpdateNewCommentsStatusEvent())
    else this.readNotice = null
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
