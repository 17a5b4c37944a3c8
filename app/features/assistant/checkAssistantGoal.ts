import type { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { overlayService } from '../../ui/overlay'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { openTargetGuidance } from './openTargetGuidance'

/** Offers the guide to whoever has kept a book so far without a goal: once on each phone. */
export async function checkAssistantGoal(page: BaseViewModel): Promise<void> {
  const offered = `assistant_jump_status_${userService().currentUserId() ?? 0}`
  if (getStoreValue(false, 'is_new_user', userStore()) || getStoreValue(0, offered, commonStore()) >= 1)
    return
  const reply = (await apiGet('/api/assistant/exists')).dataOnSuccess
  if (!reply) return
  if (typeof reply.exists !== 'boolean')
    getLogger('AppLog').severe(`load assistant isGoalSet error: ${reply.exists}`)
  else if (!reply.exists && !hasDialog() && (await openTargetGuidance(page)))
    setStoreValue(1, offered, commonStore())
}

/** Somebody may be typing in it. */
const hasDialog = () =>
  overlayService()
    .getSnapshot()
    .some(({ isNotice }) => !isNotice)
