import { appEventBus } from '../core/AppEventBus'
import { single } from '../core/single'
import { commonStore } from '../core/stores'
import { UserInfoChangedEvent } from '../features/account/events'
import { userStore } from '../features/account/UserStore'
import { BillChangeEvent } from '../features/bill/events'
import { ChangeCurrencyEvent, StartDayChangedEvent } from '../features/book/events'
import { BillCategoryDidChangedEvent, HomeAppConfigDidChangedEvent } from '../features/category/events'
import { NotifySetChangeEvent } from '../features/notice/settings/notifySettings'
import { hasExited } from '../host/exitApp'

const channel = single(() => new BroadcastChannel('app.changes'))

/** What the windows read from one place, and how each hears that it is another one now. */
const settings = [
  ['start_day', StartDayChangedEvent],
  ['currency_info', ChangeCurrencyEvent],
  ['app_configs', BillCategoryDidChangedEvent],
  ['app_configs', HomeAppConfigDidChangedEvent],
] as const

/** Something was saved: the other windows of this phone show it too. */
export const tellOtherWindows = (): void => channel().postMessage(null)

/** Several windows of one phone show one book, of one person: who signs in or out does so in all. */
export function followOtherWindows(): void {
  const load = () => {
    appEventBus().fireEvent(new BillChangeEvent({ mayBeAnything: true }))
    appEventBus().fireEvent(new NotifySetChangeEvent())
  }
  channel().addEventListener('message', load)
  const person = `${userStore().name}/user_info`
  window.addEventListener('storage', ({ key, oldValue, newValue }) => {
    const isSameState = (oldValue === null) === (newValue === null)
    if (key === person && !isSameState && !hasExited.value) location.reload()
    if (key === person && isSameState) appEventBus().fireEvent(new UserInfoChangedEvent())
    for (const [name, Change] of settings)
      if (key === `${commonStore().name}/${name}`) appEventBus().fireEvent(new Change())
  })
}
