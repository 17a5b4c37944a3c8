import { formatPlaceholders } from '../../../../shared/placeholders'
import { ScheduledBillListReply, type ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiDelete, apiGet, type RequestOptions } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { BookFollower } from '../../book/BookFollower'
import { BillCategoryDidChangedEvent } from '../../category/events'

const pageSize = 30

/** One's own rules that book bills by themselves. */
export class ScheduledBillListViewModel extends BaseViewModel {
  readonly inProgress = new ObservableList<ScheduledBillModel>()
  readonly finished = new ObservableList<ScheduledBillModel>()
  readonly hasMore = new Observable(true)
  /** Another one each time the list begins anew. */
  private listing = {}
  /** The one whose next page is on its way. */
  private continued: object | null = null
  private readonly rules = new BookFollower<ScheduledBillListReply>({
    ask: (options) => askForPage(1, options),
    show: (reply) => {
      this.forgetRules()
      this.addPage(reply)
    },
    forget: () => this.forgetRules(),
    concerns: () => false,
  })
  readonly loadState = this.rules.loadState

  override initViewModel(): void {
    this.watchObservables([this.inProgress, this.finished, this.hasMore, this.loadState])
    const reload = () => void this.rules.load()
    this.keep(
      this.rules.follow(),
      appEventBus().subscribeEvent(BillCategoryDidChangedEvent, reload, 'ScheduledBillListCategories'),
    )
    trackCmgoEvent('Account.Regular.IM')
    trackEvent('manage_timed_bill_show')
  }

  get isEmpty(): boolean {
    return this.count === 0
  }

  /** The next page, once at a time. */
  async loadScheduledBills(): Promise<void> {
    const { listing } = this
    if (!this.hasMore.value || this.continued === listing) return
    this.continued = listing
    // After a deletion the server's pages have moved up: what follows may stand on the page of the last rule.
    const page = Math.floor(this.count / pageSize) + 1
    const reply = (await askForPage(page)).dataOnSuccess
    if (listing !== this.listing) return
    this.continued = null
    if (reply) this.addPage(reply)
  }

  /** The rules shown stay until the first page is there. */
  reloadScheduledBills(): Promise<boolean> {
    return this.rules.load({ isAsked: true })
  }

  /** For a new rule, or for one that there is. */
  async openEditor(id?: number | null): Promise<void> {
    const result = await appRouter().push<{ update: boolean }>('/timer_bill/edit', id)
    if (result?.update) await this.reloadScheduledBills()
  }

  async confirmDeleteScheduledBill(rule: ScheduledBillModel): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确定要删除该条记账吗？',
      buttons: 'both',
    })
    if (confirmed) await this.deleteScheduledBill(rule)
  }

  private async deleteScheduledBill({ id }: ScheduledBillModel): Promise<void> {
    const path = formatPlaceholders('/api/regular/%1', [id ?? 0])
    // The same name for each try: when the first answer was lost, the second tells that it is done.
    const options = { requestId: `delete-${path}` }
    const reply = await whileLoading(() => apiDelete(path, null, undefined, options))
    if (!reply.isSuccess && reply.code !== 404) return
    // The list may have been loaded anew while the person was asked.
    for (const list of [this.inProgress, this.finished]) {
      const index = list.indexWhere((rule) => rule.id === id)
      if (index >= 0) list.removeItemAt(index)
    }
  }

  private get count(): number {
    return this.inProgress.length + this.finished.length
  }

  private forgetRules(): void {
    this.listing = {}
    this.inProgress.clearList()
    this.finished.clearList()
  }

  private addPage({ in_progress, finished, has_next }: ScheduledBillListReply): void {
    addNewRules(this.inProgress, in_progress)
    addNewRules(this.finished, finished)
    this.hasMore.value = has_next
  }
}

const askForPage = (page: number, options?: RequestOptions) =>
  apiGet('/api/regulars', ScheduledBillListReply, { page, page_size: pageSize }, options)

function addNewRules(list: ObservableList<ScheduledBillModel>, rules: readonly ScheduledBillModel[]): void {
  list.addAllItems(rules.filter(({ id }) => !list.items.some((shown) => shown.id === id)))
}
