import { TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { imService } from '../chat/IMService'
import { UserInfoChangedEvent } from './events'
import { handlePartnerUnbound } from './logout'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import { refreshUserProfile } from './profileSync'

/** What the account does when the server says that partner or profile changed. */
export function handleUserMessages(): void {
  imService().addMessageHandler((message) => {
    const match = message.bodyOf('match')
    // The hub waits for each handler: the dialog plays on by itself.
    if (match?.matched) void showMatchConfirmDialog(message.raw, '', { autoStart: true })
    else if (match) handlePartnerUnbound()
    if (message.type === TMMessageBodyType.state) void announceRefreshedProfile()
  }, 'user_service')
}

async function announceRefreshedProfile(): Promise<void> {
  if (await refreshUserProfile()) appEventBus().fireEvent(new UserInfoChangedEvent())
}
