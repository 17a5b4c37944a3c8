import { WebViewFrame } from '../../host/web/WebViewFrame'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import type { WebPageVM } from './WebPageVM'

export function WebContainerPage({ viewModel }: { viewModel: WebPageVM }) {
  const { page, container } = viewModel
  const view = <WebViewFrame view={container.view} />
  if (!page.showBack) return view
  return (
    <LoadStatePageScaffold title={page.title} layout={page.layoutStyle}>
      {view}
    </LoadStatePageScaffold>
  )
}
