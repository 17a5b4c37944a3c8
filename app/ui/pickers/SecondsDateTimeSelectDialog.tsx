import { useState } from 'react'
import { daysInMonth, minutePattern, padTwoDigits, parseDate } from '../../../shared/dates'
import { dismissOverlay, showOverlay } from '../overlay'
import { calendarDayOf, dayText, nearestDay, newYear, newYearsEve, numbers, turned } from './calendarDay'
import styles from './SecondsDateTimeSelectDialog.module.css'
import { Wheel } from './Wheel'
import { WheelSheet } from './WheelSheet'

const tag = 'SecondsDateTimeSelectDialog'
const firstYear = 2022

/** "2024-03-05 09:07"; empty when closed, nothing when put away. */
export function showSecondsDateTimePicker(
  initial: Date | null,
  lastYear: number,
): Promise<string | undefined> {
  const dialog = <SecondsDateTimeSelectDialog initial={initial ?? new Date()} lastYear={lastYear} />
  return showOverlay<string>(dialog, { tag, align: 'bottom' })
}

/** Asks for the moment of a bill. Nothing happens when the person closes the wheels. */
export async function openBillTimePicker(onPicked: (time: Date) => void, current: string): Promise<void> {
  const picked = await showSecondsDateTimePicker(
    parseDate(current, minutePattern),
    new Date().getFullYear() + 1,
  )
  if (picked) onPicked(parseDate(picked, minutePattern) ?? new Date())
}

/** Day and time of day on two pages of wheels. */
function SecondsDateTimeSelectDialog({ initial, lastYear }: { initial: Date; lastYear: number }) {
  const [page, setPage] = useState<'date' | 'time'>('date')
  const [day, setDay] = useState(() =>
    nearestDay(calendarDayOf(initial), newYear(firstYear), newYearsEve(lastYear)),
  )
  const [hour, setHour] = useState(initial.getHours())
  const [minute, setMinute] = useState(initial.getMinutes())
  const years = numbers(firstYear, lastYear)

  const dayWheel = (label: string, unit: string, key: keyof typeof day, values: number[]) => (
    <Wheel
      label={label}
      items={values.map((value) => `${value}${unit}`)}
      index={Math.max(0, values.indexOf(day[key]))}
      onTurn={(index) => setDay(turned(day, { [key]: values[index] }))}
    />
  )
  const tab = (name: typeof page, label: string) => (
    <button type="button" role="tab" aria-selected={page === name} onClick={() => setPage(name)}>
      {label}
    </button>
  )
  const confirm = () => dismissOverlay(tag, `${dayText(day)} ${padTwoDigits(hour)}:${padTwoDigits(minute)}`)
  return (
    <WheelSheet
      title={
        <div className={styles.tabs} role="tablist">
          {tab('date', '日期')}
          {tab('time', '时间')}
        </div>
      }
      onCancel={() => dismissOverlay(tag, '')}
      onConfirm={confirm}
    >
      {page === 'date' ? (
        <>
          {dayWheel('年', '', 'year', years)}
          {dayWheel('月', '月', 'month', numbers(1, 12))}
          {dayWheel('日', '日', 'day', numbers(1, daysInMonth(day.year, day.month)))}
        </>
      ) : (
        <>
          <Wheel label="时" items={numbers(0, 23).map(String)} index={hour} onTurn={setHour} />
          <span className="medium19_333333">:</span>
          <Wheel label="分" items={numbers(0, 59).map(padTwoDigits)} index={minute} onTurn={setMinute} />
        </>
      )}
    </WheelSheet>
  )
}
