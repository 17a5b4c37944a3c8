import { formatDate, parseDate } from '../../../../shared/dates'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { JournalCheckInTap } from '../checkIn/JournalCheckInTap'
import { JournalEntrySource } from '../checkIn/journalCheckInArguments'
import { todayPairDayStatus } from '../journalStore'
import styles from './JournalCalendarPage.module.css'
import { JournalCalendarView } from './JournalCalendarView'
import type { JournalCalendarVM } from './JournalCalendarVM'

export function JournalCalendarPage({ viewModel }: { viewModel: JournalCalendarVM }) {
  const month = parseDate(useObservable(viewModel.month), 'yyyy-MM') ?? new Date()
  return (
    <LoadStatePageScaffold
      title="钱包状态"
      titleView={
        <h1 className={styles.month} aria-live="polite">
          <span className="medium17_333333">{formatDate(month, 'M月')}</span>
          <span className="regular13_999999">{formatDate(month, 'yyyy年')}</span>
        </h1>
      }
    >
      <JournalCalendarView viewModel={viewModel} />
      <div className={styles.today}>
        <JournalCheckInTap
          className="medium15_333333"
          checkIn={() => ({
            day: new Date(),
            status: todayPairDayStatus().self,
            source: JournalEntrySource.history,
          })}
        >
          今日状态打卡
        </JournalCheckInTap>
      </div>
    </LoadStatePageScaffold>
  )
}
