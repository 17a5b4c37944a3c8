import styles from './loading.module.css'
import { dismissOverlay, showOverlay } from './overlay'

const tag = 'SmartDialogShowLoading'

/** Covers the screen around a long call, above whatever is shown. It stays until it is closed by its own name. */
export function showLoadingDialog(text = 'loading...'): void {
  void showOverlay(<LoadingPanel text={text} />, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    maskDismiss: false,
    backDismiss: false,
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

function LoadingPanel({ text }: { text: string }) {
  return (
    <div className={styles.panel} role="progressbar" aria-label={text || '加载中'}>
      <div className={styles.ring} />
      {text && <p className="medium17_333333">{text}</p>}
    </div>
  )
}
