import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { showToast } from '../../ui/toast'

const key = 'show_auto_bind_tm_toast'

/** After a partnership the mascot has taken its place again. */
export function rememberMascotReturn(): void {
  setStoreValue(true, key, commonStore())
}

/** Once, when the person comes to the app. */
export function tellMascotReturn(): void {
  const isInSight = appLifecycleTracker().state.value === 'resumed'
  if (!isInSight || !getStoreValue(false, key, commonStore())) return
  showToast('已恢复和小啾朵的绑定')
  setStoreValue(false, key, commonStore())
}
