import { TMMessageBodyType } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { refreshOcrJobs } from '../capture/ocrJobs'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { receiveMatch } from '../match/pushedMatch'
import { handlePartnerUnbound, refreshUserProfile, tellPartnershipEnded } from './profileSync'

/** What the account does when the server says that partner or profile changed. */
export function handleUserMessages(): void {
  imService().addMessageHandler((message) => {
    const match = message.bodyOf('match')
    if (match?.matched) receiveMatch(message.raw)
    else if (match) {
      handlePartnerUnbound()
      tellPartnershipEnded(message.msgId)
    }
    if (message.type === TMMessageBodyType.state) void refreshUserProfile({ isChanged: true })
  }, 'user_service')
  appEventBus().subscribeEvent(LiveStreamOpenedEvent, () => void catchUp(), 'user_service')
}

/** A phone that started without the server may still show a former partner, and doesn't know of read screenshots. */
async function catchUp(): Promise<void> {
  if (await refreshUserProfile()) void refreshOcrJobs()
}
