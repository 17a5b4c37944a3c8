import { appEventBus } from '../../core/AppEventBus'
import { whileLoading } from '../../ui/loading'
import { MatchStateEvent, UserInfoChangedEvent } from '../account/events'
import { refreshUserProfile } from '../account/profileSync'
import { userService } from '../account/UserService'

/** For whoever waits for the partner. `onMatch` comes before the app hears of it; without a partner nothing is said. */
export async function refreshMatchState(onMatch: () => unknown): Promise<void> {
  const isFresh = await whileLoading(() => refreshUserProfile({ isAsked: true }))
  if (!isFresh || !userService().isMatched()) return
  await onMatch()
  appEventBus().fireEvent(new UserInfoChangedEvent())
  appEventBus().fireEvent(new MatchStateEvent(true))
}
