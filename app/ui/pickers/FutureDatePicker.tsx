import { useState } from 'react'
import { daysInMonth, parseLocalDateTime } from '../../../shared/dates'
import { showOverlay } from '../overlay'
import {
  type CalendarDay,
  calendarDayOf,
  dayText,
  leastDay,
  leastMonth,
  nearestDay,
  newYearsEve,
  numbers,
  turnedAfter,
} from './calendarDay'
import { datePickerTag } from './DateWheelPicker'
import { DayWheel } from './DayWheel'
import { WheelSheet } from './WheelSheet'

interface Props {
  /** Tomorrow when none is given. */
  initial: Date | null
  lastYear: number
}

/** Asks for a day to come: "2027-03-05". Empty when closed, nothing when put away. */
export function showUserBirthdayDialog(initial: Date | null, lastYear: number): Promise<string | undefined> {
  const sheet = (close: (day: string) => void) => (
    <FutureDatePicker initial={initial} lastYear={lastYear} close={close} />
  )
  return showOverlay<string>(sheet, { tag: datePickerTag, align: 'bottom' })
}

/** The day on which a wish comes true, or its plan begins or ends: until the end of next year. */
export function pickPlanDate(shown: string): Promise<string | undefined> {
  const initial = parseLocalDateTime(shown.replaceAll('.', '-'))
  return showUserBirthdayDialog(initial, new Date().getFullYear() + 1)
}

function tomorrow(): CalendarDay {
  const now = new Date()
  return calendarDayOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1))
}

function FutureDatePicker({ initial, lastYear, close }: Props & { close(day: string): void }) {
  const first = tomorrow()
  const offered = (day: CalendarDay) =>
    nearestDay(day, tomorrow(), newYearsEve(Math.max(lastYear, first.year)))
  const [chosen, setChosen] = useState(() => offered(initial ? calendarDayOf(initial) : first))
  const { year, month } = chosen
  const wheel = (label: string, part: keyof CalendarDay, values: number[]) => (
    <DayWheel
      isLarge
      label={label}
      part={part}
      values={values}
      day={chosen}
      onTurn={(change) => setChosen((now) => turnedAfter(first, now, change))}
    />
  )
  return (
    <WheelSheet
      title="选择时间"
      onCancel={() => close('')}
      // Midnight may have passed since the sheet was opened.
      onConfirm={() => close(dayText(offered(chosen)))}
    >
      {wheel('年', 'year', numbers(first.year, lastYear))}
      {wheel('月', 'month', numbers(leastMonth(first, year), 12))}
      {wheel('日', 'day', numbers(leastDay(first, year, month), daysInMonth(year, month)))}
    </WheelSheet>
  )
}
