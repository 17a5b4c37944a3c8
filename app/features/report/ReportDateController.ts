import { copyDateTime, formatDate, padTwoDigits, parseLocalDateTime } from '../../../shared/dates'
import { periodEndDate, periodStartText } from '../../../shared/periods'
import { CalenderType } from '../../../shared/records/billChoices'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { Listeners, type Source } from '../../core/Observable'
import { commonStore } from '../../core/stores'
import { followToday } from '../../host/today'
import { StartDayChangedEvent } from '../book/events'
import { firstYear, lastYear, type PickedPeriod, showReportPeriodPicker } from './ReportPeriodPicker'

const dayLabel = (day: string) => day.replaceAll('-', '.')

/** "2026.12.28-2027.01.03", "2026年12月", "2026年" */
export function periodLabelOf(kind: CalenderType, start: string, end: string): string {
  if (kind === CalenderType.week) return `${dayLabel(start)}-${dayLabel(end)}`
  const [year, month] = start.split('-')
  return kind === CalenderType.month ? `${year}年${month}月` : `${year}年`
}

/** The first day of a month by the day on which months begin now; it may come from a time before that was changed. */
export function monthByStartDay(start: string): string {
  const [yearAndMonth, oldDay] = [start.slice(0, 8), Number(start.slice(8))]
  const { startDay } = commonStore()
  // This month stays this month, also when it hasn't begun yet by the new day.
  const isThisMonth = start === periodStartText(CalenderType.month, oldDay)
  return isThisMonth
    ? periodStartText(CalenderType.month, startDay)
    : `${yearAndMonth}${padTwoDigits(startDay)}`
}

/** Where a period that was the present one until that day has ended: the one that has begun since. */
export function nextPresentPeriod(kind: CalenderType, start: string, before: string): string | null {
  const { startDay } = commonStore()
  const present = periodStartText(kind, startDay)
  return start === periodStartText(kind, startDay, before) && start !== present ? present : null
}

/** No period at all, but everything since the first bill; this is its name in the log. */
export const AllDateModel = { toString: () => 'AllDateModel' }

/** The period that a report shows: its kind and its first day, "2026-12-25". */
export class ReportDateController implements Source<string> {
  private readonly listeners = new Listeners()
  readonly subscribe = this.listeners.subscribe

  constructor(
    private kind: CalenderType,
    private start = periodStartText(kind, commonStore().startDay),
  ) {}

  get periodKind(): CalenderType {
    return this.kind
  }

  get periodStart(): string {
    return this.start
  }

  get periodEnd(): string {
    return periodEndDate(this.start, this.kind, commonStore().startDay)
  }

  /** "2026-12-25_month" */
  readonly getSnapshot = (): string => `${this.start}_${this.kind.value}`

  get periodLabel(): string {
    return periodLabelOf(this.kind, this.start, this.periodEnd)
  }

  toString(): string {
    const [year, month] = this.start.split('-').map(Number)
    if (this.kind === CalenderType.month) return `MonthDateModel(year: ${year}, month: ${month})`
    return this.kind === CalenderType.year ? `YearDateModel(year: ${year})` : this.getSnapshot()
  }

  /** Whether it is the month of today: the one that a report opens with. */
  get isThisMonth(): boolean {
    const today = formatDate(new Date())
    return this.kind === CalenderType.month && this.start <= today && today <= this.periodEnd
  }

  showPreviousPeriod(): void {
    this.step(-1)
  }

  showNextPeriod(): void {
    this.step(1)
  }

  async openPeriodPicker(): Promise<void> {
    trackEvent('report_ck', { ck_function_name: '日期' })
    const { kind, start } = this
    const picked = await showReportPeriodPicker({ kind, start }, { hasKinds: true })
    if (picked) this.applyPickedPeriod(picked)
  }

  applyPickedPeriod({ kind, start }: PickedPeriod): void {
    if (kind !== this.kind || start !== this.start) this.showPeriod(kind, start)
  }

  showThisMonth(): void {
    this.showPeriod(CalenderType.month, periodStartText(CalenderType.month, commonStore().startDay))
  }

  setPeriodStart(start: string): void {
    this.showPeriod(this.kind, start)
  }

  /** From then on its months begin on the day that holds, and the present period is followed by the next one. */
  subscribeReportDateEvents(): () => void {
    // Several reports may be open: each has a key of its own.
    const key = `report_date_${generateCompactUuid()}`
    const follow = () => this.kind === CalenderType.month && this.setPeriodStart(this.start)
    const ends = [
      appEventBus().subscribeEvent(StartDayChangedEvent, follow, key),
      followToday((before) => {
        const next = nextPresentPeriod(this.kind, this.start, before)
        if (next) this.setPeriodStart(next)
      }),
    ]
    return () => {
      for (const end of ends) end()
    }
  }

  private step(count: 1 | -1): void {
    trackEvent('report_ck', { ck_function_name: '日期' })
    const date = parseLocalDateTime(this.start) ?? new Date()
    const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    const moved = {
      week: { day: day + 7 * count },
      month: { month: month + count },
      year: { year: Math.min(Math.max(year + count, firstYear), lastYear()) },
    }
    this.setPeriodStart(formatDate(copyDateTime(date, moved[this.kind.value])))
  }

  private showPeriod(kind: CalenderType, start: string): void {
    this.kind = kind
    this.start = kind === CalenderType.month ? monthByStartDay(start) : start
    this.listeners.notify()
  }
}
