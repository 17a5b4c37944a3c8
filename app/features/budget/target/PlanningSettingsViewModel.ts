import { jsonMapOf, readJsonInt } from '../../../../shared/json'
import type { BookMonth } from '../../../../shared/months'
import { PlanTargetModel } from '../../../../shared/records/budget'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { askAndSaveAmount } from '../../../ui/keypad/CalculatorPanel'
import { BookFollower } from '../../book/BookFollower'
import { bookMonthLabel, thisBookMonth } from '../../book/bookMonths'
import { openSavingPlanNamePage } from '../../plan/openSavingPlanNamePage'
import { showSavingPlanListSheet } from '../../plan/SavingSchedulePanel'
import { type PlannedType, savePlanTarget } from './planTargets'

const noTargets = () => PlanTargetModel.fromJson({})

/** What the two plan to spend, to earn and to save in one month. */
export class PlanningSettingsViewModel extends BaseViewModel {
  readonly monthTargets = new Observable(noTargets())
  private readonly month: BookMonth
  private readonly targets = new BookFollower<PlanTargetModel>({
    ask: (options) => apiGet('/api/targets', PlanTargetModel, { ...this.month }, options),
    show: (targets) => {
      this.monthTargets.value = targets
    },
    forget: () => {
      this.monthTargets.value = noTargets()
    },
  })
  /** Before they have come nobody can say that nothing is planned. */
  readonly loadState = this.targets.loadState

  constructor(extra: unknown) {
    super()
    const given = jsonMapOf(extra)
    const [year, month] = [readJsonInt(given, 'year'), readJsonInt(given, 'month')]
    this.month = year && month ? { year, month } : thisBookMonth()
  }

  override initViewModel(): void {
    this.watchObservables([this.monthTargets, this.loadState])
    this.keep(this.targets.follow())
  }

  retry(): Promise<boolean> {
    return this.targets.load({ isAsked: true })
  }

  /** This year's months need no year. */
  get planningMonthLabel(): string {
    const { year, month } = this.month
    return year === new Date().getFullYear() ? `${month}月` : bookMonthLabel(this.month)
  }

  /** cents; 0 where nothing is planned */
  targetOf(flowType: PlannedType): number {
    return this.monthTargets.value[`${flowType.value}_target`]
  }

  async changeTarget(flowType: PlannedType, title: string): Promise<void> {
    if (flowType.value !== 'store') {
      const save = (yuan: number) => savePlanTarget(flowType, yuan, this.month, this.monthTargets)
      await askAndSaveAmount({ title }, save)
    } else if (this.targetOf(flowType) > 0) {
      const items = this.monthTargets.value.plan_info ?? []
      await showSavingPlanListSheet({ items, periodWord: this.planningMonthLabel })
    } else {
      await openSavingPlanNamePage()
    }
  }
}
