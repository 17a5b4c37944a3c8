import {
  BillTimerMethodType,
  DialyItems,
  monthEnd,
  type ScheduledBillModel,
  WeeklyItems,
} from '../../../../shared/records/scheduledBill'

const lastDayLabel = '月末'

/** What the wheel offers for each way of repeating. */
export function periodLabels(method: BillTimerMethodType): string[] {
  if (method === BillTimerMethodType.daily) return DialyItems.members.map(({ label }) => label)
  if (method === BillTimerMethodType.weekly) return WeeklyItems.members.map(({ label }) => label)
  return [...Array.from({ length: 31 }, (_, index) => String(index + 1)), lastDayLabel]
}

/** The period that a rule is sent with, from what the wheel shows. */
export function periodValueForSave(method: BillTimerMethodType, label: string): string {
  if (method === BillTimerMethodType.daily) return dailyValueFromLabel(label)
  if (method === BillTimerMethodType.weekly) return weekdayNumberFromLabel(label)
  return label === lastDayLabel ? monthEnd : label
}

export function dailyValueFromLabel(label: string): string {
  return found(
    DialyItems.members.find((item) => item.label === label),
    `Invalid name: ${label}`,
  ).value
}

export function dailyLabelFromValue(value: string): string {
  return found(
    DialyItems.members.find((item) => item.value === value),
    `Invalid name: ${value}`,
  ).label
}

export function weekdayNumberFromLabel(label: string): string {
  const day = WeeklyItems.members.find((item) => item.label === label)
  return String(found(day, `Invalid day name: ${label}`).number)
}

export function weekdayLabelFromNumber(text: string): string {
  if (!/^-?\d+$/.test(text)) throw new RangeError(`Invalid number format: ${text}`)
  const number = Number(text)
  return found(
    WeeklyItems.members.find((item) => item.number === number),
    `Invalid number: ${number}`,
  ).label
}

function found<Item>(item: Item | undefined, problem: string): Item {
  if (!item) throw new RangeError(problem)
  return item
}

/** "工作日", "周三", "每月15日" */
export function schedulePeriodLabel(method: string, period: string): string {
  if (method === BillTimerMethodType.daily.value) return dailyLabelFromValue(period)
  if (method === BillTimerMethodType.weekly.value) return weekdayLabelFromNumber(period)
  return /^\d+$/.test(period) ? `每月${period}日` : '每月月末'
}

/** A daily rule of a kind that this app doesn't know yet is edited as one for weekends. */
export function periodForEditing({ method, period }: ScheduledBillModel): string | null {
  const { daily } = BillTimerMethodType
  const isKnown = method !== daily.value || DialyItems.members.some(({ value }) => value === period)
  return isKnown ? period : DialyItems.weekend.value
}

/** Empty for a rule of a kind that this app doesn't know yet. */
export function periodTextOf({ method, period }: ScheduledBillModel): string {
  try {
    return schedulePeriodLabel(method ?? '', period ?? '')
  } catch {
    return ''
  }
}
