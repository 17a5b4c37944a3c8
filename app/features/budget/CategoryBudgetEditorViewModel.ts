import { FlowType } from '../../../shared/records/bill'
import type { CategoryBudgetModel } from '../../../shared/records/budget'
import { type BillCategoryModel, categoriesForType } from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { centsOfYuan } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { CalculatorBtnType } from '../../ui/keypad/CalculatorBtnType'
import { showToast } from '../../ui/toast'
import { readAppTypesConfig } from '../category/categoryConfig'
import { HomeAppConfigDidChangedEvent } from '../category/events'

/** A budget for one more category. The page is closed with it, and saves nothing itself. */
export class CategoryBudgetEditorViewModel extends BaseViewModel {
  private readonly chosenId: Observable<number>

  constructor(
    /** These have a budget already. */
    readonly excludedIds: readonly number[],
    /** What no category has yet, in cents. */
    readonly remaining: number | null,
    /** What couldn't be saved before. */
    readonly entered: CategoryBudgetModel | null = null,
  ) {
    super()
    this.chosenId = new Observable(entered?.amount_type_id ?? 0)
  }

  override initViewModel(): void {
    this.watchObservables([this.chosenId])
    trackEvent('budget_category_manage_show')
    const redraw = () => this.safeNotifyListeners()
    const key = 'categoryBudgetEditorConfig'
    this.keep(appEventBus().subscribeEvent(HomeAppConfigDidChangedEvent, redraw, key))
  }

  get categories(): readonly BillCategoryModel[] {
    const config = readAppTypesConfig()
    return config ? categoriesForType(config, FlowType.expense).active : []
  }

  /** None either when it was deleted meanwhile. */
  get category(): BillCategoryModel | undefined {
    return this.categories.find(({ id }) => id === this.chosenId.value)
  }

  selectBudgetCategory({ id }: BillCategoryModel): void {
    this.chosenId.value = id
  }

  save(key: CalculatorBtnType, yuan: number): void {
    const { category } = this
    if (yuan <= 0) showToast('请输入预算金额')
    else if (!category) showToast('请选择分类')
    else if (key === CalculatorBtnType.save)
      appRouter().popPageOf(this, {
        amount_type_id: category.id,
        // The server knows it.
        expense: null,
        target: centsOfYuan(yuan),
        amount_type_icon: category.icon,
        amount_type_name: category.name,
      })
  }
}
