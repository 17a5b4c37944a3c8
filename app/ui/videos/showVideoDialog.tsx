import { appEventBus } from '../../core/AppEventBus'
import { showOverlay } from '../overlay'
import { VideoPlayEvent } from './events'

/** Plays it over the page, whose own videos rest. Completes with what the dialog was closed with. */
export async function showVideoDialog<Result = void>(source: string): Promise<Result | undefined> {
  appEventBus().fireEvent(new VideoPlayEvent(source))
  const { VideoDialog } = await import('./VideoDialog')
  return showOverlay<Result>((close) => <VideoDialog source={source} close={close} />, {
    tag: 'VideoDialog',
    maskColor: 'rgb(0 0 0 / 85%)',
  })
}
