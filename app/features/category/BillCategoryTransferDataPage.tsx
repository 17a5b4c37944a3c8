import { FlowType } from '../../../shared/records/bill'
import { BottomButtonBar } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { EmptyStateView } from '../../ui/PictureNotice'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { DailyFlowListView } from '../bill/list/DailyFlowListView'
import { DayTotalBadges } from '../bill/list/DayFlowHeader'
import styles from './BillCategoryTransferDataPage.module.css'
import type { BillCategoryTransferDataViewModel } from './BillCategoryTransferDataViewModel'

const kinds = [FlowType.expense, FlowType.income]

export function BillCategoryTransferDataPage({
  viewModel,
}: {
  viewModel: BillCategoryTransferDataViewModel
}) {
  const days = useObservable(viewModel.days)
  const selected = useObservable(viewModel.selectedFlowIds)
  const selectAll = (
    <TapGuard
      className={classes(styles.selectAll, 'medium15_666666')}
      onTap={() => viewModel.toggleSelectAll()}
    >
      {useObservable(viewModel.selectAll) ? '取消全选' : '全选'}
    </TapGuard>
  )
  return (
    <LoadStatePageScaffold
      title="选择转出数据"
      actions={selectAll}
      loadState={useObservable(viewModel.loadState)}
      onRetry={() => viewModel.retry()}
    >
      <div className={styles.bills}>
        {days.length === 0 && <EmptyStateView text="该类目下没有账单" />}
        <DailyFlowListView
          days={days}
          source="类目数据转移"
          gapAbove
          gapBelow
          dayHeaderTrailing={(day) => <DayTotalBadges day={day} kinds={kinds} />}
          rowTapEnabled={false}
          selection={{
            isSelected: ({ id }) => selected.has(id),
            onChange: (bill, isSelected) => viewModel.setFlowSelected(bill, isSelected),
          }}
        />
      </div>
      <BottomButtonBar onTap={() => viewModel.submitTransferSelection()}>下一步</BottomButtonBar>
    </LoadStatePageScaffold>
  )
}
