import type { ReactNode } from 'react'
import type { FlowType } from '../../../../shared/records/bill'
import styles from './ReportSectionTitle.module.css'

/** Heads a card of the report; what chooses its scope stands at the right end. */
export function ReportSectionTitle({
  type,
  title,
  children,
}: {
  type: FlowType
  title: string
  children: ReactNode
}) {
  return (
    <header className={styles.header}>
      <i style={{ background: type.mainColor }} />
      <h2 className="medium14_333333">{title}</h2>
      {children}
    </header>
  )
}
