import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { LiveStream } from '../../net/LiveStream'
import { tryPicturesAgain } from '../../ui/pictures'
import { currentLoginToken } from '../account/LoginAuthStore'
import { imService } from './IMService'

/** The window hears the server again; what changed in between has to be loaded. */
export class LiveStreamOpenedEvent {}

/** Brings the server's messages to the hub while somebody is signed in. */
export const liveMessages = single(
  () =>
    new LiveStream({
      path: '/live',
      token: currentLoginToken,
      onOpen() {
        tryPicturesAgain()
        appEventBus().fireEvent(new LiveStreamOpenedEvent())
      },
      onMessage: (text) => void imService().onCmdMessage(text),
    }),
)
