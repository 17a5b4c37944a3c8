import { appRouter } from '../../core/router'
import { userService } from './UserService'

/** For whatever needs a partner while there is none. `from` names the place that asked. */
export async function openPartnerMatch(from?: string): Promise<void> {
  await appRouter().push('/home/match_with_friend', { from })
}

export function runWhenMatched(action: () => unknown, from?: string): unknown {
  return userService().isMatched() ? action() : openPartnerMatch(from)
}
