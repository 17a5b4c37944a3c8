import { formatDate } from '../../../../shared/dates'
import { PlanTargetModel, ReceiptModel } from '../../../../shared/records/receipt'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { ReceiptSatusType, receiptMood } from './ReceiptSatusType'
import { shareDayBillImage } from './shareDayBillImage'

/** The receipt of one day, today unless told. */
export class DayReceiptViewModel extends BaseViewModel {
  /** None until it has come. */
  readonly receipt = new Observable<ReceiptModel | null>(null)
  readonly hasFailed = new Observable(false)
  readonly mood = new Observable<ReceiptSatusType>(ReceiptSatusType.defaultImg)
  /** The parts of the screen that its picture is made of. */
  readonly headerPart: { current: HTMLDivElement | null } = { current: null }
  readonly bodyPart: { current: HTMLDivElement | null } = { current: null }

  constructor(readonly day = formatDate(new Date())) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.receipt, this.hasFailed, this.mood])
    void this.loadReceipt()
  }

  async loadReceipt(): Promise<void> {
    const receipt = (await apiGet('/api/flows/receipt', ReceiptModel, { date: this.day })).dataOnSuccess
    this.hasFailed.value = !receipt
    if (!receipt) return
    this.receipt.value = receipt
    this.mood.value = receiptMood(this.day, receipt.total_expense, await this.loadPlanTargets())
  }

  saveReceipt(): Promise<void> {
    return shareDayBillImage(this, '下载')
  }

  shareReceipt(): Promise<void> {
    return shareDayBillImage(this, '分享')
  }

  /** What the month may cost; 0 when that isn't known. */
  private async loadPlanTargets(): Promise<number> {
    const [year, month] = this.day.split('-').map(Number)
    const targets = (await apiGet('/api/targets', PlanTargetModel, { year, month })).dataOnSuccess
    return targets?.expense_target ?? 0
  }
}

/** As a page of its own. */
export class ReceiptCardViewModel extends DayReceiptViewModel {
  override initViewModel(): void {
    trackCmgoEvent('DayBill.IM')
    super.initViewModel()
  }
}
