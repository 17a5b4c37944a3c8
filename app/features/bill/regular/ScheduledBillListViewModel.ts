import { formatPlaceholders } from '../../../../shared/placeholders'
import { ScheduledBillListReply, type ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiDelete, apiGet } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'

const pageSize = 30

/** One's own rules that book bills by themselves. */
export class ScheduledBillListViewModel extends BaseViewModel {
  readonly inProgress = new ObservableList<ScheduledBillModel>()
  readonly finished = new ObservableList<ScheduledBillModel>()
  readonly hasMore = new Observable(true)
  /** Of a page without rules: only an answer tells that there are none. */
  readonly loadState = new Observable<NetLoadState>('loading')
  private nextPage = 1
  private running: Promise<void> | null = null

  override initViewModel(): void {
    this.watchObservables([this.inProgress, this.finished, this.hasMore, this.loadState])
    trackCmgoEvent('Account.Regular.IM')
    trackEvent('manage_timed_bill_show')
    void this.loadScheduledBills()
  }

  get isEmpty(): boolean {
    return this.inProgress.length === 0 && this.finished.length === 0
  }

  /** The next page, unless one is on its way. */
  async loadScheduledBills(): Promise<void> {
    if (this.running || !this.hasMore.value) return
    this.running = this.loadPage(this.nextPage)
    await this.running
  }

  /** The rules shown stay until the first page is there. */
  async reloadScheduledBills(): Promise<void> {
    // A page that was asked for before a change doesn't know of it.
    await this.running
    this.hasMore.value = true
    this.nextPage = 1
    await this.loadScheduledBills()
  }

  /** For a new rule, or for one that there is. */
  async openEditor(id?: number | null): Promise<void> {
    const result = await appRouter().push<{ update: boolean }>('/timer_bill/edit', id)
    if (result?.update) await this.reloadScheduledBills()
  }

  async confirmDeleteScheduledBill(rule: ScheduledBillModel): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确定要删除该条记账吗？',
      confirmText: '确认',
      cancelText: '取消',
      buttons: 'both',
    })
    if (confirmed) await this.deleteScheduledBill(rule)
  }

  private async deleteScheduledBill(rule: ScheduledBillModel): Promise<void> {
    const path = formatPlaceholders('/api/regular/%1', [rule.id ?? 0])
    if (!(await whileLoading(() => apiDelete(path))).isSuccess) return
    for (const list of [this.inProgress, this.finished]) list.removeItem(rule)
  }

  private async loadPage(page: number): Promise<void> {
    const query = { page, page_size: pageSize }
    const reply = (await apiGet('/api/regulars', ScheduledBillListReply, query)).dataOnSuccess
    this.running = null
    this.loadState.value = reply || !this.isEmpty ? 'done' : 'error'
    if (!reply) return
    if (page === 1) {
      this.inProgress.clearList()
      this.finished.clearList()
    }
    this.inProgress.addAllItems(reply.in_progress)
    this.finished.addAllItems(reply.finished)
    this.hasMore.value = reply.has_next
    this.nextPage = page + 1
  }
}
