import { WebViewFrame } from '../../host/web/WebViewFrame'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import styles from './SopWebPage.module.css'
import type { SopWebViewModel } from './SopWebViewModel'

export function SopWebPage({ viewModel }: { viewModel: SopWebViewModel }) {
  const { container, page } = viewModel
  return (
    <LoadStatePageScaffold title={page.title}>
      {container ? (
        <WebViewFrame view={container.view} />
      ) : (
        <p className={styles.nothing}>url is null or empty</p>
      )}
    </LoadStatePageScaffold>
  )
}
