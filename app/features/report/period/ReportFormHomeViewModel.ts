import { budgetMonthOf } from '../../../../shared/periods'
import { FlowType } from '../../../../shared/records/bill'
import { BudgetType, CalenderType, type FormBillEnum } from '../../../../shared/records/billChoices'
import { generateCompactUuid } from '../../../../shared/records/message'
import {
  type ReportEntryModel,
  type ReportFlowListModel,
  ReportFormsModel,
  ReportStatisticsSet,
} from '../../../../shared/records/report'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { commonStore } from '../../../core/stores'
import { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { userService } from '../../account/UserService'
import { ownerFilter } from '../../bill/billBelongType'
import { BookFollower } from '../../book/BookFollower'
import { bookMonthLabel } from '../../book/bookMonths'
import { ChangeCurrencyEvent } from '../../book/events'
import { ShowEditBudgetDialogEvent } from '../../budget/events'
import { RefreshChartDataEvent } from '../../home/events'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { ReportDateController } from '../ReportDateController'
import { ReportRanking } from './ReportRanking'

const log = getLogger('ReportFormHomeViewModel')

/** In the order of the tabs. */
export const reportFlowTypes: readonly FlowType[] = [FlowType.expense, FlowType.income, FlowType.store]

/** What came in reply for a period. Its name and its figures change together. */
export interface ReportPeriod {
  kind: CalenderType
  /** The first day. */
  start: string
  statistics: ReportStatisticsSet
  forms: ReportFormsModel
  ranking: ReportFlowListModel[]
}

type LoadOptions = { isAsked: boolean }

/** What the two spent, earned and saved in a week, a month or a year. */
export class ReportFormHomeViewModel extends BaseViewModel {
  readonly dateController = new ReportDateController(CalenderType.month)
  readonly ranking = new ReportRanking(this.dateController)
  readonly flowType = new Observable<FlowType>(FlowType.expense)
  /** Of which kinds somebody has seen the ranking. */
  private readonly seenRankings = new Set<FlowType>()
  /** The one before stays until the chosen one has come. */
  private readonly loadedPeriod = new Observable<ReportPeriod | null>(null)
  /** As the date controller names it. */
  private readonly failedPeriod = new Observable('')
  /** All that came since the last change, by how their log lines name them. */
  private seenPeriods = new Map<string, ReportPeriod>()
  /** The largest bills that are still on their way. */
  private pendingRankings = new Map<string, ReturnType<ReportRanking['load']>>()
  private asked = ''
  private readonly figures = new BookFollower<ReportPeriod>({
    question: () => (userService().isMatched() ? this.dateController.getSnapshot() : null),
    ask: (options) => this.loadPeriod(options),
    show: (period) => this.showPeriod(period),
    fail: () => {
      this.failedPeriod.value = this.dateController.getSnapshot()
    },
    forget: () => {
      this.seenPeriods = new Map()
      this.ranking.forget()
      this.loadedPeriod.value = null
      this.failedPeriod.value = ''
    },
  })

  override initViewModel(): void {
    this.watchObservables([this.flowType, this.loadedPeriod, this.failedPeriod, this.ranking.shown])
    // The home page's tab and a page of its own may be open together.
    const key = `report_home_${generateCompactUuid()}`
    const bus = appEventBus()
    this.keep(
      this.dateController.subscribeReportDateEvents(),
      this.dateController.subscribe(() => {
        this.failedPeriod.value = ''
        void this.figures.load()
      }),
      this.figures.follow(),
      bus.subscribeEvent(ChangeCurrencyEvent, this.safeNotifyListeners, `${key}Currency`),
      bus.subscribeEvent(RefreshChartDataEvent, (event) => this.onRefreshEvent(event), `${key}Refresh`),
    )
  }

  /** What shows: of a person without a partner, a period without anything. */
  get period(): ReportPeriod {
    const { periodKind: kind, periodStart: start } = this.dateController
    const nothing = {
      statistics: ReportStatisticsSet.fromJson({}),
      forms: ReportFormsModel.fromJson({}),
      ranking: [],
    }
    const loaded = userService().isMatched() ? this.loadedPeriod.valueOrNull : null
    return loaded ?? { kind, start, ...nothing }
  }

  /** Of the chosen period. */
  get loadState(): NetLoadState {
    const { periodKind, periodStart } = this.dateController
    const loaded = this.loadedPeriod.valueOrNull
    const isLoaded = loaded?.kind === periodKind && loaded.start === periodStart
    if (isLoaded || !userService().isMatched()) return 'done'
    return this.failedPeriod.value === this.dateController.getSnapshot() ? 'error' : 'loading'
  }

  reload(): Promise<boolean> {
    this.failedPeriod.value = ''
    return this.figures.load({ isAsked: true })
  }

  chooseFlowType(type: FlowType): void {
    trackEvent('report_ck', { ck_function_name: type.label })
    this.flowType.value = type
  }

  /** What the charts are drawn from. */
  entriesForScope(type: FlowType, scope: FormBillEnum): ReportEntryModel[] {
    const isCounted = ownerFilter(scope.belongType)
    return this.period.forms.trend.filter((entry) => entry.flow_type === type.value && isCounted(entry))
  }

  noteRankingShown(type: FlowType): void {
    if (this.seenRankings.has(type)) return
    this.seenRankings.add(type)
    trackEvent('report_sort_IM', { flow_type: type.label })
  }

  openCalendar(): unknown {
    return runWhenMatched(() => {
      trackEvent('report_ck', { ck_function_name: '日历' })
      const visit = appRouter().push('/report/calendar')
      trackCmgoEvent('Calendar.IM')
      trackEvent('calendar_show')
      return visit
    })
  }

  /** The month that holds the first day of the period, with its editor open. */
  async setBudget(scope: FormBillEnum): Promise<void> {
    trackEvent('report_ck', { ck_function_name: '设置预算' })
    const { start, kind } = this.period
    const date = bookMonthLabel(budgetMonthOf(start, kind, commonStore().startDay))
    const initialBudgetType = BudgetType.members.find(({ belongType }) => belongType === scope.belongType)
    const router = appRouter()
    // Its code may still have to come.
    const end = router.subscribe(() => {
      if (router.top?.state.path !== '/bill/month_budget') return
      end()
      appEventBus().fireEvent(new ShowEditBudgetDialogEvent())
    })
    await router.push('/bill/month_budget', { date, initialBudgetType })
    end()
  }

  /** Whoever follows a line about a week gets to that week, whatever was shown here. */
  private onRefreshEvent({ flowType, calenderType: kind, dateText: start }: RefreshChartDataEvent): void {
    if (flowType && reportFlowTypes.includes(flowType)) this.flowType.value = flowType
    if (kind && start) this.dateController.applyPickedPeriod({ kind, start })
  }

  private showPeriod(period: ReportPeriod): void {
    this.ranking.show(period.ranking)
    this.loadedPeriod.value = period
  }

  /** One that was seen shows at once; its figures are asked for anew, as those of today may have changed. */
  private async loadPeriod(options: LoadOptions): Promise<ApiResponse<ReportPeriod>> {
    const { periodKind: kind, periodStart: start, periodEnd: end } = this.dateController
    const key = `s{${start}}_b${end}_1`
    // Who asks for the same again has heard of a change.
    if (key === this.asked) {
      this.seenPeriods = new Map()
      this.pendingRankings = new Map()
    }
    this.asked = key
    const { seenPeriods } = this
    const seen = seenPeriods.get(key)
    if (seen) this.showPeriod(seen)
    const [trends, forms, pages] = await Promise.all([
      this.loadFlowTrends(options),
      this.loadReportForms(options),
      this.loadRanking(key, seen, options),
    ])
    const replies = [trends, forms, ...pages]
    const failed = replies.find(({ hasData }) => !hasData)
    const ranking = pages.map(({ data }) => data)
    const period = { kind, start, statistics: trends.data, forms: forms.data, ranking } as ReportPeriod
    const { code, msg } = failed ?? trends
    const isKept = replies.some((reply) => reply.isKept)
    // Lists that are opened belong to this visit.
    if (!failed && !isKept)
      seenPeriods.set(key, { ...period, ranking: ranking.slice(0, 1) as ReportFlowListModel[] })
    return new ApiResponse(code, failed ? null : period, msg, isKept)
  }

  private async loadRanking(
    key: string,
    seen: ReportPeriod | undefined,
    options: LoadOptions,
  ): ReturnType<ReportRanking['load']> {
    const { pendingRankings } = this
    const pending = pendingRankings.get(key)
    if (seen) {
      log.info(`hit cache, key: ${key}`)
      return seen.ranking.map((list) => new ApiResponse(200, list, ''))
    }
    if (pending) {
      log.info(`waiting existing request, key: ${key}`)
      return pending
    }
    log.info(`not hit cache, key: ${key}`)
    const ranking = this.ranking.load(options)
    pendingRankings.set(key, ranking)
    await ranking
    pendingRankings.delete(key)
    return ranking
  }

  private loadFlowTrends(options: LoadOptions): Promise<ApiResponse<ReportStatisticsSet>> {
    const { periodKind, periodStart: begin, periodEnd: end } = this.dateController
    const days = periodKind === CalenderType.year ? { year: begin.slice(0, 4) } : { begin, end }
    return apiGet('/api/flows/trends', ReportStatisticsSet, { ...days, date_type: periodKind.value }, options)
  }

  private loadReportForms(options: LoadOptions): Promise<ApiResponse<ReportFormsModel>> {
    const { periodKind, periodStart: begin, periodEnd: end } = this.dateController
    const group_by = periodKind === CalenderType.year ? 'month' : 'date'
    return apiGet('/api/forms', ReportFormsModel, { begin, end, group_by }, options)
  }
}
