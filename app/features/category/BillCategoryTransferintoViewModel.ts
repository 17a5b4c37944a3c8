import { isJsonObject } from '../../../shared/json'
import type { BillCategoryModel } from '../../../shared/records/category'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'

export interface TransferIntoExtra {
  candidates: readonly BillCategoryModel[]
  /** True when the bills have moved: the page closes then. */
  onConfirm(target: BillCategoryModel): Promise<boolean>
}

const isTransfer = (extra: unknown): extra is TransferIntoExtra =>
  isJsonObject(extra) && Array.isArray(extra.candidates) && typeof extra.onConfirm === 'function'

/** Chooses the category that takes over the bills of a deleted one. */
export class BillCategoryTransferintoViewModel extends BaseViewModel {
  readonly chosen = new Observable<BillCategoryModel | null>(null)
  readonly candidates: readonly BillCategoryModel[]
  private readonly transfer: TransferIntoExtra | null

  constructor(extra: unknown) {
    super()
    this.transfer = isTransfer(extra) ? extra : null
    this.candidates = this.transfer?.candidates ?? []
  }

  override initViewModel(): void {
    this.watchObservables([this.chosen])
  }

  async confirm(): Promise<void> {
    const target = this.chosen.valueOrNull
    if (!target) return showToast('选择转移类别')
    if (await this.transfer?.onConfirm(target)) appRouter().popPageOf(this, true)
  }
}
