import { BudgetType } from '../../../shared/records/billChoices'
import { formatSignedAmount } from '../../core/amounts'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { PeriodTitle } from '../../ui/PeriodTitle'
import { KeepAliveWrapper, SegmentedTabs } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { bookMonthLabel } from '../book/bookMonths'
import styles from './BudgetManagePage.module.css'
import { BudgetScopeTab } from './BudgetScopeTab'
import type { BudgetViewModel } from './BudgetViewModel'

export function BudgetManagePage({ viewModel }: { viewModel: BudgetViewModel }) {
  useObservable(viewModel)
  const scope = viewModel.scope.value
  return (
    <LoadStatePageScaffold
      title="预算管理"
      titleView={
        <PeriodTitle
          text={bookMonthLabel(viewModel.budgetMonth.value)}
          onTap={() => viewModel.pickBudgetMonth()}
        />
      }
      backdrop={<div className={styles.backdrop} />}
    >
      <p className={styles.total}>
        <span className="regular14_666666">本月总计预算</span>
        <strong className="dinproM19_333333">
          {viewModel.loadState.value === 'done'
            ? formatSignedAmount(viewModel.total, { showPlus: false })
            : '—'}
        </strong>
      </p>
      <SegmentedTabs<BudgetType>
        className={styles.tabs}
        tabs={BudgetType.members}
        chosen={scope}
        onChoose={(type) => viewModel.showScope(type)}
      />
      {BudgetType.members.map((type) => (
        <KeepAliveWrapper key={type.name} isShown={type === scope}>
          <BudgetScopeTab type={type} viewModel={viewModel} />
        </KeepAliveWrapper>
      ))}
    </LoadStatePageScaffold>
  )
}
