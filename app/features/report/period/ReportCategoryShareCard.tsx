import { FlowType } from '../../../../shared/records/bill'
import { ShadowCard } from '../../../ui/buttons'
import { CategorySharePie } from './CategorySharePie'
import { buildCategoryShareModel } from './categoryShares'
import { ReportCategoryDetailsList } from './ReportCategoryDetailsList'
import styles from './ReportCategoryShareCard.module.css'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import { ReportScopeTabs } from './ReportScopeTabs'
import { ReportSectionTitle } from './ReportSectionTitle'
import { formatCentsCompact } from './reportFigures'
import { useReportScope } from './useReportScope'

/** On what the money of the period went, or where it came from. */
export function ReportCategoryShareCard({
  viewModel,
  type,
}: {
  viewModel: ReportFormHomeViewModel
  type: FlowType
}) {
  const [scope, choose] = useReportScope()
  const model = buildCategoryShareModel(viewModel.entriesForScope(type, scope), type)
  return (
    <ShadowCard className={styles.card}>
      <ReportSectionTitle
        type={type}
        title={type === FlowType.store ? '小金库计划占比' : `${type.label}类目占比`}
      >
        <ReportScopeTabs type={type} chosen={scope} onChoose={choose} />
      </ReportSectionTitle>
      <div className={styles.chart}>
        <CategorySharePie model={model} type={type} />
        {model.sortedGroups.length > 0 && (
          <p className={styles.total}>
            <span className="regular11_666666">{`本${viewModel.period.kind.label}${type.label}`}</span>
            <strong className="dinproM14_333333">{formatCentsCompact(model.totalAmount)}</strong>
          </p>
        )}
      </div>
      {model.sortedGroups.length > 0 && (
        <ReportCategoryDetailsList model={model} type={type} period={viewModel.period} scope={scope} />
      )}
    </ShadowCard>
  )
}
