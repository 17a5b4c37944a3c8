import { showLoadingDialog } from '../../ui/loading'
import { dismissOverlay, isOverlayShowing } from '../../ui/overlay'

const tag = 'WebPageLoading'

/** A web page shows that it loads. Should it hang, the back key brings the person back to it. */
export function showPageLoading(): void {
  if (!isOverlayShowing(tag)) showLoadingDialog(undefined, { tag, backDismiss: true })
}

export const dismissPageLoading = () => dismissOverlay(tag)
