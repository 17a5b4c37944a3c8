import { formatSignedAmount } from '../../core/amounts'
import { CalculatorPanel } from '../../ui/keypad/CalculatorPanel'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { useObservable } from '../../ui/useObservable'
import { CategoryPickerGrid } from '../category/CategoryPickerGrid'
import styles from './CategoryBudgetEditorPage.module.css'
import type { CategoryBudgetEditorViewModel } from './CategoryBudgetEditorViewModel'

export function CategoryBudgetEditorPage({ viewModel }: { viewModel: CategoryBudgetEditorViewModel }) {
  useObservable(viewModel)
  const { remaining, entered } = viewModel
  const label = remaining === null ? '' : `剩余预算：${formatSignedAmount(remaining, { showPlus: false })}`
  return (
    <LoadStatePageScaffold title="设置分类预算">
      <div className={styles.categories}>
        <CategoryPickerGrid
          categories={viewModel.categories}
          selectedCategoryId={viewModel.category?.id ?? 0}
          disabledCategoryIds={viewModel.excludedIds}
          onCategoryPicked={(category) => viewModel.selectBudgetCategory(category)}
        />
      </div>
      <CalculatorPanel
        label={label}
        entered={entered ? entered.target / 100 : undefined}
        onConfirm={(key, yuan) => viewModel.save(key, yuan)}
      />
    </LoadStatePageScaffold>
  )
}
