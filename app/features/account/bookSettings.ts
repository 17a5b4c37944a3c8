import { CurrencyModel, StartDayModel } from '../../../shared/records/category'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { replyOwner } from '../../net/NetHostAdapter'
import { Retry } from '../../net/Retry'
import { ChangeCurrencyEvent, takeStartDay } from '../book/events'
import { userService } from './UserService'

const refreshes = single(() => new AnswerOrder())
const retry = single(() => new Retry(refreshBookSettings))

/** Currency and start day belong to the book of a partnership. */
export function forgetBookSettings(): void {
  commonStore().saveCurrencyInfo(null)
  takeStartDay(1)
}

/**
 * Either of the two may have chosen another currency or another day on which the months begin. They are those of the
 * book, also when the mascot's term is over; what is said of a book that has ended meanwhile doesn't count.
 */
export async function refreshBookSettings(): Promise<void> {
  if (!userService().getFriendInfo()) return
  const owner = replyOwner()
  const answer = refreshes().ask()
  const replies = await Promise.all([
    apiGet('/api/settings/currency', CurrencyModel),
    apiGet('/api/settings/start-day', StartDayModel),
  ])
  retry().heed(...replies)
  if (owner !== replyOwner() || answer.isLate()) return
  const [{ dataOnSuccess: currency }, { dataOnSuccess: month }] = replies
  if (currency || month) answer.take()
  const store = commonStore()
  const { currencySymbol } = store
  if (currency) store.saveCurrencyInfo(currency)
  if (store.currencySymbol !== currencySymbol) appEventBus().fireEvent(new ChangeCurrencyEvent())
  if (month) takeStartDay(month.start_day)
}
