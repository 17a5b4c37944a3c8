import { appEventBus } from '../../core/AppEventBus'
import { showOverlay } from '../overlay'
import { VideoPlayEvent } from './events'

/** Plays it over the page, whose own videos rest. Completes when the dialog has closed. */
export async function showVideoDialog(source: string): Promise<void> {
  appEventBus().fireEvent(new VideoPlayEvent(source))
  const { VideoDialog } = await import('./VideoDialog')
  await showOverlay((close) => <VideoDialog source={source} close={close} />, {
    tag: 'VideoDialog',
    maskColor: 'rgb(0 0 0 / 85%)',
  })
}
