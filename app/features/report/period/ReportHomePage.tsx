import { RoundBackButton } from '../../../ui/buttons'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import styles from './ReportHomePage.module.css'
import { ReportViewPage } from './ReportViewPage'

export function ReportHomePage({ viewModel }: { viewModel: ReportFormHomeViewModel }) {
  return (
    <main className={styles.page} aria-label="报表">
      <div className={styles.back}>
        <RoundBackButton />
      </div>
      <ReportViewPage viewModel={viewModel} />
    </main>
  )
}
