import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { playKeptMatch } from '../match/pushedMatch'

const key = 'show_auto_bind_tm_toast'

/** After a partnership the mascot has taken its place again. */
export function rememberMascotReturn(): void {
  setStoreValue(true, key, commonStore())
}

/** Who comes to the app sees what has become of the partnership meanwhile, once. */
export function checkMatchRestored(): void {
  if (appLifecycleTracker().state.value !== 'resumed') return
  playKeptMatch()
  if (!getStoreValue(false, key, commonStore())) return
  // Somebody else may have signed in since.
  if (userService().isPartnerVirtual()) showToast('已恢复和小啾朵的绑定')
  setStoreValue(false, key, commonStore())
}
