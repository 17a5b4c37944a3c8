import { addMonths, formatDate } from '../../../../shared/dates'
import { generateCompactUuid, TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { followToday, today } from '../../../host/today'
import { apiGet } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { BookFollower } from '../../book/BookFollower'
import {
  checkInPath,
  type JournalCheckInArguments,
  JournalEntrySource,
  JournalOwner,
} from '../checkIn/journalCheckInArguments'
import { RefreshJournalsEvent } from '../events'
import { readJournalMonth, storeJournalMonth } from '../journalStore'

const firstMonth = '2022-01'

/** Up to this one, such as "2026-12". */
function allMonths(): string[] {
  const months = [firstMonth]
  for (const last = formatDate(new Date(), 'yyyy-MM'); (months.at(-1) ?? last) < last; )
    months.push(addMonths(`${months.at(-1)}-01`, 1).slice(0, 7))
  return months
}

/** How both wallets were, month by month. */
export class JournalCalendarVM extends BaseViewModel {
  readonly months = new Observable(allMonths())
  readonly month = new Observable(this.months.value.at(-1) ?? firstMonth)
  /** Of that month, day by day; none until they are known. */
  readonly statuses = new Observable(readJournalMonth(this.month.value))
  private readonly loaded = new BookFollower({
    question: () => this.month.value,
    ask: (options) => {
      const [year, month] = this.month.value.split('-').map(Number)
      return apiGet('/api/journals', null, { year, month }, options)
    },
    show: (days) => {
      this.missingMonth = ''
      storeJournalMonth(this.month.value, days)
      this.statuses.value = readJournalMonth(this.month.value)
    },
    fail: () => this.tellMissing(),
    forget: () => {
      this.statuses.value = []
    },
    concerns: ({ type }) => type === TMMessageBodyType.journalChange,
  })

  /** Of this month the person knows that it didn't come. */
  private missingMonth = ''

  override initViewModel(): void {
    trackEvent('status_past_show')
    this.watchObservables([this.months, this.month, this.statuses])
    this.keep(
      followToday((before) => {
        this.months.value = allMonths()
        if (this.month.value === before.slice(0, 7))
          this.onJournalMonthChanged(today.getSnapshot().slice(0, 7))
      }),
      this.loaded.follow(),
      appEventBus().subscribeEvent(
        RefreshJournalsEvent,
        () => void this.loaded.load(),
        // The page may have been opened twice.
        `refresh_journals_calendar${generateCompactUuid()}`,
      ),
    )
  }

  onJournalMonthChanged(month: string): void {
    if (month === this.month.value) return
    this.month.value = month
    this.statuses.value = readJournalMonth(month)
    void this.loaded.load()
  }

  /** Without a word the empty days would say that nobody has noted anything. */
  private tellMissing(): void {
    if (this.statuses.value.length > 0 || this.missingMonth === this.month.value) return
    this.missingMonth = this.month.value
    showToast('网络异常，请稍后再试')
  }

  openPartnerStatus(date: string, { title, image }: { title: string; image: string }): void {
    const extra: Partial<JournalCheckInArguments> = {
      date,
      title,
      image,
      type: JournalOwner.ta,
      from: JournalEntrySource.history,
    }
    void appRouter().push(checkInPath, extra)
  }
}
