import { appEventBus } from '../core/AppEventBus'
import { single } from '../core/single'
import { userStore } from '../features/account/UserStore'
import { BillChangeEvent } from '../features/bill/events'
import { hasExited } from '../host/exitApp'

const channel = single(() => new BroadcastChannel('app.changes'))

/** Something was saved: the other windows of this phone show it too. */
export const tellOtherWindows = (): void => channel().postMessage(null)

/** Several windows of one phone show one book, of one person: who signs in or out does so in all. */
export function followOtherWindows(): void {
  channel().addEventListener('message', () => appEventBus().fireEvent(new BillChangeEvent()))
  const person = `${userStore().name}/user_info`
  window.addEventListener('storage', ({ key, oldValue, newValue }) => {
    const isSameState = (oldValue === null) === (newValue === null)
    if (key === person && !isSameState && !hasExited.value) location.reload()
  })
}
