import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { addDays, daysInMonth } from '../../../../shared/dates'
import type { PairDayStatusModel } from '../../../../shared/records/journal'
import { today } from '../../../host/today'
import { Carousel } from '../../../ui/Carousel'
import { useObservable } from '../../../ui/useObservable'
import styles from './JournalCalendarView.module.css'
import type { JournalCalendarVM } from './JournalCalendarVM'
import { JournalDayGrid } from './JournalDayGrid'

const steps: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }
/** Of a month that isn't shown. */
const unknown: (PairDayStatusModel | null)[] = []

/** The day of the same number, or the first one when the month is too short for it. */
function sameDayOf(month: string, day: string): string {
  const [year = 0, number = 0] = month.split('-').map(Number)
  return Number(day.slice(-2)) > daysInMonth(year, number) ? `${month}-01` : month + day.slice(-3)
}

const dayOf = (element: EventTarget | null) => (element instanceof HTMLElement && element.dataset.day) || null

/** The months side by side. For a keyboard each is one stop, and the arrow keys go from day to day. */
export function JournalCalendarView({ viewModel }: { viewModel: JournalCalendarVM }) {
  const months = useObservable(viewModel.months)
  const month = useObservable(viewModel.month)
  const statuses = useObservable(viewModel.statuses)
  const view = useRef<HTMLElement>(null)
  const present = useObservable(today)
  /** The day that had the focus last. */
  const [chosen, setChosen] = useState(present)
  const isReached = useRef(false)
  useEffect(() => {
    if (isReached.current)
      view.current?.querySelector<HTMLElement>(`[data-day="${chosen}"]`)?.focus({ preventScroll: true })
    isReached.current = false
  }, [chosen])
  const first = [chosen, present].find((day) => day.startsWith(month)) ?? `${month}-01`

  const reach = (day: string) => {
    viewModel.onJournalMonthChanged(day.slice(0, 7))
    isReached.current = true
    setChosen(day)
  }
  const goOn = (event: KeyboardEvent) => {
    const step = steps[event.key]
    const from = dayOf(event.target)
    if (!step || !from) return
    event.preventDefault()
    const day = addDays(from, step)
    if (day >= `${months[0]}-01` && (day <= present || step < 0)) reach(day)
  }
  const turn = (to: string) => {
    const from = view.current?.contains(document.activeElement) ? dayOf(document.activeElement) : null
    if (from) reach(sameDayOf(to, from))
    else viewModel.onJournalMonthChanged(to)
  }
  return (
    <section
      ref={view}
      className={styles.view}
      aria-label="日历"
      onKeyDown={goOn}
      onFocus={({ target }) => setChosen(dayOf(target) ?? chosen)}
    >
      <Carousel
        className={styles.months}
        label="月份"
        items={months}
        position={months.indexOf(month)}
        hasEnds
        turnTime={200}
        onTurn={(position) => turn(months[position] ?? month)}
      >
        {(one) => (
          <JournalDayGrid
            month={one}
            statuses={one === month ? statuses : unknown}
            firstReached={one === month ? first : ''}
            viewModel={viewModel}
          />
        )}
      </Carousel>
    </section>
  )
}
