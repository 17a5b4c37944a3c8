import { useState } from 'react'
import { daysInMonth, monthLabelPattern, padTwoDigits, parseDate } from '../../../shared/dates'
import { appLocaleManager } from '../../core/AppLocaleManager'
import { getLogger } from '../../core/log'
import { dismissOverlay, showOverlay } from '../overlay'
import {
  type CalendarDay,
  calendarDayOf,
  dayText,
  nearestDay,
  newYear,
  newYearsEve,
  numbers,
  turned,
} from './calendarDay'
import { DayWheel } from './DayWheel'
import { WheelSheet } from './WheelSheet'

interface Options {
  title: string
  /** Today when none is given. */
  initial?: Date | null
  firstYear?: number
  lastYear?: number
  /** No later day is offered. */
  endsToday?: boolean
  withMonth?: boolean
  /** Only together with the month. */
  withDay?: boolean
}

/** Of every sheet that asks for a day. */
export const datePickerTag = 'UserBirthdayDialog'

/** Without an answer, as a tap beside the sheet. */
export const closeDatePickerDialog = () => dismissOverlay(datePickerTag)

/** "2024-03-05", or as much of it as there are wheels. Empty when closed, nothing when put away. */
export function showDateWheelPicker(options: Options): Promise<string | undefined> {
  return showOverlay<string>(<DateWheelPicker {...options} />, { tag: datePickerTag, align: 'bottom' })
}

function DateWheelPicker(props: Options) {
  const { title, initial, firstYear, lastYear, endsToday, withMonth = true, withDay = true } = props
  const today = calendarDayOf(new Date())
  const thisYear = today.year
  const years = numbers(firstYear || thisYear - 99, lastYear ?? thisYear)
  const last = endsToday ? today : newYearsEve(Math.max(...years))
  const offered = (wanted: CalendarDay) => nearestDay(wanted, newYear(Math.min(...years)), last)
  const [chosen, setChosen] = useState(() => offered(initial ? calendarDayOf(initial) : today))
  const { year, month, day } = chosen
  const lastMonth = year === last.year ? last.month : 12
  const lastDay = year === last.year && month === last.month ? last.day : daysInMonth(year, month)
  const turn = (change: Partial<CalendarDay>) => setChosen((now) => offered(turned(now, change)))
  const answer = () => {
    if (!withMonth) return String(year)
    return withDay ? dayText({ year, month, day }) : `${year}-${padTwoDigits(month)}`
  }
  return (
    <WheelSheet
      title={title}
      onCancel={() => dismissOverlay(datePickerTag, '')}
      onConfirm={() => dismissOverlay(datePickerTag, answer())}
    >
      <DayWheel label="年" part="year" values={years} day={chosen} onTurn={turn} />
      {withMonth && (
        <DayWheel label="月" part="month" values={numbers(1, lastMonth)} day={chosen} onTurn={turn} />
      )}
      {withMonth && withDay && (
        <DayWheel label="日" part="day" values={numbers(1, lastDay)} day={chosen} onTurn={turn} />
      )}
    </WheelSheet>
  )
}

/** When a savings plan begins. Empty when no day was picked. */
export async function pickStartDate(initial: Date): Promise<string> {
  try {
    const lastYear = new Date().getFullYear() + 50
    return (await showDateWheelPicker({ title: '开始日期', initial, lastYear })) ?? ''
  } catch (error) {
    const locale = appLocaleManager().currentMessageLocale
    getLogger('BaseSaveWayFactory').severe(`selectTime failed: locale=${locale} date=${initial}`, error)
    return ''
  }
}

interface MonthPickerOptions {
  onPicked(date: Date): void
  /** What the page shows for its period. */
  initialText: string
  pattern?: string
  withMonth?: boolean
  withDay?: boolean
}

/** Behind the period that a page shows: 2022 to next year. */
export async function showMonthPicker(options: MonthPickerOptions): Promise<void> {
  const { onPicked, initialText, pattern = monthLabelPattern, withMonth = true, withDay = false } = options
  const picked = await showDateWheelPicker({
    title: '选择时间',
    initial: parseDate(initialText, pattern),
    firstYear: 2022,
    lastYear: new Date().getFullYear() + 1,
    withMonth,
    withDay,
  })
  if (!picked) return
  const answer = withDay ? 'yyyy-MM-dd' : withMonth ? 'yyyy-MM' : 'yyyy'
  onPicked(parseDate(picked, answer) ?? new Date())
}
