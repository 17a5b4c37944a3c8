import { FlowType } from '../../../../shared/records/bill'
import search from '../../../ui/icons/search.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { PeriodTitle } from '../../../ui/PeriodTitle'
import { TapGuard } from '../../../ui/TapGuard'
import { SegmentedTabs, SwipedPages } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { BillFlowPage } from './BillFlowPage'
import styles from './MonthTransactionsPage.module.css'
import type { MonthTransactionsViewModel } from './MonthTransactionsViewModel'

const types: readonly FlowType[] = [FlowType.expense, FlowType.income]

export function MonthTransactionsPage({ viewModel }: { viewModel: MonthTransactionsViewModel }) {
  useObservable(viewModel)
  const chosen = useObservable(viewModel.chosenType)
  const month = viewModel.monthLabel
  const choose = (type: FlowType) => viewModel.chooseType(type)
  // The new home page has a search box of its own.
  const canSearch = userService().getUserInfo()?.new_home_page === false
  return (
    <LoadStatePageScaffold
      title="月账单"
      titleView={<PeriodTitle text={month} onTap={() => viewModel.pickMonth()} />}
      actions={
        canSearch && (
          <TapGuard className={styles.search} aria-label="搜索账单" onTap={() => viewModel.openSearch()}>
            <img src={search} alt="" width={20} height={20} />
          </TapGuard>
        )
      }
    >
      <SegmentedTabs<FlowType> className={styles.tabs} tabs={types} chosen={chosen} onChoose={choose} />
      <SwipedPages<FlowType>
        key={month}
        tabs={types}
        chosen={chosen}
        onChoose={choose}
        onPeek={(type) => viewModel.startTab(type)}
      >
        {(type) => <BillFlowPage viewModel={viewModel.tabOf(type)} />}
      </SwipedPages>
    </LoadStatePageScaffold>
  )
}
