import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { LiveStream } from '../../net/LiveStream'
import { currentLoginToken } from '../account/LoginAuthStore'
import { handleLogPullMessage } from './handleLogPullMessage'
import { imService } from './IMService'

/** The window hears the server again; what changed in between has to be loaded. */
export class LiveStreamOpenedEvent {}

/** Brings the server's messages to the hub while somebody is signed in. */
export const liveMessages = single(
  () =>
    new LiveStream({
      path: '/live',
      token: currentLoginToken,
      onOpen: () => appEventBus().fireEvent(new LiveStreamOpenedEvent()),
      onMessage: (text) => void imService().onCmdMessage(text),
      onLogRequest: (reason) => void handleLogPullMessage(reason),
    }),
)
