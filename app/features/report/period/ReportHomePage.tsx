import { RoundBackButton } from '../../../ui/buttons'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import styles from './ReportHomePage.module.css'
import { ReportView } from './ReportView'

export function ReportHomePage({ viewModel }: { viewModel: ReportFormHomeViewModel }) {
  return (
    <main className={styles.page} aria-label="报表">
      <ReportView viewModel={viewModel} />
      <div className={styles.back}>
        <RoundBackButton />
      </div>
    </main>
  )
}
