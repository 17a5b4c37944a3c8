import { parseLocalDateTime } from '../../../shared/dates'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { userService } from '../account/UserService'
import { showRatingPrompt } from './RatingPromptDialog'

const counter = 'create_item_bill_time'
const shownAfter = 1000

/** With the first new bill after somebody's first week, and never again. */
export function maybeShowRatingPrompt(): void {
  if (!isPastFirstWeek()) return
  const count = getStoreValue(0, counter, commonStore()) + 1
  setStoreValue(count, counter, commonStore())
  if (count === 1) setTimeout(showRatingPrompt, shownAfter)
}

function isPastFirstWeek(): boolean {
  const weekEnd = userCreatedAt()
  weekEnd?.setDate(weekEnd.getDate() + 7)
  return weekEnd !== null && weekEnd < new Date()
}

function userCreatedAt(): Date | null {
  return parseLocalDateTime(userService().getUserInfo()?.registered_at ?? '')
}
