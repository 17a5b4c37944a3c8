import type { CSSProperties } from 'react'
import { FlowType } from '../../../../shared/records/bill'
import type { FormBillEnum } from '../../../../shared/records/billChoices'
import { SegmentedTabs } from '../../../ui/tabs'
import { scopesOf } from '../reportScopes'
import styles from './ReportScope.module.css'

/** Whose bills a card counts. */
export function ReportScopeTabs({
  type,
  chosen,
  onChoose,
}: {
  type: FlowType
  chosen: FormBillEnum
  onChoose(scope: FormBillEnum): void
}) {
  const colors = {
    '--scope-color': type.mainColor,
    '--scope-text': type === FlowType.store ? 'var(--text)' : 'white',
  }
  return (
    <div style={colors as CSSProperties}>
      <SegmentedTabs<FormBillEnum>
        className={styles.tabs}
        tabs={scopesOf(type)}
        chosen={chosen}
        onChoose={onChoose}
      />
    </div>
  )
}
