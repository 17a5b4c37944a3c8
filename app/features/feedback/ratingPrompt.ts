import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { userService } from '../account/UserService'

const counter = 'create_item_bill_time'
const shownAfter = 1000
const launches = 'app_launch_times'
const manyLaunches = 10

/** With the first new bill after somebody's first week, and never again. */
export function maybeShowRatingPrompt(): void {
  if (!isPastFirstWeek()) return
  const count = getStoreValue(0, counter, commonStore()) + 1
  setStoreValue(count, counter, commonStore())
  if (count === 1) setTimeout(askForRating, shownAfter)
}

/** Whoever has opened the app often is asked without a new bill, unless the question was put already. */
export function askFrequentVisitor(): void {
  const isAsked = getStoreValue(0, counter, commonStore()) > 0
  if (isAsked || !isPastFirstWeek() || getStoreValue(0, launches, commonStore()) < manyLaunches) return
  setStoreValue(1, counter, commonStore())
  void askForRating()
}

async function askForRating(): Promise<void> {
  const { showRatingPrompt } = await import('./RatingPromptDialog')
  showRatingPrompt({ waitsForHome: true })
}

function isPastFirstWeek(): boolean {
  const weekEnd = userService().userCreatedAt()
  weekEnd?.setDate(weekEnd.getDate() + 7)
  return weekEnd !== null && weekEnd < new Date()
}
