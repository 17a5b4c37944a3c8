import { WebViewFrame } from '../../host/web/WebViewFrame'
import { LayoutStyle } from '../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import type { WebPageVM } from './WebPageVM'

const customTop = 60

export function WebContainerPage({ viewModel }: { viewModel: WebPageVM }) {
  const { showBack, title, layoutStyle } = viewModel.page
  const view = <WebViewFrame view={viewModel.container.view} />
  if (!showBack) return view
  const custom = layoutStyle === LayoutStyle.custom && { bodyTop: customTop }
  return (
    <LoadStatePageScaffold title={title} layout={layoutStyle} {...custom} background="#fafafa">
      {view}
    </LoadStatePageScaffold>
  )
}
