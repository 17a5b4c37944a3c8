import { useState } from 'react'
import type { FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { ShadowCard } from '../../../ui/buttons'
import { scopesOf } from '../reportScopes'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import { ReportScopeLegend } from './ReportScopeLegend'
import { ReportSectionTitle } from './ReportSectionTitle'
import { ReportTrendChart } from './ReportTrendChart'
import styles from './ReportTrendSection.module.css'
import { buildTrendChartModel } from './trendChart'

/** When the money of the period came or went, with a line for each chosen scope. */
export function ReportTrendSection({
  viewModel,
  type,
}: {
  viewModel: ReportFormHomeViewModel
  type: FlowType
}) {
  const [scopes, setScopes] = useState<readonly FormBillEnum[]>(() =>
    scopesOf(type).filter((scope) => scope !== FormBillEnum.all),
  )
  const { kind, start } = viewModel.period
  const entriesForScope = (scope: FormBillEnum) => viewModel.entriesForScope(type, scope)
  return (
    <ShadowCard className={styles.card} style={{ borderRadius: 6 }}>
      <ReportSectionTitle type={type} title={`${type.label}趋势`}>
        <ReportScopeLegend type={type} chosen={scopes} onChoose={setScopes} />
      </ReportSectionTitle>
      <ReportTrendChart model={buildTrendChartModel({ type, kind, start, scopes, entriesForScope })} />
    </ShadowCard>
  )
}
