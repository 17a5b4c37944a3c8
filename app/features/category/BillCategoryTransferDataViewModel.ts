import { jsonMapOf, readJsonInt } from '../../../shared/json'
import {
  type BillFlowModel,
  type DailyFlowGroupModel,
  FlowType,
  flowTypeFromValue,
} from '../../../shared/records/bill'
import { TransferType } from '../../../shared/records/billChoices'
import { DailyFlowGroupListModel } from '../../../shared/records/billLists'
import { type BillCategoryModel, categoryListForType } from '../../../shared/records/category'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { ApiResponse } from '../../net/ApiResponse'
import { apiGet } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { BookFollower } from '../book/BookFollower'
import { billCategoryRepository } from './BillCategoryRepository'
import type { TransferIntoExtra } from './BillCategoryTransferintoViewModel'
import { BillCategoryDidChangedEvent } from './events'

const pageSize = 500

/** Chooses which bills of a category survive its deletion. */
export class BillCategoryTransferDataViewModel extends BaseViewModel {
  readonly days = new Observable<readonly DailyFlowGroupModel[]>([])
  /** All of the category's bills, whatever is still added to them. */
  readonly selectAll = new Observable(false)
  readonly selectedFlowIds = new Observable<ReadonlySet<number>>(new Set())
  private readonly typeId: number
  private readonly repository = billCategoryRepository()
  /** Here, and not by the partner. */
  private isDeleting = false
  private readonly flows = new BookFollower<readonly DailyFlowGroupModel[]>({
    ask: (options) => loadCategoryFlows(this.typeId, options),
    show: (days) => this.show(days),
    forget: () => {
      this.show([])
      closeGonePage(this)
    },
  })
  readonly loadState = this.flows.loadState

  constructor(extra: unknown) {
    super()
    this.typeId = readJsonInt(jsonMapOf(extra), 'typeId')
  }

  override initViewModel(): void {
    this.watchObservables([this.days, this.loadState, this.selectAll, this.selectedFlowIds])
    this.keep(
      this.flows.follow(),
      appEventBus().subscribeEvent(
        BillCategoryDidChangedEvent,
        () => this.leaveDeletedCategory(),
        generateCompactUuid(),
      ),
    )
  }

  retry(): Promise<boolean> {
    return this.flows.load({ isAsked: true })
  }

  toggleSelectAll(): void {
    this.selectAll.value = !this.selectAll.value
    this.selectedFlowIds.value = new Set(this.selectAll.value ? idsOf(this.days.value) : [])
  }

  setFlowSelected({ id }: BillFlowModel, isSelected: boolean): void {
    const ids = new Set(this.selectedFlowIds.value)
    if (isSelected) ids.add(id)
    else ids.delete(id)
    this.selectedFlowIds.value = ids
    if (!isSelected) this.selectAll.value = false
  }

  async submitTransferSelection(): Promise<void> {
    await runWithDelayedLoading(briefWait, () => this.repository.fetchCategoryConfig())
    const first = this.days.value[0]?.list?.[0]
    if (!first || this.selectedFlowIds.value.size === 0) return showToast('请选择要转移的数据')
    const candidates = this.transferTargets(flowTypeFromValue(first.flow_type))
    const extra: TransferIntoExtra = { candidates, onConfirm: (target) => this.transferToCategory(target) }
    const isDone = await appRouter().push<boolean>('/bill/bill_category_transferinto_page', extra)
    if (isDone) appRouter().popPageOf(this)
  }

  /** Only what is spent or earned has categories. */
  private transferTargets(type: FlowType): BillCategoryModel[] {
    if (type !== FlowType.expense && type !== FlowType.income) return []
    const { active, in_active } = categoryListForType(this.repository.categoryConfig, type)
    return [...active, ...in_active].filter(({ id }) => id !== this.typeId)
  }

  private async transferToCategory({ id }: BillCategoryModel): Promise<boolean> {
    const type = this.selectAll.value ? TransferType.transferAll : TransferType.transferPart
    const transferIds = [...this.selectedFlowIds.value]
    this.isDeleting = true
    const transfer = { toTypeId: id, transferIds }
    const isDone = await this.repository.deleteCategoryWithTransfer(type, this.typeId, transfer)
    this.isDeleting = false
    return isDone
  }

  private leaveDeletedCategory(): void {
    const { expense, income } = this.repository.categoryConfig
    const all = [expense, income].flatMap(({ active, in_active }) => [...active, ...in_active])
    if (!this.isDeleting && !all.some(({ id }) => id === this.typeId)) closeGonePage(this, '该类目已被删除')
  }

  /** What isn't chosen will be deleted. A bill that the partner adds meanwhile is chosen, so that none is lost unseen. */
  private show(days: readonly DailyFlowGroupModel[]): void {
    const known = new Set(idsOf(this.days.value))
    const isFirst = this.loadState.value !== 'done'
    const chosen = this.selectedFlowIds.value
    const isChosen = (id: number) => (known.has(id) ? chosen.has(id) : this.selectAll.value || !isFirst)
    this.selectedFlowIds.value = new Set(idsOf(days).filter(isChosen))
    this.days.value = days
  }
}

const idsOf = (days: readonly DailyFlowGroupModel[]) =>
  days.flatMap(({ list }) => (list ?? []).map(({ id }) => id))

/** All of them, page by page: what nobody has seen mustn't be deleted. */
async function loadCategoryFlows(
  type: number,
  options: { isAsked: boolean },
): Promise<ApiResponse<readonly DailyFlowGroupModel[]>> {
  const days: DailyFlowGroupModel[] = []
  for (let lastID = 0, isKept = false; ; ) {
    const query = { type, lastID, limit: pageSize }
    const reply = await apiGet('/api/flows/v2', DailyFlowGroupListModel, query, options)
    const page = reply.dataOnSuccess?.list
    if (!page) return new ApiResponse<readonly DailyFlowGroupModel[]>(reply.code, null, reply.msg)
    isKept ||= reply.isKept
    for (const day of page) addDay(days, day)
    const ids = idsOf(page)
    if (ids.length < pageSize) return new ApiResponse(reply.code, days, reply.msg, isKept)
    lastID = ids.at(-1) ?? 0
  }
}

/** A day may begin on one page and end on the next. */
function addDay(days: DailyFlowGroupModel[], day: DailyFlowGroupModel): void {
  const last = days.at(-1)
  if (last?.date !== day.date) {
    days.push(day)
    return
  }
  days[days.length - 1] = {
    ...last,
    income: last.income + day.income,
    expense: last.expense + day.expense,
    list: [...(last.list ?? []), ...(day.list ?? [])],
  }
}
