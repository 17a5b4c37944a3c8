import { useMemo } from 'react'
import { amountText } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { LoadingAnimation } from '../../../ui/motion/LoadingAnimation'
import { LoadFailedNotice, PictureNotice } from '../../../ui/PictureNotice'
import emptyMonth from '../../../ui/pictures/empty-month.svg'
import { useObservable } from '../../../ui/useObservable'
import { DayTotal, dayGroupOf } from '../../bill/list/categoryDays'
import { DailyFlowListView, weekdayTitleOf } from '../../bill/list/DailyFlowListView'
import { FlowSkeleton } from '../../bill/list/FlowSkeleton'
import { PeriodChip } from '../PeriodChip'
import styles from './CategoryReportPage.module.css'
import type { CategoryReportViewModel } from './CategoryReportViewModel'

interface Props {
  viewModel: CategoryReportViewModel
}

export function CategoryReportPage({ viewModel }: Props) {
  useObservable(viewModel)
  const days = useObservable(viewModel.dayGroups)
  const groups = useMemo(() => days.map(dayGroupOf), [days])
  return (
    <LoadStatePageScaffold title={viewModel.report.typeName}>
      <DailyFlowListView
        days={groups}
        source="报表类目明细"
        dayTitle={weekdayTitleOf}
        header={<TotalCard viewModel={viewModel} />}
        dayHeaderTrailing={DayTotal}
        emptyDayView={null}
        hasSigns={viewModel.flowKind === 'expense'}
        gapAbove
        hasBoxes
        hasLongTitles
        onEndReached={viewModel.hasMore ? () => viewModel.loadMoreCategoryReport() : undefined}
        loadsAhead={50}
        footer={days.length === 0 ? <NoBills viewModel={viewModel} /> : <ListEnd viewModel={viewModel} />}
      />
    </LoadStatePageScaffold>
  )
}

function TotalCard({ viewModel }: Props) {
  const { report, totalAmount, totalCount, loadState, dateController } = viewModel
  const isLoaded = loadState.value === 'done'
  return (
    <ShadowCard className={styles.card}>
      <div className={styles.asked}>
        <PeriodChip dateController={dateController} />
        {viewModel.owner !== null && <span className="regular13_999999">{report.billType}</span>}
      </div>
      <dl>
        <div>
          <dt className="regular13_666666">{`${report.flowType}金额`}</dt>
          <dd className="dinproM19_333333">{isLoaded ? amountText(totalAmount.value) : '—'}</dd>
        </div>
        <div>
          <dt className="regular13_666666">{`${report.flowType}笔数`}</dt>
          <dd className="dinproM19_333333">{isLoaded ? `${totalCount.value}笔` : '—'}</dd>
        </div>
      </dl>
    </ShadowCard>
  )
}

function ListEnd({ viewModel: { hasMore, loadingMore } }: Props) {
  return (
    <p className={classes(styles.end, 'regular13_999999')} role="status">
      {hasMore ? loadingMore.value && <LoadingAnimation running size={20} /> : '没有更多数据了'}
    </p>
  )
}

function NoBills({ viewModel }: Props) {
  const state = viewModel.loadState.value
  if (state === 'loading') return <FlowSkeleton />
  if (state === 'error') return <LoadFailedNotice onRetry={() => viewModel.refreshCategoryReport()} />
  return (
    <div className={styles.none}>
      <PictureNotice picture={emptyMonth} text="暂无数据" gap={24} />
    </div>
  )
}
