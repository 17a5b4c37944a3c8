import type { BelongType } from '../../../shared/records/bill'
import type { CategoryBudgetModel, MonthBudgetModel } from '../../../shared/records/budget'

export type CategoryTargetAction = 'edit' | 'del'

/** A category's budget should change, or go. The budget page below has its month and owner, and saves it. */
export class EditCategoryTargetEvent {
  constructor(
    readonly budget: CategoryBudgetModel,
    readonly action: CategoryTargetAction,
    readonly onAnswer: (isSaved: boolean) => void,
  ) {}
}

/** What the budget page shows is new, for the page of a category above it. */
export class BudgetLoadedEvent {
  constructor(
    readonly budget: MonthBudgetModel,
    /** The first day of its month. */
    readonly date: string,
    readonly owner: BelongType,
  ) {}
}

/** An open budget page should ask for the month's total. */
export class ShowEditBudgetDialogEvent {}
