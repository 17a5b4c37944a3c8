import { definePage, type FeaturePages } from '../../core/router'
import { JournalCalendarPage } from './calendar/JournalCalendarPage'
import { JournalCalendarVM } from './calendar/JournalCalendarVM'
import { JournalCheckInPage } from './checkIn/JournalCheckInPage'
import { JournalCheckInVM } from './checkIn/JournalCheckInVM'
import { readJournalCheckInArguments } from './checkIn/journalCheckInArguments'

export const pages: FeaturePages = {
  '/journals_calendar': definePage({ viewModel: () => new JournalCalendarVM(), view: JournalCalendarPage }),
  '/journals_calendar/status/sign': definePage({
    viewModel: ({ extra }) => new JournalCheckInVM(readJournalCheckInArguments(extra)),
    view: JournalCheckInPage,
  }),
}
