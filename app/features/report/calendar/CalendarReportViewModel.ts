import { addDays, addMonths, formatDate, padTwoDigits } from '../../../../shared/dates'
import { averagePerDay, averagePerMonth, periodEndDate, periodStartText } from '../../../../shared/periods'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { BelongType, DailyFlowGroupModel, type FlowType } from '../../../../shared/records/bill'
import { CalenderType } from '../../../../shared/records/billChoices'
import { BillFlowListModel, DailyFlowGroupListModel } from '../../../../shared/records/billLists'
import { generateCompactUuid, TMMessageBodyType } from '../../../../shared/records/message'
import { ReportFormsModel } from '../../../../shared/records/report'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { commonStore } from '../../../core/stores'
import { followToday } from '../../../host/today'
import { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { userService } from '../../account/UserService'
import { ownerFilter } from '../../bill/billBelongType'
import { filterDayGroupsByBelong } from '../../bill/list/filterDayGroupsByBelong'
import { BookFollower } from '../../book/BookFollower'
import { StartDayChangedEvent } from '../../book/events'
import { monthByStartDay, nextPresentPeriod, periodLabelOf } from '../ReportDateController'
import { type PickedPeriod, showReportPeriodPicker } from '../ReportPeriodPicker'

const { match, saveChange, billState, vaultChange } = TMMessageBodyType
const concerned: readonly unknown[] = [match, saveChange, billState, vaultChange]

/** ms for which the bills of another choice may stay while the chosen ones are on their way. */
const patience = 250
/** ms after a tap on a month */
const monthPause = 300

interface ListedBills {
  question: string
  /** Of the day or month that was asked about. */
  date: string
  days: readonly DailyFlowGroupModel[]
}

/** A week, month or year of one kind of bills, and the bills of a day in it; in a year those of a month. */
export class CalendarReportViewModel extends BaseViewModel {
  readonly periodStart: Observable<string>
  readonly selectedDate = new Observable(formatDate(new Date()))
  readonly flowType: Observable<FlowType>
  readonly belongScope = new Observable<BelongType>(BelongType.all)
  /** None until they have come. */
  private readonly forms = new Observable<ReportFormsModel | null>(null)
  private readonly listed = new Observable<ListedBills | null>(null)
  private readonly failedBills = new Observable('')
  private wantedStart: string
  /** The next answer selects the day that a period begins with. */
  private isSelectionDue = true
  private patienceTimer: ReturnType<typeof setTimeout> | undefined
  private monthTimer: ReturnType<typeof setTimeout> | undefined

  private readonly reports = new BookFollower<ReportFormsModel>({
    question: () => (userService().isMatched() ? this.wantedStart : null),
    ask: (options) => {
      const [begin, end] = [this.wantedStart, this.endOf(this.wantedStart)]
      const group_by = this.isYear ? 'month' : 'date'
      return apiGet('/api/forms', ReportFormsModel, { begin, end, group_by }, options)
    },
    show: (forms) => {
      this.forms.value = forms
      this.periodStart.value = this.wantedStart
      if (this.isSelectionDue) this.alignCalendarSelection()
    },
    forget: () => {
      this.forms.value = null
      this.isSelectionDue = true
    },
    concerns: ({ type }) => concerned.includes(type),
  })
  private readonly bills = new BookFollower<DailyFlowGroupListModel>({
    question: () => (userService().isMatched() ? this.billsQuestion : null),
    ask: (options) => (this.isYear ? this.loadMonthBills(options) : this.loadDayBills(options)),
    show: ({ list }) => {
      this.listed.value = { question: this.billsQuestion, date: this.selectedDate.value, days: list }
    },
    fail: () => {
      this.failedBills.value = this.billsQuestion
    },
    forget: () => {
      this.listed.value = null
      this.failedBills.value = ''
    },
    concerns: ({ type }) => concerned.includes(type),
  })

  constructor(
    readonly periodKind: CalenderType,
    initialFlowType: FlowType,
    start = periodStartText(periodKind, commonStore().startDay),
  ) {
    super()
    this.wantedStart = periodKind === CalenderType.month ? monthByStartDay(start) : start
    this.periodStart = new Observable(this.wantedStart)
    this.flowType = new Observable<FlowType>(initialFlowType)
  }

  override initViewModel(): void {
    this.watchObservables([
      this.periodStart,
      this.selectedDate,
      this.flowType,
      this.belongScope,
      this.forms,
      this.listed,
      this.failedBills,
    ])
    // Several calendars may be open.
    const key = `reportCalendarTab${this.periodKind}${generateCompactUuid()}`
    this.keep(
      // Before the followers, which load then.
      followToday((before) => this.followDay(before)),
      appEventBus().subscribeEvent(StartDayChangedEvent, () => this.followStartDay(), key),
      this.reports.follow(),
      this.bills.follow(),
      () => clearTimeout(this.patienceTimer),
      () => clearTimeout(this.monthTimer),
    )
  }

  get isYear(): boolean {
    return this.periodKind === CalenderType.year
  }

  get calendarPeriodLabel(): string {
    const start = this.periodStart.value
    return periodLabelOf(this.periodKind, start, this.endOf(start))
  }

  /** In cents, none until they are known; in a year the amounts stand under the first day of each month. */
  get figures(): { total: number | null; average: number | null; amounts: ReadonlyMap<string, number> } {
    const amounts = new Map<string, number>()
    const start = this.periodStart.value
    const isCounted = ownerFilter(this.belongScope.value)
    for (const entry of this.forms.valueOrNull?.trend ?? []) {
      const { amount, flow_type, date, month } = entry
      const day = this.isYear ? month && `${start.slice(0, 4)}-${padTwoDigits(month)}-01` : date
      const counts = flow_type === this.flowType.value.value && isCounted(entry)
      if (counts && day && amount !== null) amounts.set(day, (amounts.get(day) ?? 0) + amount)
    }
    if (!this.forms.valueOrNull && userService().isMatched()) return { total: null, average: null, amounts }
    const total = [...amounts.values()].reduce((sum, amount) => sum + amount, 0)
    const average = this.isYear
      ? averagePerMonth(amounts.size, total)
      : averagePerDay({ from: start, until: addDays(this.endOf(start), 1) }, total)
    return { total, average, amounts }
  }

  /** Of the bills below the calendar. */
  get billsState(): NetLoadState {
    if (this.listed.valueOrNull?.question === this.billsQuestion || !userService().isMatched()) return 'done'
    return this.failedBills.value === this.billsQuestion ? 'error' : 'loading'
  }

  get shownGroups(): readonly DailyFlowGroupModel[] {
    const listed = this.listed.valueOrNull
    if (this.billsState === 'error' || (this.billsState === 'loading' && !listed)) return []
    const { days, date } = listed ?? { days: [], date: this.selectedDate.value }
    const kind = this.flowType.value.value
    // Those of a month came for one kind, which may still be the one before.
    const ofKind = days.map((day) => ({
      ...day,
      list: day.list?.filter(({ flow_type }) => this.isYear || flow_type === kind) ?? [],
    }))
    const groups = filterDayGroupsByBelong(ofKind, this.belongScope.value)
    return groups.length > 0 ? groups : [DailyFlowGroupModel.fromJson({ date })]
  }

  selectCalendarFlowType(type: FlowType): void {
    if (type === this.flowType.value) return
    this.flowType.value = type
    this.belongScope.value = BelongType.all
    this.loadSelectedDayBills()
  }

  selectCalendarScope(index: number): void {
    this.belongScope.value = BelongType.members[index] ?? BelongType.all
  }

  selectCalendarDay(day: string, skipDelay = false): void {
    if (day === this.selectedDate.value) return
    this.selectedDate.value = day
    this.loadSelectedDayBills(skipDelay)
  }

  retryBills(): Promise<boolean> {
    this.failedBills.value = ''
    return this.bills.load({ isAsked: true })
  }

  async pickPeriod(): Promise<void> {
    const picked = await showReportPeriodPicker({ kind: this.periodKind, start: this.periodStart.value })
    if (picked) await this.onCalendarPeriodPicked(picked)
  }

  /** The period that shows stays when the picked one doesn't come. */
  async onCalendarPeriodPicked({ start }: Pick<PickedPeriod, 'start'>): Promise<void> {
    if (start === this.periodStart.value) return
    this.wantedStart = start
    this.isSelectionDue = true
    await whileLoading(() => this.reports.load({ isAsked: true }))
    if (this.wantedStart !== start || this.periodStart.value === start) return
    this.wantedStart = this.periodStart.value
    this.isSelectionDue = this.forms.valueOrNull === null
  }

  /** Today where that is possible, else the first day. */
  private alignCalendarSelection(): void {
    this.isSelectionDue = false
    const today = formatDate(new Date())
    const start = this.periodStart.value
    const hasToday = start <= today && today <= this.endOf(start)
    this.selectCalendarDay(hasToday || this.periodKind === CalenderType.month ? today : start, true)
  }

  /** Whoever has picked another day stays there. */
  private followDay(before: string): void {
    if (this.selectedDate.value !== before) return
    this.wantedStart = nextPresentPeriod(this.periodKind, this.wantedStart, before) ?? this.wantedStart
    this.isSelectionDue = true
  }

  private followStartDay(): void {
    if (this.periodKind !== CalenderType.month) return
    this.wantedStart = monthByStartDay(this.periodStart.value)
    this.periodStart.value = this.wantedStart
    this.forms.value = null
    void this.reports.load()
  }

  private endOf(start: string): string {
    return periodEndDate(start, this.periodKind, commonStore().startDay)
  }

  private get billsQuestion(): string {
    const day = this.selectedDate.value
    return this.isYear ? `${day.slice(0, 7)} ${this.flowType.value.value}` : day
  }

  private loadSelectedDayBills(skipDelay = false): void {
    clearTimeout(this.patienceTimer)
    this.patienceTimer = setTimeout(() => {
      if (this.billsState === 'loading') this.listed.value = null
    }, patience)
    clearTimeout(this.monthTimer)
    // Who taps through the months wants the last one.
    if (this.isYear && !skipDelay) this.monthTimer = setTimeout(() => void this.bills.load(), monthPause)
    else void this.bills.load()
  }

  private async loadDayBills(options: { isAsked: boolean }): Promise<ApiResponse<DailyFlowGroupListModel>> {
    const date = this.selectedDate.value
    const { code, data, msg, isKept } = await apiGet('/api/flows/date', BillFlowListModel, { date }, options)
    const day = data && { ...DailyFlowGroupModel.fromJson({ date }), list: data.list }
    return new ApiResponse(code, day && { list: [day] }, msg, isKept)
  }

  private loadMonthBills(options: { isAsked: boolean }): Promise<ApiResponse<DailyFlowGroupListModel>> {
    const path = formatPlaceholders('/api/flows/%1', [this.flowType.value.value])
    const begin = `${this.selectedDate.value.slice(0, 7)}-01`
    const end = addDays(addMonths(begin, 1), -1)
    return apiGet(path, DailyFlowGroupListModel, { begin, end }, options)
  }
}
