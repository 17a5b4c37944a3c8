import { generateCompactUuid } from '../../shared/records/message'
import { dismissOverlay, type OverlayOptions, showOverlay } from './overlay'
import { StatusPanel } from './StatusPanel'

const tag = 'SmartDialogShowLoading'

/** Covers the screen around a long call, above whatever is shown. It stays until it is closed by its own name. */
export function showLoadingDialog(text?: string, options?: OverlayOptions): void {
  void coverScreen(text, options)
}

/** Ends when it is closed. */
function coverScreen(text = 'loading...', options?: OverlayOptions): Promise<void> {
  const panel = (
    <div role="progressbar" aria-label={text || '加载中'}>
      <StatusPanel text={text} ring="loading" />
    </div>
  )
  return showOverlay<void>(panel, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    maskDismiss: false,
    backDismiss: false,
    isNotice: true,
    ...options,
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

/** Around what a page shows first. Should that hang, the back key brings the person back to the page. */
export async function whileOpening<Result>(work: () => Promise<Result>): Promise<Result> {
  const ownTag = `PageOpening${generateCompactUuid()}`
  showLoadingDialog(undefined, { tag: ownTag, backDismiss: true })
  try {
    return await work()
  } finally {
    dismissOverlay(ownTag)
  }
}

/** Around what can be begun anew, such as an upload: the back key ends the waiting. Nothing then. */
export async function whileWaiting<Result>(
  work: () => Promise<Result>,
  text?: string,
): Promise<Result | undefined> {
  const ownTag = `Waiting${generateCompactUuid()}`
  const leaving = coverScreen(text, { tag: ownTag, backDismiss: true })
  try {
    return await Promise.race([work(), leaving.then(() => undefined)])
  } finally {
    dismissOverlay(ownTag)
  }
}

/** ms until a call that mostly ends at once shows that it is on its way. */
export const briefWait = 300

/** The same where the work mostly ends at once. */
export async function whileWaitingLong<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  const working = work()
  const isBrief = await Promise.race([
    working.then(() => true),
    new Promise<boolean>((over) => setTimeout(over, briefWait, false)),
  ])
  return isBrief ? working : whileWaiting(() => working)
}

/** Covers the screen only when the work takes longer than that. */
export async function runWithDelayedLoading<Result>(
  delay: number,
  work: () => Promise<Result>,
): Promise<Result> {
  let isShown = false
  const timer = setTimeout(() => {
    isShown = true
    showLoadingDialog()
  }, delay)
  try {
    return await work()
  } finally {
    clearTimeout(timer)
    if (isShown) dismissLoadingDialog()
  }
}
