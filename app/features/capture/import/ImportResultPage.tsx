import { dottedDay } from '../../../../shared/dates'
import type { DailyFlowGroupModel } from '../../../../shared/records/bill'
import { yuanText } from '../../../core/amounts'
import { PrimaryButton } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../../bill/list/DailyFlowListView'
import { ButlerSkeletonView } from '../../butler/figure/ButlerSkeletonView'
import { foundHint } from '../foundHint'
import styles from './ImportResultPage.module.css'
import type { ImportResultViewModel } from './ImportResultViewModel'

interface Props {
  viewModel: ImportResultViewModel
}

/** The bills of a file, to be checked before they are saved. */
export function ImportResultPage({ viewModel }: Props) {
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
          header={<Summary viewModel={viewModel} />}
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

function Summary({ viewModel: { summary, days, butler } }: Props) {
  const { expense, expense_count, income, income_count, left_out } = summary.value
  const hint = foundHint(days.value, left_out)
  return (
    <div className={styles.summary}>
      <p className="regular14_333333">
        本次账单导入
        {expense_count > 0 && `支出${expense_count}笔，共计${yuanText(expense)}元；`}
        {income_count > 0 && `收入${income_count}笔，共计${yuanText(income)}元`}
        {hint && (income_count > 0 ? `。${hint}` : hint)}
      </p>
      <div className={styles.butler}>
        <ButlerSkeletonView queue={butler} width={100} height={180} />
      </div>
    </div>
  )
}
