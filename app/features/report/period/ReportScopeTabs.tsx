import type { CSSProperties } from 'react'
import { FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { SegmentedTabs } from '../../../ui/tabs'
import { scopesOf } from '../reportScopes'
import styles from './ReportScope.module.css'

/** Whose bills a card counts. */
export function ReportScopeTabs({
  type,
  chosen,
  onChoose,
}: {
  /** None: the card counts all kinds. */
  type?: FlowType
  chosen: FormBillEnum
  onChoose(scope: FormBillEnum): void
}) {
  const colors = {
    '--scope-color': type?.mainColor ?? 'var(--yellow)',
    '--scope-text': type === FlowType.store ? 'var(--text)' : 'white',
  }
  return (
    <div style={colors as CSSProperties}>
      <SegmentedTabs<FormBillEnum>
        className={styles.tabs}
        tabs={type ? scopesOf(type) : FormBillEnum.members}
        chosen={chosen}
        onChoose={onChoose}
      />
    </div>
  )
}
