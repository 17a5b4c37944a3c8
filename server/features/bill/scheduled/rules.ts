import { addDays } from '../../../../shared/dates'
import { isDueOn } from '../../../../shared/dueDays'
import {
  BillTimerMethodType,
  DialyItems,
  monthEnd,
  WeeklyItems,
} from '../../../../shared/records/scheduledBill'
import type { RegularRule } from '../../../core/schema'

export function isPeriodOf(method: string, period: string): boolean {
  switch (method) {
    case BillTimerMethodType.daily.value:
      return DialyItems.members.some(({ value }) => value === period)
    case BillTimerMethodType.weekly.value:
      return WeeklyItems.members.some(({ number }) => String(number) === period)
    default:
      return period === monthEnd || /^([1-9]|[12]\d|3[01])$/.test(period)
  }
}

/** The days until today on which the rule still has to book. */
export function dueDaysOf(rule: RegularRule, today: string): string[] {
  const last = rule.end_day !== null && rule.end_day < today ? rule.end_day : today
  const days: string[] = []
  for (let day = laterOf(rule.start_day, rule.next_day); day <= last; day = addDays(day, 1)) {
    if (isDueOn(rule, day)) days.push(day)
  }
  return days
}

export const laterOf = (one: string, other: string) => (one > other ? one : other)
