import { daysInMonth } from '../../../../shared/dates'
import { jsonMapOf, readJsonString } from '../../../../shared/json'
import type { BookMonth } from '../../../../shared/months'
import { formatPlaceholders } from '../../../../shared/placeholders'
import {
  type BillFlowModel,
  type DailyFlowGroupModel,
  FlowType,
  flowTypeFromValue,
  MonthSummaryModel,
} from '../../../../shared/records/bill'
import { MonthBudgetModel } from '../../../../shared/records/budget'
import { centsOfYuan } from '../../../core/amounts'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import { askAndSaveAmount } from '../../../ui/keypad/CalculatorPanel'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { confirmDeleteBill } from '../../bill/deleteBill'
import { openBillDetail } from '../../bill/detail/openBillDetail'
import { BookFollower } from '../../book/BookFollower'
import {
  bookMonthLabel,
  bookMonthOfLabel,
  dailyAverage,
  followThisMonth,
  pickBookMonth,
} from '../../book/bookMonths'
import { showSavePlanGuideDialog } from '../../plan/SavePlanGuideDialog'
import { spentOfMonth } from '../budgetFigures'
import { type AmountType, type PlannedType, plannedTypes, savePlanTarget } from './planTargets'

/** cents */
export interface TargetFigures {
  total: number
  dailyTotal: number
  /** 0 while none is set */
  target: number
  /** What counts against it. */
  counted: number
  dailyTarget: number
}

/** What was spent, earned or saved in a month, against what the two have planned. */
export class MonthOverviewViewModel extends BaseViewModel {
  readonly flowType: Observable<FlowType>
  /** The one whose figures are shown. */
  readonly month: Observable<BookMonth>
  /** None until it has come. */
  readonly monthSummary = new Observable<MonthSummaryModel | null>(null)
  /** What the month may cost oneself. */
  readonly monthBudget = new Observable(MonthBudgetModel.fromJson({}))
  readonly targetDialogOpen = new Observable(false)
  private wantedMonth: BookMonth
  private readonly summary = new BookFollower<MonthSummaryModel>({
    question: () => this.planned && `${this.planned.value} ${bookMonthLabel(this.wantedMonth)}`,
    ask: (options) => {
      const path = formatPlaceholders('/api/flows/%1', [this.flowType.value.value])
      return apiGet(path, MonthSummaryModel, { ...this.wantedMonth }, options)
    },
    show: (summary) => {
      const isOther = bookMonthLabel(this.month.value) !== bookMonthLabel(this.wantedMonth)
      this.month.value = this.wantedMonth
      this.monthSummary.value = summary
      if (isOther) void this.budget.load()
    },
    forget: () => {
      this.monthSummary.value = null
    },
  })
  readonly loadState = this.summary.loadState
  private readonly budget = new BookFollower<MonthBudgetModel>({
    question: () => bookMonthLabel(this.month.value),
    ask: (options) => apiGet('/api/targets/v2', MonthBudgetModel, { ...this.month.value }, options),
    show: (budget) => {
      this.monthBudget.value = budget
    },
    forget: () => {
      this.monthBudget.value = MonthBudgetModel.fromJson({})
    },
  })

  constructor(extra: unknown) {
    super()
    const given = jsonMapOf(extra)
    this.wantedMonth = bookMonthOfLabel(readJsonString(given, 'date'))
    this.month = new Observable(this.wantedMonth)
    const value = readJsonString(given, 'flowType') || FlowType.expense.value
    this.flowType = new Observable(flowTypeFromValue(value))
  }

  override initViewModel(): void {
    this.watchObservables([
      this.flowType,
      this.month,
      this.monthSummary,
      this.monthBudget,
      this.loadState,
      this.targetDialogOpen,
    ])
    trackCmgoEvent('Plan.IM', { type: this.flowType.value.label })
    this.keep(
      // Before the followers, which load then.
      followThisMonth(
        () => this.wantedMonth,
        (month) => {
          this.wantedMonth = month
        },
      ),
      this.summary.follow(),
      this.budget.follow(),
    )
  }

  /** What is typed or read above the page is closed first. */
  override onSystemBack(): boolean {
    return this.targetDialogOpen.value
  }

  /** None for what only moves an account. */
  get planned(): PlannedType | null {
    return plannedTypes.find((type) => type === this.flowType.value) ?? null
  }

  /** None until the month has come. */
  get figures(): TargetFigures | null {
    if (!this.planned) return { total: 0, dailyTotal: 0, target: 0, counted: 0, dailyTarget: 0 }
    const summary = this.monthSummary.valueOrNull
    if (!summary) return null
    const { value } = this.planned
    const total = summary[`total_${value}`]
    const target = summary[`${value}_target`]
    const { year, month } = this.month.value
    const dailyTarget = target / daysInMonth(year, month)
    const counted = value === 'expense' ? spentOfMonth(summary) : total
    return { total, target, counted, dailyTotal: dailyAverage({ year, month }, total), dailyTarget }
  }

  /** In the words of the page. What the other one spends doesn't count against the budget of only one. */
  get targetOwner(): string {
    const summary = this.monthSummary.valueOrNull
    if (this.planned !== FlowType.expense || !summary) return '本月'
    const { expense_target, self_target, ta_target } = summary
    return self_target === expense_target ? '我的' : ta_target === expense_target ? 'Ta的' : '本月'
  }

  loadMonthFlowsByType(): Promise<boolean> {
    return this.summary.load({ isAsked: true })
  }

  selectMonthOverviewType(flowType: PlannedType): void {
    trackCmgoEvent('Plan.IM', { type: flowType.label })
    if (flowType !== this.flowType.value) {
      this.monthSummary.value = null
      this.loadState.value = 'loading'
    }
    this.flowType.value = flowType
    void this.loadMonthFlowsByType()
  }

  pickMonth(): Promise<void> {
    return pickBookMonth(this.month.value, (month) => void this.showMonth(month))
  }

  /** The month's name and its figures change together. The old one stays when the new one doesn't come. */
  async showMonth(month: BookMonth): Promise<void> {
    this.wantedMonth = month
    await whileLoading(() => this.loadMonthFlowsByType())
    this.wantedMonth = this.month.value
  }

  /** What the two save is planned in savings plans, the rest is an amount. */
  async openMonthTargetSetter(): Promise<void> {
    const flowType = this.planned
    if (!flowType) return
    const isOpen = this.targetDialogOpen
    if (flowType.value !== 'store') {
      const options = { title: '两人共同预算设置', showSkip: true, isOpen }
      return askAndSaveAmount(options, (yuan) => this.saveMonthTarget(flowType, yuan))
    }
    isOpen.value = true
    await showSavePlanGuideDialog()
    isOpen.value = false
  }

  /** False when it can be tried again. */
  async saveMonthTarget(flowType: AmountType, yuan: number): Promise<boolean> {
    if (yuan < 0) {
      showToast('预算不能小于 0 哦~')
      return true
    }
    const saving = savePlanTarget(flowType, yuan, this.month.value, this.monthSummary)
    trackEvent('budget_manage', { amount: centsOfYuan(yuan) })
    return saving
  }

  openPlanningSettings(): void {
    void appRouter().push('/bill/target_setting', this.month.value)
  }

  openBill(bill: BillFlowModel, { date }: DailyFlowGroupModel): void {
    void openBillDetail({ date, item: bill, source: '规划页流水' })
  }

  deleteBill(bill: BillFlowModel): void {
    void confirmDeleteBill(bill)
  }
}
