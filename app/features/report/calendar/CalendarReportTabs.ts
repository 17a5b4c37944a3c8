import { AssistantDailyTasks } from '../../../../shared/dailyTasks'
import type { FlowType } from '../../../../shared/records/bill'
import type { CalenderType } from '../../../../shared/records/billChoices'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { completeAssistantDailyTask } from '../../assistant/dailyTasks'
import { CalendarReportViewModel } from './CalendarReportViewModel'

/** The calendars of a week, a month and a year. Each loads when it is first shown. */
export class CalendarReportTabs extends BaseViewModel {
  readonly tabs = new Observable<readonly CalendarReportViewModel[]>([])
  readonly shownKind: Observable<CalenderType>

  constructor(
    first: CalenderType,
    private readonly flowType: FlowType,
    /** Of the first one; that of today without it. */
    private start?: string,
  ) {
    super()
    this.shownKind = new Observable<CalenderType>(first)
  }

  override initViewModel(): void {
    this.watchObservables([this.tabs, this.shownKind])
    void completeAssistantDailyTask(AssistantDailyTasks.lookStoreForm)
    this.showTab(this.shownKind.value)
  }

  showTab(kind: CalenderType): void {
    this.shownKind.value = kind
    if (this.tabs.value.some(({ periodKind }) => periodKind === kind)) return
    const tab = new CalendarReportViewModel(kind, this.flowType, this.start)
    this.start = undefined
    tab.initViewModel()
    this.keep(() => tab.disposeViewModel())
    this.tabs.value = [...this.tabs.value, tab]
  }
}
