import { getLogger } from '../../../core/log'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { userStore } from '../../account/UserStore'

const launches = 'app_launch_times'

/** Whether the home page may show what is unread. Somebody new is spared it until the second start. */
export async function countHomeLaunch(): Promise<boolean> {
  const isNew = getStoreValue(false, 'is_new_user', userStore())
  if (isNew) {
    const reply = (await apiGet('/api/assistant/exists')).dataOnSuccess
    if (typeof reply?.exists !== 'boolean') {
      if (reply) getLogger('AppLog').severe(`load assistant isGoalSet error: ${reply.exists}`)
      return false
    }
    if (!reply.exists) return false
  }
  const count = getStoreValue(0, launches, commonStore()) + 1
  setStoreValue(count, launches, commonStore())
  return !isNew || count >= 2
}
