import { daysBetween, formatDate, parseLocalDateTime } from '../../../shared/dates'
import { getStoreValue } from '../../core/StoreBox'
import { userStore } from '../account/UserStore'

/** On how many days until then the partners have kept their book; the day they met counts. 0 without a partner. */
export function matchDayNumber(day: string): number {
  const store = userStore()
  // The text is by the server's clock, which may be on another day.
  const seconds = store.readMatchInfo()?.created_at_timestamp
  const matched = seconds
    ? new Date(seconds * 1000)
    : parseLocalDateTime(getStoreValue('', 'match_time', store))
  return matched ? Math.max(1, daysBetween(formatDate(matched), day) + 1) : 0
}
