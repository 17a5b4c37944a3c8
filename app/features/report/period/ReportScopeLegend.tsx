import type { FlowType } from '../../../../shared/records/bill'
import type { FormBillEnum } from '../../../../shared/records/billChoices'
import { trackEvent } from '../../../core/analytics'
import check from '../../../ui/icons/check-on-color.svg'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { reportScopeColours, scopesOf } from '../reportScopes'
import styles from './ReportScope.module.css'

/** What a chart shows, in the colours of its lines. One line always stays. */
export function ReportScopeLegend({
  type,
  chosen,
  onChoose,
}: {
  type: FlowType
  /** In the order in which they were chosen. */
  chosen: readonly FormBillEnum[]
  onChoose(scopes: readonly FormBillEnum[]): void
}) {
  const toggle = (scope: FormBillEnum) => {
    trackEvent('report_ck', { ck_function_name: scope.label })
    const others = chosen.filter((one) => one !== scope)
    if (others.length === chosen.length) onChoose([...chosen, scope])
    else onChoose(others.length > 0 ? others : [...chosen])
  }
  return (
    <div className={styles.legend}>
      {scopesOf(type).map((scope) => (
        <button
          key={scope.name}
          type="button"
          aria-pressed={chosen.includes(scope)}
          className="medium14_333333"
          onClick={() => runWhenMatched(() => toggle(scope))}
        >
          <i style={{ background: reportScopeColours[type.value][scope.name] }}>
            {chosen.includes(scope) && <img src={check} alt="" width={16} height={16} />}
          </i>
          {scope.label}
        </button>
      ))}
    </div>
  )
}
