import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { CashPoolPage } from './CashPoolPage'
import { EarningsSummaryCard } from './EarningsSummaryCard'
import type { NewWelfareCenterVM } from './NewWelfareCenterVM'
import styles from './WelfareCenterPage.module.css'

export function WelfareCenterPage({ viewModel }: { viewModel: NewWelfareCenterVM }) {
  useObservable(viewModel)
  return (
    <TitledPageScaffold
      title="赚钱"
      loadState={viewModel.hasFailed.value ? 'error' : 'done'}
      onRetry={() => viewModel.loadWelfareHome({ showLoading: true })}
    >
      <EarningsSummaryCard viewModel={viewModel} />
      <h2 className={styles.heading}>看广告赚钱</h2>
      <CashPoolPage viewModel={viewModel} />
    </TitledPageScaffold>
  )
}
