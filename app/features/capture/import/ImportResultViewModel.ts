import type { BillFlowModel, BillFlowRequest } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { initWithLocation, lastLocationJson } from '../../../host/lastLocation'
import { apiPost } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BillChangeEvent } from '../../bill/events'
import { ButlerAnimationQueue } from '../../butler/figure/ButlerAnimationQueue'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { BottomNavigatorType } from '../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../home/events'
import { flowListToJson } from '../unsavedBills'
import { importScope } from './ImportResultHolder'
import { importedBillToRequest, importedDays, regroupImportedBills, sumsOf } from './importedBills'
import { trackImportBillResult } from './trackImport'
import { checksOf, FoundBills } from './unsavedImport'

/** The bills of a file: nothing is saved before they were looked at. */
export class ImportResultViewModel extends BaseViewModel {
  private readonly holder = this.share(importScope)
  private readonly found = this.holder.found ?? FoundBills.fromJson({})
  private readonly checks = checksOf(this.found)
  readonly summary = new Observable(this.found.summary)
  readonly days = new Observable(importedDays(null, null))
  readonly butler = new ButlerAnimationQueue('账单导入列表')
  /** All tries to save them are told from one place. */
  private place: ReturnType<typeof lastLocationJson> | null = null
  private isImporting = false

  override initViewModel(): void {
    trackCmgoEvent('Bill.Import.Select.IM')
    this.watchObservables([this.summary, this.days])
    this.keep(
      initWithLocation(),
      this.checks.bills.subscribe(() => this.show()),
    )
    const found = importedDays(this.found.summary, userService().getUserInfo()?.id ?? null)
    const takeUp = () => this.checks.takeUp(found.flatMap(({ list }) => list ?? []))
    if (this.checks.isBegun) void whileLoading(takeUp)
    else void takeUp().then(() => this.checks.keep())
  }

  override onSystemBack(): boolean {
    void this.confirmCancelImport()
    return true
  }

  get isAnySelected(): boolean {
    return this.bills.some(({ isSelected }) => isSelected)
  }

  get areAllSelected(): boolean {
    return this.bills.every(({ isSelected }) => isSelected)
  }

  selectBill(bill: BillFlowModel, isSelected: boolean): void {
    this.checks.pick([bill], isSelected)
    this.safeNotifyListeners()
  }

  toggleSelectAll(): void {
    this.checks.pick(this.bills, !this.areAllSelected)
    this.safeNotifyListeners()
  }

  updateImportedBill(edited: BillFlowRequest): void {
    void this.checks.correct(edited)
    trackImportBillResult('编辑', this.found.sourceName)
  }

  async importSelectedBills(): Promise<void> {
    if (!this.isAnySelected) return showToast('请选择要导入的账单')
    if (this.isImporting) return
    if (this.checks.isGone) return this.checks.leaveGone(this)
    this.isImporting = true
    const { sourceName } = this.found
    trackImportBillResult('点击导入', sourceName)
    this.place ??= lastLocationJson()
    const selected = this.bills.filter(({ isSelected }) => isSelected).map(importedBillToRequest)
    const { requestId } = this.checks
    const reply = await whileLoading(() =>
      apiPost('/api/flows/import/batch', { ...flowListToJson(selected), ...this.place }, null, { requestId }),
    )
    this.isImporting = false
    if (!reply.isSuccess) return showToast('失败了,再试一次吧')
    this.checks.forget()
    showToast('导入成功')
    trackCmgoEvent('Bill.Import.SUC')
    trackImportBillResult('导入成功', sourceName)
    appEventBus().fireEvent(new BillChangeEvent())
    if (!this.disposed) await this.leave()
    maybeShowRatingPrompt()
  }

  async confirmCancelImport(): Promise<void> {
    const isConfirmed = await showCustomMessageDialog({
      title: '确认取消导入？',
      content: '确认将本次上传的账单文件取消导入为流水',
      buttons: 'both',
    })
    if (!isConfirmed) return
    this.checks.forget()
    appRouter().popPageOf(this)
    trackImportBillResult('取消导入', this.found.sourceName)
  }

  private async leave(): Promise<void> {
    if (this.holder.hasNextFile) return appRouter().popPageOf(this)
    await appRouter().go('/home')
    appEventBus().fireEvent(new SwitchHomeTabEvent(BottomNavigatorType.home))
  }

  private show(): void {
    this.days.value = regroupImportedBills(this.bills)
    this.summary.value = { ...this.summary.value, ...sumsOf(this.bills) }
  }

  private get bills(): readonly BillFlowModel[] {
    return this.checks.bills.value
  }
}
