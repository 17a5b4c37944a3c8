import type { BillFlowRequest } from '../../../shared/records/bill'
import { type FlowListItemModel, recordToBillFlow } from '../../../shared/records/billLists'
import type { CategoryBudgetModel } from '../../../shared/records/budget'
import { appEventBus } from '../../core/AppEventBus'
import { centsOfYuan } from '../../core/amounts'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { closeGonePage } from '../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { askAndSaveAmount } from '../../ui/keypad/CalculatorPanel'
import { showEditActionSheet } from '../../ui/sheets/showAssetActionSheet'
import { showToast } from '../../ui/toast'
import { MatchStateEvent } from '../account/events'
import { openBillDetail } from '../bill/detail/openBillDetail'
import { CategoryReportViewModel } from '../report/category/CategoryReportViewModel'
import { isInPeriod, mergeBillEdit, withBill, withoutBill } from './billDays'
import { remainingForCategory } from './budgetFigures'
import type { BudgetDetailExtra } from './CategoryBudgetCard'
import { BudgetLoadedEvent, EditCategoryTargetEvent } from './events'

/** The budget of one category, and the bills that count against it. */
export class BudgetDetailViewModel extends BaseViewModel {
  readonly budget: Observable<CategoryBudgetModel>
  readonly report: CategoryReportViewModel
  /** As the server has it. */
  private savedBudget: CategoryBudgetModel
  /** The most that it may be, in cents. */
  private largestTarget: number
  private lastLoaded: BudgetLoadedEvent | null = null

  constructor(private readonly given: BudgetDetailExtra) {
    super()
    this.savedBudget = given.item_data
    this.largestTarget = given.remain_budget
    this.budget = new Observable(given.item_data)
    this.report = new CategoryReportViewModel({
      typeName: given.item_data.amount_type_name,
      selectedTime: given.date,
      calendarType: '月',
      billType: given.belong_type.label,
      flowType: '支出',
    })
  }

  override initViewModel(): void {
    this.watchObservables([this.budget])
    this.report.initViewModel()
    this.keep(
      this.report.subscribe(this.safeNotifyListeners),
      () => this.report.disposeViewModel(),
      appEventBus().subscribeEvent(
        BudgetLoadedEvent,
        (loaded) => {
          this.lastLoaded = loaded
          this.followBudgetPage()
        },
        'budget_detail_loaded',
      ),
      // Another month may begin below a moment before it does here.
      this.report.dateController.subscribe(() => this.followBudgetPage()),
      // It is a budget of the book that has ended.
      appEventBus().subscribeEvent(MatchStateEvent, () => closeGonePage(this), 'budget_detailMatch'),
    )
  }

  /** With what its bills come to. Until they are there, with what the server has worked out. */
  get shownBudget(): CategoryBudgetModel {
    const { loadState, dayGroups } = this.report
    const budget = this.budget.value
    if (loadState.value !== 'done') return budget
    return { ...budget, expense: dayGroups.items.reduce((sum, { total }) => sum + total, 0) }
  }

  showActions(): void {
    showEditActionSheet({ onEdit: () => this.editTarget(), onDelete: () => this.confirmDelete() })
  }

  /** The bill may be changed or deleted there. Without bills there is nothing left to look at. */
  async openBill(row: FlowListItemModel): Promise<void> {
    const { dayGroups } = this.report
    await openBillDetail({
      date: row.date,
      item: recordToBillFlow(row),
      source: '预算详情',
      deleteSuccessCallback: () => dayGroups.replaceObservableList(withoutBill(dayGroups.items, row.id)),
      editSuccessCallback: (edit) => this.onBudgetDetailBillEdited(edit, row),
    })
    if (dayGroups.length === 0) appRouter().popPageOf(this)
  }

  /** A bill that is open reports each time it was loaded, also one that has left the list before. */
  onBudgetDetailBillEdited(edit: BillFlowRequest, opened: FlowListItemModel): void {
    const { dayGroups } = this.report
    const rows = dayGroups.items.flatMap(({ list }) => list ?? [])
    const bill = mergeBillEdit(rows.find(({ id }) => id === opened.id) ?? opened, edit)
    const days = this.counts(bill) ? withBill(dayGroups.items, bill) : withoutBill(dayGroups.items, bill.id)
    dayGroups.replaceObservableList(days)
  }

  /** The partner may have changed this one, or what the others leave; or another month has begun. */
  private followBudgetPage(): void {
    const { date, owner, budget } = this.lastLoaded ?? {}
    // That page may have been opened once more, for another month or owner.
    const isShown = date === this.report.dateController.periodStart && owner === this.given.belong_type
    if (!budget || !isShown) return
    const { amount_type_id: id } = this.savedBudget
    const current = budget.type_target_list?.find(({ amount_type_id }) => amount_type_id === id)
    if (!current) {
      closeGonePage(this, '这个月没有这个分类预算了')
      return
    }
    this.savedBudget = current
    this.budget.value = current
    this.largestTarget = remainingForCategory(budget, id)
    this.report.renameCategory(current.amount_type_name)
  }

  private counts({ flow_type, amount_type, amount_user, date }: FlowListItemModel): boolean {
    const { owner, flowKind, dateController } = this.report
    const isTheirs = owner === null || owner === (amount_user || -1)
    return (
      isTheirs &&
      flow_type === flowKind &&
      amount_type === this.budget.value.amount_type_name &&
      isInPeriod(date, dateController)
    )
  }

  private editTarget(): Promise<void> {
    return askAndSaveAmount({}, async (yuan) => {
      const target = centsOfYuan(yuan)
      if (target > this.largestTarget) {
        showToast('分类预算总和超出总预算啦')
        return true
      }
      const changed = { ...this.budget.value, target }
      this.budget.value = changed
      return new Promise((answer) =>
        this.askBudgetPage(changed, 'edit', (isSaved) => {
          if (isSaved) this.savedBudget = changed
          this.budget.value = this.savedBudget
          answer(isSaved)
        }),
      )
    })
  }

  private async confirmDelete(): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确认删除该分类预算？',
      buttons: 'both',
    })
    if (!confirmed) return
    this.askBudgetPage(this.budget.value, 'del', () => {})
    appRouter().popPageOf(this)
  }

  private askBudgetPage(...change: ConstructorParameters<typeof EditCategoryTargetEvent>): void {
    appEventBus().fireEvent(new EditCategoryTargetEvent(...change))
  }
}
