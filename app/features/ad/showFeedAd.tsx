import { showOverlay } from '../../ui/overlay'
import { FeedAdPage } from './FeedAdPage'

/** It has no location: like a dialog it lies above the pages. */
export function showFeedAd(): Promise<void> {
  return showOverlay<void>((close) => <FeedAdPage close={close} />, { animation: 'fade' })
}
