import { dismissOverlay, showOverlay } from './overlay'
import { StatusPanel } from './StatusPanel'

const tag = 'SmartDialogShowLoading'

/** Covers the screen around a long call, above whatever is shown. It stays until it is closed by its own name. */
export function showLoadingDialog(text = 'loading...'): void {
  const panel = (
    <div role="progressbar" aria-label={text || '加载中'}>
      <StatusPanel text={text} ring="loading" />
    </div>
  )
  void showOverlay(panel, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    maskDismiss: false,
    backDismiss: false,
    isNotice: true,
  })
}

export function dismissLoadingDialog(): void {
  dismissOverlay(tag)
}

/** Around one call. */
export async function whileLoading<Result>(work: () => Promise<Result>, text?: string): Promise<Result> {
  showLoadingDialog(text)
  try {
    return await work()
  } finally {
    dismissLoadingDialog()
  }
}
