import { useMemo } from 'react'
import settings from '../../ui/icons/settings.svg'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { LoadFailedNotice, PictureNotice } from '../../ui/PictureNotice'
import emptyMonth from '../../ui/pictures/empty-month.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { DayTotal, dayGroupOf } from '../bill/list/categoryDays'
import { DailyFlowListView, weekdayTitleOf } from '../bill/list/DailyFlowListView'
import { FlowSkeleton } from '../bill/list/FlowSkeleton'
import styles from './BudgetDetailPage.module.css'
import type { BudgetDetailViewModel } from './BudgetDetailViewModel'
import { CategoryBudgetCard } from './CategoryBudgetCard'

export function BudgetDetailPage({ viewModel }: { viewModel: BudgetDetailViewModel }) {
  useObservable(viewModel)
  return (
    <LoadStatePageScaffold
      title="预算详情"
      actions={
        <TapGuard className={styles.settings} aria-label="设置" onTap={() => viewModel.showActions()}>
          <img src={settings} alt="" width={20} height={20} />
        </TapGuard>
      }
    >
      <BudgetDetailBillList viewModel={viewModel} />
    </LoadStatePageScaffold>
  )
}

/** The bills behind the budget, day by day below its card. */
function BudgetDetailBillList({ viewModel }: { viewModel: BudgetDetailViewModel }) {
  const days = useObservable(viewModel.report.dayGroups)
  const groups = useMemo(() => days.map(dayGroupOf), [days])
  const open = (billId: number) => {
    const row = days.flatMap(({ list }) => list ?? []).find(({ id }) => id === billId)
    return row && viewModel.openBill(row)
  }
  return (
    <DailyFlowListView
      days={groups}
      source="预算详情"
      gapBelow
      dayTitle={weekdayTitleOf}
      header={<CategoryBudgetCard className={styles.card} budgetItem={viewModel.shownBudget} animate />}
      dayHeaderTrailing={DayTotal}
      emptyDayView={null}
      hasSigns={false}
      hasLongTitles
      onBillTap={({ id }) => open(id)}
      footer={days.length === 0 && <NoBills viewModel={viewModel} />}
    />
  )
}

function NoBills({ viewModel: { report } }: { viewModel: BudgetDetailViewModel }) {
  const state = report.loadState.value
  if (state === 'loading') return <FlowSkeleton />
  if (state === 'error') return <LoadFailedNotice onRetry={() => report.refreshCategoryReport()} />
  return <PictureNotice picture={emptyMonth} text="暂无账单" />
}
