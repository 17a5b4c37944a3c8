import { useRef, useState } from 'react'
import { daysInMonth, minutePattern, padTwoDigits, parseDate } from '../../../shared/dates'
import { enumeration, type MemberOf } from '../../../shared/enumeration'
import { dismissOverlay, showOverlay } from '../overlay'
import { RoundedTabIndicator, TabBar } from '../tabs'
import { type CalendarDay, calendarDayOf, DateType, dayText, numbers, turned } from './calendarDay'
import { DayWheel } from './DayWheel'
import styles from './SecondsDateTimeSelectDialog.module.css'
import { Wheel } from './Wheel'
import { WheelSheet } from './WheelSheet'

const tag = 'SecondsDateTimeSelectDialog'
const firstYear = 2022

export const DateTimeType = enumeration('DateTimeType', { date: { label: '日期' }, time: { label: '时间' } })
export type DateTimeType = MemberOf<typeof DateTimeType>
const tabs = DateTimeType.members.map(({ label }) => label)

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

/** Day and time of day on two pages of wheels, side by side. */
function SecondsDateTimeSelectDialog({ initial, lastYear }: { initial: Date; lastYear: number }) {
  const pages = useRef<HTMLDivElement>(null)
  const [page, setPage] = useState<DateTimeType>(DateTimeType.date)
  const [day, setDay] = useState(() => calendarDayOf(initial))
  // An older bill keeps its day while its time is corrected.
  const years = numbers(Math.min(firstYear, initial.getFullYear()), Math.max(lastYear, initial.getFullYear()))
  const [hour, setHour] = useState(initial.getHours())
  const [minute, setMinute] = useState(initial.getMinutes())

  const dayWheel = (label: string, part: keyof CalendarDay, values: number[]) => (
    <DayWheel
      label={label}
      part={part}
      values={values}
      unit={DateType[part].unit}
      day={day}
      onTurn={(change) => setDay((now) => turned(now, change))}
    />
  )
  const show = (tab: DateTimeType['label']) =>
    pages.current?.children[tabs.indexOf(tab)]?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  const confirm = () => dismissOverlay(tag, `${dayText(day)} ${padTwoDigits(hour)}:${padTwoDigits(minute)}`)
  return (
    <WheelSheet
      height="calc(380px + var(--bottom-safe))"
      below="var(--bottom-safe)"
      title={
        <TabBar
          tabs={tabs}
          chosen={page.label}
          onChoose={show}
          indicator={<RoundedTabIndicator height={4} />}
        />
      }
      onCancel={() => dismissOverlay(tag, '')}
      onConfirm={confirm}
    >
      <div
        ref={pages}
        className={styles.pages}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          setPage(DateTimeType.members[Math.round(scrollLeft / clientWidth)] ?? DateTimeType.date)
        }
      >
        <div inert={page !== DateTimeType.date}>
          {dayWheel('年', 'year', years)}
          {dayWheel('月', 'month', numbers(1, 12))}
          {dayWheel('日', 'day', numbers(1, daysInMonth(day.year, day.month)))}
        </div>
        <div inert={page !== DateTimeType.time}>
          <Wheel label="时" items={numbers(0, 23).map(String)} index={hour} onTurn={setHour} />
          <span className="medium19_333333">:</span>
          <Wheel label="分" items={numbers(0, 59).map(String)} index={minute} onTurn={setMinute} />
        </div>
      </div>
    </WheelSheet>
  )
}
