import { appEventBus } from '../../core/AppEventBus'
import { tryPicturesAgain } from '../../ui/pictures'

/** The window hears the server again; what changed in between has to be loaded. */
export class LiveStreamOpenedEvent {}

export function announceLiveStream(): void {
  tryPicturesAgain()
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
}
