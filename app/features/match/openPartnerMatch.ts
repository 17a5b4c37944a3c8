import { assignAbTestGroup } from '../../core/abTests'
import { trackEvent } from '../../core/analytics'
import { getOnlineConfig } from '../../core/onlineConfig'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import type { MatchInviteOptions } from './MatchInviteDialog'

const VirtualMatchTesting = {
  name: 'VirtualMatchTesting',
  groups: [
    { label: 'A', weight: 30 },
    { label: 'B', weight: 70 },
  ],
}

/** For whatever needs a partner while there is none. `from` names the place that asked. */
export async function openPartnerMatch(from?: string, sheet: MatchInviteOptions = {}): Promise<void> {
  if (getOnlineConfig('use_new_match_screen', true)) {
    await appRouter().push('/home/match_with_friend', { from })
    return
  }
  trackEvent('match_pop_show')
  assignAbTestGroup(VirtualMatchTesting)
  const { showMatchInviteDialog } = await import('./MatchInviteDialog')
  await showMatchInviteDialog(sheet)
}

export function runWhenMatched(action: () => unknown, from?: string): unknown {
  if (userService().isMatched()) return action()
  // Until then this has worked without a partner.
  if (userService().isPartnerVirtual()) showToast('单人体验到期啦，跳过匹配可继续')
  return openPartnerMatch(from)
}
