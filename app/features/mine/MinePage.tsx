import { RoundBackButton } from '../../ui/buttons'
import styles from './MinePage.module.css'
import { MineTab } from './MineTab'
import type { MineViewModel } from './MineViewModel'

/** The mine tab as a page of its own. */
export function MinePage({ viewModel }: { viewModel: MineViewModel }) {
  return (
    <main className={styles.page} aria-label="我的">
      <div className={styles.back}>
        <RoundBackButton />
      </div>
      <MineTab viewModel={viewModel} />
    </main>
  )
}
