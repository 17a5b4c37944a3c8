import { showOverlay } from '../overlay'

/** Fire a `VideoPlayEvent` first, so that the videos below rest. Completes when the dialog has closed. */
export async function showVideoDialog(source: string): Promise<void> {
  const { VideoDialog } = await import('./VideoDialog')
  await showOverlay((close) => <VideoDialog source={source} close={close} />, {
    tag: 'VideoDialog',
    maskColor: 'rgb(0 0 0 / 85%)',
  })
}
