import { addDays, daysInMonth } from './dates'
import { BillTimerMethodType, DialyItems, monthEnd, WeeklyItems } from './records/scheduledBill'

/** How a rule repeats, by the values that `ScheduledBillModel` names. */
interface Repetition {
  method: string
  period: string
}

export function isDueOn({ method, period }: Repetition, day: string): boolean {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  const weekday = new Date(Date.UTC(year, month - 1, date)).getUTCDay()
  if (method === BillTimerMethodType.weekly.value) return String(weekday) === period
  if (method === BillTimerMethodType.monthly.value) {
    const last = daysInMonth(year, month)
    return date === (period === monthEnd ? last : Math.min(Number(period), last))
  }
  const isWeekend = weekday === WeeklyItems.saturday.number || weekday === WeeklyItems.sunday.number
  return period === DialyItems.daily.value || isWeekend === (period === DialyItems.weekend.value)
}

/** No rule waits longer than from the 2nd to the next 1st. */
const longestWait = 31

export function firstDueDay(repetition: Repetition, from: string): string {
  const days = Array.from({ length: longestWait }, (_, index) => addDays(from, index))
  return days.find((day) => isDueOn(repetition, day)) ?? from
}
