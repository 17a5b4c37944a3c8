import { ReportListModel, type ReportUnlockModel } from '../../../../shared/records/monthlyReport'
import { ReportAnalysisStatus } from '../../../../shared/records/reportAnalysisStatus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { pause } from '../../../core/pause'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { showMonthPicker } from '../../../ui/pickers/DateWheelPicker'
import { BookFollower } from '../../book/BookFollower'
import { reportAnalysisState } from './reportAnalysis'
import { createMonthlyReport } from './reportRequests'

const { creating, updating } = ReportAnalysisStatus

/** ms: a loading view that only flashes looks like a fault. */
const shortestLoading = 500

/** ms until it is asked again whether a report is ready. */
const nextLook = 2000

/** Which months of a year have a report, or can have one. */
export class ReportListViewModel extends BaseViewModel {
  readonly loadState = new Observable<NetLoadState>('loading')
  readonly yearText = new Observable(String(new Date().getFullYear()))
  readonly reportList = new Observable<readonly ReportUnlockModel[]>([])
  /** Whose reports are in the list. */
  private shownYear = ''
  private loadingSince = Date.now()
  private nextLookTimer: ReturnType<typeof setTimeout> | undefined
  private readonly reports = new BookFollower<ReportListModel>({
    question: () => this.yearText.value,
    ask: (options) => apiGet('/api/report/list', ReportListModel, { year: this.yearText.value }, options),
    show: ({ list }) => void this.showReports(list),
    fail: () => {
      this.loadState.value = this.shownYear === this.yearText.value ? 'done' : 'error'
    },
    forget: () => {
      this.shownYear = ''
      this.reportList.value = []
      this.startLoading()
    },
  })

  constructor(
    /** For which the page was asked. It begins with this year all the same. */
    readonly year: number,
    private readonly from = 'AI报告常驻入口',
  ) {
    super()
  }

  override initViewModel(): void {
    trackEvent('ai_report_list_show', { from: this.from })
    this.watchObservables([this.loadState, this.yearText, this.reportList])
    this.keep(
      reportAnalysisState().status.listen(() => void this.reports.load()),
      this.reports.follow(),
      () => clearTimeout(this.nextLookTimer),
    )
  }

  loadReportList(): Promise<boolean> {
    return this.reports.load({ isAsked: true })
  }

  retry(): void {
    this.startLoading()
    void this.loadReportList()
  }

  pickYear(): Promise<void> {
    return showMonthPicker({
      initialText: this.yearText.value,
      pattern: 'yyyy',
      withMonth: false,
      onPicked: (date) => this.showYear(String(date.getFullYear())),
    })
  }

  async showYear(year: string): Promise<void> {
    if (year === this.yearText.value) return
    this.yearText.value = year
    await whileLoading(() => this.loadReportList())
  }

  createReportFromCard(month: ReportUnlockModel): Promise<void> {
    trackEvent('ai_report_card_ck', { type: '生成报告' })
    return createMonthlyReport(month, () => this.loadReportList())
  }

  async openReportAnalysis({ year, month }: ReportUnlockModel): Promise<void> {
    trackEvent('ai_report_card_ck', { type: '点击查看' })
    await appRouter().push('/report/analysis_intro', { year, month })
    await this.reports.load()
  }

  noteCardSeen({ is_open, can_unlock }: ReportUnlockModel): void {
    trackEvent('ai_report_card_show', { type: is_open ? '已生成' : can_unlock ? '未生成' : '数据不足' })
  }

  private startLoading(): void {
    this.loadState.value = 'loading'
    this.loadingSince = Date.now()
  }

  private async showReports(list: readonly ReportUnlockModel[]): Promise<void> {
    this.shownYear = this.yearText.value
    this.reportList.value = list
    clearTimeout(this.nextLookTimer)
    if (list.some(({ state }) => state === creating || state === updating))
      this.nextLookTimer = setTimeout(() => void this.reports.load(), nextLook)
    const remaining = this.loadingSince + shortestLoading - Date.now()
    if (this.loadState.value === 'loading' && remaining > 0) await pause(remaining)
    if (this.shownYear === this.yearText.value) this.loadState.value = 'done'
  }
}
