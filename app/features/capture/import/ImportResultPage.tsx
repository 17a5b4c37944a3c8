import { dottedDay } from '../../../../shared/dates'
import type { DailyFlowGroupModel } from '../../../../shared/records/bill'
import type { ImportSummaryModel } from '../../../../shared/records/billFile'
import { yuanText } from '../../../core/amounts'
import { PrimaryButton } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../../bill/list/DailyFlowListView'
import type { ButlerAnimationQueue } from '../../butler/figure/ButlerAnimationQueue'
import { ButlerSkeletonView } from '../../butler/figure/ButlerSkeletonView'
import styles from './ImportResultPage.module.css'
import type { ImportResultViewModel } from './ImportResultViewModel'

/** The bills of a file, to be checked before they are saved. */
export function ImportResultPage({ viewModel }: { viewModel: ImportResultViewModel }) {
  useObservable(viewModel)
  return (
    <LoadStatePageScaffold
      title="账单导入列表"
      onBack={() => viewModel.confirmCancelImport()}
      actions={
        <TapGuard className={styles.all} onTap={() => viewModel.toggleSelectAll()}>
          {viewModel.areAllSelected ? '取消全选' : '全选'}
        </TapGuard>
      }
    >
      <div className={styles.list}>
        <DailyFlowListView
          days={viewModel.days.value}
          source="账单导入列表"
          header={<Summary summary={viewModel.summary.value} butler={viewModel.butler} />}
          gapAbove
          dayTitle={dayTitle}
          rowTapEnabled={false}
          selection={{
            isSelected: ({ isSelected }) => isSelected,
            onChange: (bill, isSelected) => viewModel.selectBill(bill, isSelected),
          }}
          onBillEdited={(edited) => viewModel.updateImportedBill(edited)}
        />
      </div>
      <div className={styles.footer}>
        <PrimaryButton isIncomplete={!viewModel.isAnySelected} onTap={() => viewModel.importSelectedBills()}>
          导入
        </PrimaryButton>
      </div>
    </LoadStatePageScaffold>
  )
}

const dayTitle = ({ date }: DailyFlowGroupModel) => dottedDay(date)

function Summary({ summary, butler }: { summary: ImportSummaryModel; butler: ButlerAnimationQueue }) {
  const { expense, expense_count, income, income_count } = summary
  return (
    <div className={styles.summary}>
      <p className="regular14_333333">
        本次账单导入
        {expense_count > 0 && `支出${expense_count}笔，共计${yuanText(expense)}元；`}
        {income_count > 0 && `收入${income_count}笔，共计${yuanText(income)}元`}
      </p>
      <div className={styles.butler}>
        <ButlerSkeletonView queue={butler} width={100} height={180} />
      </div>
    </div>
  )
}
