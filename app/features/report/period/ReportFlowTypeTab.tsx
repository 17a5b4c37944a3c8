import { FlowType } from '../../../../shared/records/bill'
import { ReportCategoryShareCard } from './ReportCategoryShareCard'
import styles from './ReportFlowTypeTab.module.css'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import { ReportRankingList } from './ReportRankingList'
import { ReportSummaryCard } from './ReportSummaryCard'
import { ReportTrendSection } from './ReportTrendSection'

interface Props {
  viewModel: ReportFormHomeViewModel
  type: FlowType
}

/** One kind of bills in the period. Scrolls in the room that it is given. */
export function ReportFlowTypeTab(props: Props) {
  const sections = (
    <div className={styles.sections}>
      <ReportSummaryCard {...props} />
      <ReportCategoryShareCard {...props} />
      <ReportTrendSection {...props} />
    </div>
  )
  // What was saved shows in its plans.
  if (props.type === FlowType.store) return <div className={styles.tab}>{sections}</div>
  return <ReportRankingList {...props} header={sections} />
}
