import { isJsonObject, jsonMapOf, readJsonInt, readJsonMap, readJsonString } from '../../../shared/json'
import { daysOfBookMonth } from '../../../shared/months'
import { BelongType } from '../../../shared/records/bill'
import { BudgetType } from '../../../shared/records/billChoices'
import { CategoryBudgetModel } from '../../../shared/records/budget'
import { definePage, type FeaturePages } from '../../core/router'
import { commonStore } from '../../core/stores'
import { bookMonthOfLabel, thisBookMonth } from '../book/bookMonths'
import { BudgetDetailPage } from './BudgetDetailPage'
import { BudgetDetailViewModel } from './BudgetDetailViewModel'
import { BudgetManagePage } from './BudgetManagePage'
import { BudgetViewModel } from './BudgetViewModel'
import { CategoryBudgetEditorPage } from './CategoryBudgetEditorPage'
import { CategoryBudgetEditorViewModel } from './CategoryBudgetEditorViewModel'

export const pages: FeaturePages = {
  '/bill/month_budget': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      const type = BudgetType.members.find((member) => member === given.initialBudgetType)
      return new BudgetViewModel(bookMonthOfLabel(readJsonString(given, 'date')), type ?? BudgetType.me)
    },
    view: BudgetManagePage,
  }),
  '/bill/bill_category_budget': definePage({
    viewModel({ extra }) {
      const { ids, remaingTarget, entered } = jsonMapOf(extra)
      return new CategoryBudgetEditorViewModel(
        Array.isArray(ids) ? ids : [],
        typeof remaingTarget === 'number' ? remaingTarget : null,
        isJsonObject(entered) ? CategoryBudgetModel.fromJson(entered) : null,
      )
    },
    view: CategoryBudgetEditorPage,
  }),
  '/bill/bill_category_budget_detail': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      const { from } = daysOfBookMonth(thisBookMonth(), commonStore().startDay)
      return new BudgetDetailViewModel({
        date: readJsonString(given, 'date') || from,
        remain_budget: readJsonInt(given, 'remain_budget'),
        item_data: CategoryBudgetModel.fromJson(readJsonMap(given, 'item_data')),
        belong_type: BelongType.members.find((member) => member === given.belong_type) ?? BelongType.all,
      })
    },
    view: BudgetDetailPage,
  }),
}
