import { formatDate } from '../../../../shared/dates'
import { bookMonthOfDay } from '../../../../shared/months'
import { PlanTargetModel } from '../../../../shared/records/budget'
import { ReceiptModel } from '../../../../shared/records/receipt'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { BookFollower } from '../../book/BookFollower'
import { spentOfTargets } from '../../budget/budgetFigures'
import { ReceiptSatusType, receiptMood } from './ReceiptSatusType'
import { shareDayBillImage } from './shareDayBillImage'

/** The receipt of one day, today unless told. */
export class DayReceiptViewModel extends BaseViewModel {
  /** None until it has come. */
  readonly receipt = new Observable<ReceiptModel | null>(null)
  readonly mood = new Observable<ReceiptSatusType>(ReceiptSatusType.defaultImg)
  /** The parts of the screen that its picture is made of. */
  readonly headerPart: { current: HTMLDivElement | null } = { current: null }
  readonly bodyPart: { current: HTMLDivElement | null } = { current: null }
  private readonly book = new BookFollower<ReceiptModel>({
    ask: (options) => apiGet('/api/flows/receipt', ReceiptModel, { date: this.day }, options),
    show: (receipt) => void this.showReceipt(receipt),
    forget: () => {
      this.receipt.value = null
      this.mood.value = ReceiptSatusType.defaultImg
    },
  })
  readonly loadState = this.book.loadState

  constructor(readonly day = formatDate(new Date())) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.receipt, this.loadState, this.mood])
    this.keep(this.book.follow())
  }

  loadReceipt(): Promise<boolean> {
    return this.book.load({ isAsked: true })
  }

  saveReceipt(): Promise<void> {
    return shareDayBillImage(this, '下载')
  }

  shareReceipt(): Promise<void> {
    return shareDayBillImage(this, '分享')
  }

  private async showReceipt(receipt: ReceiptModel): Promise<void> {
    this.receipt.value = receipt
    const targets = await this.loadPlanTargets()
    if (this.receipt.valueOrNull !== receipt) return
    const { self_detail, other_detail, total_expense: all } = receipt
    const spent = { self: self_detail.expense ?? 0, ta: other_detail.expense ?? 0, all }
    this.mood.value = receiptMood(this.day, spentOfTargets(targets, spent), targets.expense_target)
  }

  /** What the day's month of the book may cost; nothing when that isn't known. */
  private async loadPlanTargets(): Promise<PlanTargetModel> {
    const { year, month } = bookMonthOfDay(this.day, commonStore().startDay)
    const reply = await apiGet('/api/targets', PlanTargetModel, { year, month })
    return reply.dataOnSuccess ?? PlanTargetModel.fromJson({})
  }
}

/** As a page of its own. */
export class ReceiptCardViewModel extends DayReceiptViewModel {
  override initViewModel(): void {
    trackCmgoEvent('DayBill.IM')
    super.initViewModel()
  }
}
