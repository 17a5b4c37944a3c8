import { useState } from 'react'
import { addMonths, formatDate, padTwoDigits } from '../../../shared/dates'
import { mondayOf, periodStartText, weekStartText } from '../../../shared/periods'
import { CalenderType } from '../../../shared/records/billChoices'
import { commonStore } from '../../core/stores'
import { classes } from '../../ui/classes'
import left from '../../ui/icons/arrow-left-gold.svg'
import right from '../../ui/icons/arrow-right-gold.svg'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { numbers } from '../../ui/pickers/calendarDay'
import { Wheel } from '../../ui/pickers/Wheel'
import { ConfirmSheet } from '../../ui/sheets/ConfirmSheet'
import { SwipedPages, TabBar } from '../../ui/tabs'
import { showToast } from '../../ui/toast'
import { WeekdayNames } from '../../ui/WeekdayNames'
import { monthCells } from '../bill/month/calendarCells'
import styles from './ReportPeriodPicker.module.css'

const tag = 'report_calendar_type_dialog'
/** The years that have reports. */
export const firstYear = 2022
export const lastYear = () => new Date().getFullYear() + 1
const yearOf = (day: string) => Number(day.slice(0, 4))

export interface PickedPeriod {
  kind: CalenderType
  /** Its first day. */
  start: string
}

interface Options {
  /** Another kind of period may be picked too. */
  hasKinds?: boolean
}

/** Gives nothing when it is put away. */
export function showReportPeriodPicker(
  shown: PickedPeriod,
  options: Options = {},
): Promise<PickedPeriod | undefined> {
  return showOverlay(<ReportPeriodPickerDialog shown={shown} {...options} />, { tag, align: 'bottom' })
}

/** Of the month of the book that begins in this one, "2026-12". */
const firstDayOf = (month: string) => `${month}-${padTwoDigits(commonStore().startDay)}`

/** Where each kind begins to choose. */
function firstChoices({ kind, start }: PickedPeriod) {
  const { startDay } = commonStore()
  const { week, month } = CalenderType
  const year = yearOf(start)
  return {
    week: kind === week ? weekStartText(start) : periodStartText(week, startDay),
    month: kind === month ? firstDayOf(start.slice(0, 7)) : periodStartText(month, startDay),
    year: `${year > lastYear() ? firstYear : Math.max(year, firstYear)}-01-01`,
  }
}

function ReportPeriodPickerDialog({ shown, hasKinds = false }: Options & { shown: PickedPeriod }) {
  const [kind, setKind] = useState<CalenderType>(shown.kind)
  const [picked, setPicked] = useState(() => firstChoices(shown))
  const labels = CalenderType.members.map(({ label }) => label)
  const chooseKind = (label: string) =>
    setKind((now) => CalenderType.members.find((one) => one.label === label) ?? now)
  const pick = (start: string) => setPicked((now) => ({ ...now, [kind.value]: start }))
  return (
    <ConfirmSheet
      title={
        hasKinds ? (
          <div className={styles.kinds}>
            <TabBar tabs={labels} chosen={kind.label} height={34} onChoose={chooseKind} />
          </div>
        ) : (
          <span className="unseen">选择时间</span>
        )
      }
      // 34 only on a screen without an inset.
      below="max(var(--bottom-inset) + 10px, 34px - 1000 * var(--bottom-inset))"
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, { kind, start: picked[kind.value] })}
    >
      <div className={styles.pages}>
        <SwipedPages<CalenderType>
          tabs={hasKinds ? CalenderType.members : [kind]}
          chosen={kind}
          onChoose={setKind}
        >
          {(kind) => {
            const PickerTab = pickerTabs[kind.value]
            return <PickerTab chosen={picked[kind.value]} onPick={pick} />
          }}
        </SwipedPages>
      </div>
    </ConfirmSheet>
  )
}

interface TabProps {
  chosen: string
  onPick(start: string): void
}

/** The month or year whose weeks or months are offered; steps end with the years that have reports. */
function Pages({
  day,
  label,
  months,
  onMove,
}: {
  day: string
  label: string
  /** How far a step leads. */
  months: number
  onMove(day: string): void
}) {
  const step = (count: 1 | -1) => {
    const next = addMonths(day, count * months)
    const isOffered = count < 0 ? yearOf(next) >= firstYear : yearOf(next) <= lastYear()
    if (isOffered) onMove(next)
    else showToast(`目前只支持选择到${yearOf(day)}年`)
  }
  const unit = months === 1 ? '月' : '年'
  return (
    <div className={styles.header}>
      <button type="button" aria-label={`上一${unit}`} onClick={() => step(-1)}>
        <img src={left} alt="" width={8} height={12} />
      </button>
      <span className="dinproM17_333333">{label}</span>
      <button type="button" aria-label={`下一${unit}`} onClick={() => step(1)}>
        <img src={right} alt="" width={8} height={12} />
      </button>
    </div>
  )
}

function WeekPickerTab({ chosen, onPick }: TabProps) {
  const [month, setMonth] = useState(`${chosen.slice(0, 7)}-01`)
  const today = formatDate(new Date())
  const cells = monthCells(month, 1)
  const move = (first: string) => {
    setMonth(first)
    onPick(mondayOf(first))
  }
  return (
    <>
      <Pages day={month} label={month.slice(0, 7)} months={1} onMove={move} />
      <div className={classes(styles.weeks, cells.length > 35 && styles.dense)}>
        <WeekdayNames className="regular13_999999" />
        {cells.map(({ day, isOutside }) => (
          <button
            key={day}
            type="button"
            aria-label={day}
            aria-pressed={mondayOf(day) === chosen}
            className={classes(isOutside && day !== today && styles.pale)}
            onClick={() => onPick(mondayOf(day))}
          >
            {day === today ? '今' : Number(day.slice(8))}
          </button>
        ))}
      </div>
    </>
  )
}

function MonthPickerTab({ chosen, onPick }: TabProps) {
  const [year, setYear] = useState(`${chosen.slice(0, 4)}-01-01`)
  const thisMonth = periodStartText(CalenderType.month, commonStore().startDay).slice(0, 7)
  const move = (first: string) => {
    setYear(first)
    onPick(firstDayOf(first.slice(0, 7)))
  }
  return (
    <>
      <Pages day={year} label={year.slice(0, 4)} months={12} onMove={move} />
      <div className={styles.months}>
        {numbers(0, 11).map((count) => {
          const month = addMonths(year, count).slice(0, 7)
          return (
            <button
              key={month}
              type="button"
              aria-pressed={month === chosen.slice(0, 7)}
              className={classes(month > thisMonth && styles.pale)}
              onClick={() => onPick(firstDayOf(month))}
            >
              {month === thisMonth ? '本月' : `${count + 1}月`}
            </button>
          )
        })}
      </div>
    </>
  )
}

function YearPickerTab({ chosen, onPick }: TabProps) {
  const years = numbers(firstYear, lastYear()).map(String)
  return (
    <div className={styles.years}>
      <Wheel
        label="年"
        items={years}
        index={years.indexOf(chosen.slice(0, 4))}
        rowHeight={38}
        onTurn={(index) => onPick(`${years[index]}-01-01`)}
      />
    </div>
  )
}

const pickerTabs = { week: WeekPickerTab, month: MonthPickerTab, year: YearPickerTab }
