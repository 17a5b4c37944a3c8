import { WebViewFrame } from '../../host/web/WebViewFrame'
import { RoundBackButton } from '../../ui/buttons'
import { LayoutStyle } from '../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './WebContainerPage.module.css'
import type { WebPageVM } from './WebPageVM'

const customTop = 60

export function WebContainerPage({ viewModel }: { viewModel: WebPageVM }) {
  const { showBack, title, layoutStyle } = viewModel.page
  const { view } = viewModel.container
  const hasFailed = useObservable(view.state) === 'failed'
  if (!showBack) {
    return (
      <main className={styles.page} aria-label="网页">
        <WebViewFrame view={view} />
        {/* A page has its own way back, which didn't come either. */}
        {hasFailed && (
          <div className={styles.back}>
            <RoundBackButton />
          </div>
        )}
      </main>
    )
  }
  const custom = layoutStyle === LayoutStyle.custom && { bodyTop: customTop }
  return (
    <LoadStatePageScaffold title={title} layout={layoutStyle} {...custom} background="#fafafa">
      <WebViewFrame view={view} />
    </LoadStatePageScaffold>
  )
}
