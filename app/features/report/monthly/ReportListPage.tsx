import { useRef } from 'react'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { PeriodTitle } from '../../../ui/PeriodTitle'
import { PullToRefresh } from '../../../ui/PullToRefresh'
import nothingThere from '../../../ui/pictures/empty-state.svg'
import { useObservable } from '../../../ui/useObservable'
import { ReportCard } from './ReportCard'
import styles from './ReportListPage.module.css'
import type { ReportListViewModel } from './ReportListViewModel'

export function ReportListPage({ viewModel }: { viewModel: ReportListViewModel }) {
  useObservable(viewModel)
  const scroller = useRef<HTMLDivElement>(null)
  const reports = viewModel.reportList.value
  return (
    <LoadStatePageScaffold
      title="AI月报"
      titleView={<PeriodTitle text={`${viewModel.yearText.value}年`} onTap={() => viewModel.pickYear()} />}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.retry()}
    >
      {reports.length === 0 ? (
        <div className={styles.empty}>
          <img src={nothingThere} alt="" />
          <p className="regular14_999999">
            月度数据不足（流水&gt;10条)
            <br />
            请先完成记账补充数据
          </p>
        </div>
      ) : (
        <PullToRefresh scroller={scroller} onRefresh={() => viewModel.loadReportList()}>
          <div className={styles.cards}>
            {reports.map((report) => (
              <ReportCard key={`${report.year}-${report.month}`} report={report} viewModel={viewModel} />
            ))}
          </div>
        </PullToRefresh>
      )}
    </LoadStatePageScaffold>
  )
}
