import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { dismissOverlay } from '../../ui/overlay'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { matchConfirmTag, showMatchConfirmDialog } from '../match/MatchConfirmDialog'
import { UserInfoChangedEvent } from './events'
import { handlePartnerUnbound } from './logout'
import { refreshUserProfile } from './profileSync'

/** What the account does when the server says that partner or profile changed. */
export function handleUserMessages(): void {
  imService().addMessageHandler((message) => {
    const match = message.bodyOf('match')
    if (match?.matched) playMatch(message)
    else if (match) handlePartnerUnbound()
    if (message.type === TMMessageBodyType.state) void announceRefreshedProfile()
  }, 'user_service')
  // A phone that started without the server may still show a former partner.
  appEventBus().subscribeEvent(LiveStreamOpenedEvent, () => void refreshUserProfile(), 'user_service')
}

/** The hub waits for each handler, so the dialog plays on by itself. A question that is still open is answered by it. */
function playMatch({ raw }: TMMessage): void {
  dismissOverlay(matchConfirmTag)
  void showMatchConfirmDialog(raw, '', { autoStart: true })
}

async function announceRefreshedProfile(): Promise<void> {
  if (await refreshUserProfile()) appEventBus().fireEvent(new UserInfoChangedEvent())
}
