import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { isJsonObject } from '../../../shared/json'
import { type BookMonth, daysOfBookMonth } from '../../../shared/months'
import { BudgetType } from '../../../shared/records/billChoices'
import { CategoryBudgetModel, type MonthBudgetModel, ScopedBudgetModel } from '../../../shared/records/budget'
import { TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { centsOfYuan } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { apiGet, requestPatch } from '../../net/apiRequest'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { askAndSaveAmount } from '../../ui/keypad/CalculatorPanel'
import { briefWait, runWithDelayedLoading, whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { BillChangeEvent } from '../bill/events'
import { BookFollower } from '../book/BookFollower'
import { bookMonthLabel, followThisMonth, pickBookMonth } from '../book/bookMonths'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { remainingForNewCategory } from './budgetFigures'
import { BudgetLoadedEvent, EditCategoryTargetEvent, ShowEditBudgetDialogEvent } from './events'

const { saveChange, billState, appConfigChange } = TMMessageBodyType
const noBudgets = () => ScopedBudgetModel.fromJson({})

/** What a month may cost each of the two, and both together. */
export class BudgetViewModel extends BaseViewModel {
  /** The month whose budgets show. */
  readonly budgetMonth: Observable<BookMonth>
  readonly scopedBudgets = new Observable(noBudgets())
  readonly scope: Observable<BudgetType>
  readonly budgetDialogOpen = new Observable(false)
  private readonly seenScopes = new Set<BudgetType>()
  private readonly budgets = new BookFollower<ScopedBudgetModel>({
    question: () => bookMonthLabel(this.wantedMonth),
    ask: (options) => apiGet('/api/targets/v3', ScopedBudgetModel, { ...this.wantedMonth }, options),
    // Name and figures of a month change together.
    show: (budgets) => {
      this.budgetMonth.value = this.wantedMonth
      this.scopedBudgets.value = budgets
      const { belongType } = this.scope.value
      appEventBus().fireEvent(
        new BudgetLoadedEvent(this.budgetOf(this.scope.value), this.firstDay, belongType),
      )
    },
    forget: () => {
      this.scopedBudgets.value = noBudgets()
    },
    // A category may have another name now, or be gone.
    concerns: ({ type }) => type === saveChange || type === billState || type === appConfigChange,
  })
  readonly loadState = this.budgets.loadState

  constructor(
    private wantedMonth: BookMonth,
    initialType: BudgetType,
  ) {
    super()
    this.budgetMonth = new Observable(wantedMonth)
    this.scope = new Observable<BudgetType>(initialType)
  }

  override initViewModel(): void {
    this.watchObservables([
      this.budgetMonth,
      this.scopedBudgets,
      this.loadState,
      this.scope,
      this.budgetDialogOpen,
    ])
    const bus = appEventBus()
    this.keep(
      // Before the follower, which loads then.
      followThisMonth(
        () => this.wantedMonth,
        (month) => {
          this.wantedMonth = month
        },
      ),
      this.budgets.follow(),
      bus.subscribeEvent(
        EditCategoryTargetEvent,
        (event) => void this.onCategoryTargetEvent(event),
        'edit_item_category_target',
      ),
      bus.subscribeEvent(
        ShowEditBudgetDialogEvent,
        () => void this.editMonthBudget(),
        'show_edit_budget_dialog',
      ),
    )
    void completeAssistantDailyTask(AssistantDailyTasks.lookTarget)
    this.showScope(this.scope.value)
  }

  showScope(type: BudgetType): void {
    this.scope.value = type
    if (!this.seenScopes.has(type)) trackEvent('budget_manage_show')
    this.seenScopes.add(type)
  }

  budgetOf({ budget }: BudgetType): MonthBudgetModel {
    return this.scopedBudgets.value[budget]
  }

  /** Of the month that shows. */
  get firstDay(): string {
    return daysOfBookMonth(this.budgetMonth.value, commonStore().startDay).from
  }

  /** What the month may cost in all. */
  get total(): number {
    return BudgetType.members.reduce((sum, type) => sum + this.budgetOf(type).total_target, 0)
  }

  loadCategoryBudgets(): Promise<boolean> {
    return this.budgets.load({ isAsked: true })
  }

  pickBudgetMonth(): Promise<void> {
    return pickBookMonth(this.budgetMonth.value, (month) => void this.onBudgetMonthPicked(month))
  }

  /** The month that shows stays when the picked one doesn't come. */
  async onBudgetMonthPicked(month: BookMonth): Promise<void> {
    this.wantedMonth = month
    await whileLoading(() => this.loadCategoryBudgets())
    if (this.wantedMonth === month) this.wantedMonth = this.budgetMonth.value
  }

  async editMonthBudget(): Promise<void> {
    await askAndSaveAmount({ isOpen: this.budgetDialogOpen }, async (yuan) => {
      if (yuan < 0) {
        showToast('预算不能小于 0 哦~')
        return true
      }
      const saving = this.saveMonthTotal(yuan)
      trackEvent('budget_manage', { amount: centsOfYuan(yuan), budget_relation: this.scope.value.label })
      return (await saving) || !this.hasPartner
    })
  }

  /** Without the list of categories: the partner may have changed that meanwhile. */
  saveMonthTotal(yuan: number): Promise<boolean> {
    const { daily_target, total_expense, has_prev } = this.budgetOf(this.scope.value)
    return this.saveBudget({ daily_target, total_expense, has_prev, total_target: centsOfYuan(yuan) })
  }

  /** One that couldn't be saved is offered again, with the amount that was typed. */
  async addCategoryBudget(entered?: CategoryBudgetModel): Promise<void> {
    // Whoever is quicker than the budgets isn't told that there are none.
    if (this.loadState.value !== 'done') await whileLoading(() => this.loadCategoryBudgets())
    if (this.loadState.value !== 'done') return
    const page = appRouter().top
    const budget = this.budgetOf(this.scope.value)
    if (budget.total_target <= 0) return showToast('请先设置总预算', { replace: true })
    const result = await appRouter().push<unknown>('/bill/bill_category_budget', {
      ids: this.categoryBudgets.map(({ amount_type_id }) => amount_type_id),
      remaingTarget: remainingForNewCategory(budget),
      entered,
    })
    if (!isJsonObject(result)) return
    const added = CategoryBudgetModel.fromJson(result)
    if (await this.saveMonthBudgets(added)) showToast('保存成功')
    else if (this.hasPartner && appRouter().top === page) await this.addCategoryBudget(added)
  }

  async saveMonthBudgets(added: CategoryBudgetModel): Promise<boolean> {
    const isSaved = await this.saveCategories([added, ...this.categoryBudgets], added)
    if (isSaved) this.trackCategory(added, '新建')
    return isSaved
  }

  async confirmBudgetSync(): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确认一键同步？',
      content: '确认后会将前一个月设置的总预算和分类预算同步到此月设置中。',
      buttons: 'both',
    })
    if (confirmed) await this.saveBudget({ use_prev: true })
  }

  private get categoryBudgets(): readonly CategoryBudgetModel[] {
    return this.budgetOf(this.scope.value).type_target_list ?? []
  }

  private async onCategoryTargetEvent({ budget, action, onAnswer }: EditCategoryTargetEvent): Promise<void> {
    const others = this.categoryBudgets.filter(
      ({ amount_type_id }) => amount_type_id !== budget.amount_type_id,
    )
    // Also one that the partner has deleted meanwhile; the others keep their places.
    const isSaved = await this.saveCategories(action === 'del' ? others : [budget, ...others], budget)
    if (isSaved && action === 'edit') this.trackCategory(budget, '编辑')
    onAnswer(isSaved)
  }

  /** Names what was touched: the other budgets stay as the partner has left them. */
  private saveCategories(
    list: readonly CategoryBudgetModel[],
    { amount_type_id }: CategoryBudgetModel,
  ): Promise<boolean> {
    return this.saveBudget({
      type_target_list: list.map(CategoryBudgetModel.toJson),
      changed: [amount_type_id],
    })
  }

  /** Without one no budget can be saved: nobody is asked for it again. */
  private get hasPartner(): boolean {
    return Boolean(userService().getFriendInfo()?.id)
  }

  private async saveBudget(change: object): Promise<boolean> {
    const users = userService()
    const partnerId = users.getFriendInfo()?.id
    const { me, other } = BudgetType
    const scope = this.scope.value
    if (scope === other && !partnerId) {
      await openPartnerMatch()
      return false
    }
    const user_id = scope === me ? users.currentUserId() : scope === other ? partnerId : null
    const body = { use_prev: false, ...change, ...this.budgetMonth.value, ...(user_id && { user_id }) }
    // Until the new figures show: the old ones would look like a save that has failed.
    return runWithDelayedLoading(briefWait, async () => {
      const { isSuccess } = await requestPatch('/api/targets/v2', body)
      if (!isSuccess) return false
      // The pages below show what is left.
      appEventBus().fireEvent(new BillChangeEvent())
      await this.budgets.load()
      return true
    })
  }

  private trackCategory({ amount_type_name, target }: CategoryBudgetModel, from: string): void {
    trackEvent('budget_category_manage', {
      budget_relation: this.scope.value.label,
      category_name: amount_type_name,
      amount: target,
      from,
    })
  }
}
