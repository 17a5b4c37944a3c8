import { formatDate, monthLabelPattern, parseDate } from '../../../shared/dates'
import { type BookMonth, bookMonthOfDay, daysOfBookMonth } from '../../../shared/months'
import { averagePerDay } from '../../../shared/periods'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { commonStore } from '../../core/stores'
import { today } from '../../host/today'
import { StartDayChangedEvent } from './events'

/** The one that today belongs to. */
export function thisBookMonth(): BookMonth {
  return bookMonthOfDay(formatDate(new Date()), commonStore().startDay)
}

/** Whoever looks at the month of today is shown the next one as it begins. One that was picked stays. */
export function followThisMonth(shown: () => BookMonth, show: (month: BookMonth) => void): () => void {
  let present = thisBookMonth()
  const follow = () => {
    const before = bookMonthLabel(present)
    present = thisBookMonth()
    if (bookMonthLabel(shown()) === before && before !== bookMonthLabel(present)) show(present)
  }
  const ends = [
    today.subscribe(follow),
    // Today may belong to another month then.
    appEventBus().subscribeEvent(StartDayChangedEvent, follow, `this_month_${generateCompactUuid()}`),
  ]
  return () => {
    for (const end of ends) end()
  }
}

/** "2026年1月" */
export const bookMonthLabel = ({ year, month }: BookMonth) => `${year}年${month}月`

/** "2026年01月", as the home page writes it: the later month is the greater text. */
export const monthLabelOf = ({ year, month }: BookMonth) =>
  formatDate(new Date(year, month - 1), monthLabelPattern)

/** Also of "2026年01月". The month of today for any other text. */
export function bookMonthOfLabel(label: string): BookMonth {
  const date = parseDate(label, 'yyyy年M月')
  return date ? { year: date.getFullYear(), month: date.getMonth() + 1 } : thisBookMonth()
}

/** Asks for another one than is shown. */
export async function pickBookMonth(shown: BookMonth, onPicked: (month: BookMonth) => void): Promise<void> {
  const { showMonthPicker } = await import('../../ui/pickers/DateWheelPicker')
  await showMonthPicker({
    initialText: monthLabelOf(shown),
    onPicked: (date) => onPicked({ year: date.getFullYear(), month: date.getMonth() + 1 }),
  })
}

/** Over the days of the month that have come. */
export function dailyAverage(month: BookMonth, total: number): number {
  return averagePerDay(daysOfBookMonth(month, commonStore().startDay), total)
}
