import type { CalendarDay } from './calendarDay'
import { Wheel } from './Wheel'

interface Props {
  label: string
  /** What of the day the wheel turns, and what it offers. */
  part: keyof CalendarDay
  values: readonly number[]
  unit?: string
  day: CalendarDay
  isLarge?: boolean
  onTurn(change: Partial<CalendarDay>): void
}

export function DayWheel({ label, part, values, unit = '', day, isLarge, onTurn }: Props) {
  return (
    <Wheel
      isLarge={isLarge}
      label={label}
      items={values.map((value) => `${value}${unit}`)}
      index={Math.max(0, values.indexOf(day[part]))}
      onTurn={(index) => onTurn({ [part]: values[index] })}
    />
  )
}
