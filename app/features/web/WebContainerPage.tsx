import { WebViewFrame } from '../../host/web/WebViewFrame'
import { PageFrame } from '../../ui/PageFrame'
import type { WebPageVM } from './WebPageVM'

export function WebContainerPage({ viewModel }: { viewModel: WebPageVM }) {
  const { page, container } = viewModel
  const view = <WebViewFrame view={container.view} />
  return page.showBack ? <PageFrame title={page.title}>{view}</PageFrame> : view
}
