import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { addDays, formatDate } from '../../../../shared/dates'
import type { PairDayStatusModel } from '../../../../shared/records/journal'
import { Carousel } from '../../../ui/Carousel'
import { useObservable } from '../../../ui/useObservable'
import styles from './JournalCalendarView.module.css'
import type { JournalCalendarVM } from './JournalCalendarVM'
import { JournalDayGrid } from './JournalDayGrid'

const steps: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }
/** Of a month that isn't shown. */
const unknown: (PairDayStatusModel | null)[] = []

/** The months side by side. The arrow keys go from day to day. */
export function JournalCalendarView({ viewModel }: { viewModel: JournalCalendarVM }) {
  const months = useObservable(viewModel.months)
  const month = useObservable(viewModel.month)
  const statuses = useObservable(viewModel.statuses)
  const view = useRef<HTMLElement>(null)
  const [reached, setReached] = useState<string | null>(null)
  useEffect(() => {
    view.current?.querySelector<HTMLElement>(`[data-day="${reached}"]`)?.focus({ preventScroll: true })
  }, [reached])

  const goOn = (event: KeyboardEvent) => {
    const step = steps[event.key]
    const from = event.target instanceof HTMLElement && event.target.dataset.day
    if (!step || !from) return
    event.preventDefault()
    const day = addDays(from, step)
    if (day < `${months[0]}-01` || day > formatDate(new Date())) return
    viewModel.onJournalMonthChanged(day.slice(0, 7))
    setReached(day)
  }
  return (
    <section ref={view} className={styles.view} aria-label="日历" onKeyDown={goOn}>
      <Carousel
        className={styles.months}
        label="月份"
        items={months}
        position={months.indexOf(month)}
        hasEnds
        turnTime={200}
        onTurn={(position) => viewModel.onJournalMonthChanged(months[position] ?? month)}
      >
        {(one) => (
          <JournalDayGrid month={one} statuses={one === month ? statuses : unknown} viewModel={viewModel} />
        )}
      </Carousel>
    </section>
  )
}
