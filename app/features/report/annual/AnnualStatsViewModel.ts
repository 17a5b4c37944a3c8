import { padTwoDigits } from '../../../../shared/dates'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import { PeriodSummaryModel, ScopeAmountsModel } from '../../../../shared/records/billLists'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { commonStore } from '../../../core/stores'
import { followToday } from '../../../host/today'
import { apiGet } from '../../../net/apiRequest'
import { showMonthPicker } from '../../../ui/pickers/DateWheelPicker'
import { BookFollower } from '../../book/BookFollower'
import { BottomNavigatorType } from '../../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../../home/events'

/** In which scope of the answer a choice stands. */
const scopeKeys: Record<string, keyof ScopeAmountsModel> = {
  all: 'all',
  self: 'self',
  ta: 'other',
  together: 'both',
}

/** One year of the book, month by month. */
export class AnnualStatsViewModel extends BaseViewModel {
  readonly period = new Observable<CalenderType>(CalenderType.year)
  readonly year = new Observable(String(new Date().getFullYear()))
  readonly scope = new Observable<FormBillEnum>(FormBillEnum.all)
  readonly visibleMonths = new Observable(new Date().getMonth() + 1)
  private readonly annualData = new Observable<ScopeAmountsModel | null>(null)
  private readonly flows = new BookFollower<ScopeAmountsModel>({
    question: () => this.year.value,
    ask: (options) => apiGet('/api/flows/annual', ScopeAmountsModel, { year: this.year.value }, options),
    show: (data) => {
      this.annualData.value = data
    },
    forget: () => {
      this.annualData.value = null
    },
  })
  readonly loadState = this.flows.loadState

  override initViewModel(): void {
    this.watchObservables([this.year, this.scope, this.visibleMonths, this.loadState, this.annualData])
    this.keep(
      followToday((before) => {
        if (this.year.value !== before.slice(0, 4)) return
        this.visibleMonths.value = new Date().getMonth() + 1
        this.showYear(new Date().getFullYear())
      }),
      this.flows.follow(),
    )
  }

  /** Of the chosen scope. */
  get summary(): PeriodSummaryModel {
    const key = scopeKeys[this.scope.value.name] ?? 'all'
    return this.annualData.valueOrNull?.[key] ?? PeriodSummaryModel.fromJson({})
  }

  loadAnnualFlows(): Promise<boolean> {
    return this.flows.load({ isAsked: true })
  }

  pickYear(): Promise<void> {
    return showMonthPicker({
      initialText: this.year.value,
      pattern: 'yyyy',
      withMonth: false,
      onPicked: (date) => this.showYear(date.getFullYear()),
    })
  }

  showYear(year: number): void {
    if (String(year) === this.year.value) return
    const now = new Date()
    this.year.value = String(year)
    this.visibleMonths.value = year === now.getFullYear() ? now.getMonth() + 1 : 12
    this.annualData.value = null
    this.loadState.value = 'loading'
    void this.flows.load()
  }

  /** In the reports of the home page. */
  async openMonth(month: number): Promise<void> {
    const day = `${this.year.value}-${padTwoDigits(month)}-${padTwoDigits(commonStore().startDay)}`
    await appRouter().go('/home')
    appEventBus().fireEvent(
      new SwitchHomeTabEvent(BottomNavigatorType.chart, undefined, CalenderType.month, day),
    )
  }
}
