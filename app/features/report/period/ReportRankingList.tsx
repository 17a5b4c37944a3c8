import { type ReactNode, useEffect, useState } from 'react'
import { DailyFlowGroupModel, type FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { DailyFlowListView, EmptyDay } from '../../bill/list/DailyFlowListView'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import styles from './ReportRankingList.module.css'
import { ReportScopeTabs } from './ReportScopeTabs'
import { ReportSectionTitle } from './ReportSectionTitle'

interface Props {
  viewModel: ReportFormHomeViewModel
  type: FlowType
}

/** The largest bills of the period, below what else there is to say about it. */
export function ReportRankingList({ viewModel, type, header }: Props & { header: ReactNode }) {
  const [scope, setScope] = useState<FormBillEnum>(FormBillEnum.all)
  const { ranking, period } = viewModel
  const bills = ranking.billsOf(type, scope)
  const count = ranking.scopeFlowCount(type, scope)
  const group = { ...DailyFlowGroupModel.fromJson({ date: period.start }), list: bills }
  return (
    <div className={styles.list}>
      <DailyFlowListView
        days={period.ranking.length > 0 ? [group] : []}
        source="报表页"
        header={header}
        dayHeader={<RankingTitle viewModel={viewModel} type={type} scope={scope} onChoose={setScope} />}
        emptyDayView={count === 0 && <EmptyDay text="暂无数据" />}
        onLoadMore={bills.length < count ? () => ranking.loadMoreReportDetails(type, scope) : undefined}
      />
    </div>
  )
}

function RankingTitle({
  viewModel,
  type,
  scope,
  onChoose,
}: Props & { scope: FormBillEnum; onChoose(scope: FormBillEnum): void }) {
  useEffect(() => viewModel.noteRankingShown(type), [viewModel, type])
  return (
    <div className={styles.title}>
      <ReportSectionTitle type={type} title={`${type.label}明细排行`}>
        <ReportScopeTabs type={type} chosen={scope} onChoose={onChoose} />
      </ReportSectionTitle>
    </div>
  )
}
