import type { MonthlyReportModel } from '../../../../../shared/records/monthlyReport'
import { appEventBus } from '../../../../core/AppEventBus'
import { BaseViewModel } from '../../../../core/BaseViewModel'
import { Observable } from '../../../../core/Observable'
import { closeGonePage } from '../../../../ui/closeGonePage'
import { MatchStateEvent } from '../../../account/events'
import { fetchMonthlyReport } from '../reportRequests'
import { AnalysisCateDetailViewModel } from './AnalysisCateDetailViewModel'
import { AnalysisCateViewModel } from './AnalysisCateViewModel'
import { AnalysisIntroViewModel } from './AnalysisIntroViewModel'
import type { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { AnalysisSuggestViewModel } from './AnalysisSuggestViewModel'

const fadeTime = 300

/** The report of a month, read page by page. */
export class ReportAnalysisViewModel extends BaseViewModel {
  steps: readonly AnalysisStepViewModel[] = []
  /** The page that is read, and before it, while it fades out, the last one. */
  readonly shown = new Observable<readonly AnalysisStepViewModel[]>([])

  constructor(
    private readonly year: number,
    private readonly month: number,
  ) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.shown])
    // It tells of both.
    this.keep(appEventBus().subscribeEvent(MatchStateEvent, () => closeGonePage(this), 'reportAnalysisMatch'))
    void this.loadReport()
  }

  override disposeViewModel(): void {
    for (const step of this.shown.value) step.disposeViewModel()
    super.disposeViewModel()
  }

  private async loadReport(): Promise<void> {
    const report = await fetchMonthlyReport(this, this.year, this.month)
    if (!report || this.disposed) return
    this.steps = stepsOf(report, () => this.showNext())
    this.showNext()
  }

  private showNext(): void {
    const last = this.shown.value.at(-1)
    const next = this.steps[last ? this.steps.indexOf(last) + 1 : 0]
    if (!next) return
    next.initViewModel()
    this.shown.value = last ? [last, next] : [next]
    last?.disposeViewModel()
    const timer = setTimeout(() => {
      this.shown.value = this.shown.value.slice(-1)
    }, fadeTime)
    this.keep(() => clearTimeout(timer))
  }
}

function stepsOf(report: MonthlyReportModel, onNext: () => void): AnalysisStepViewModel[] {
  const explained = report.part_2.detail.filter(
    ({ environment_desc, expense_desc }) => environment_desc && expense_desc,
  )
  return [
    new AnalysisIntroViewModel(report, onNext),
    new AnalysisCateViewModel(report, onNext),
    ...explained.map((category) => new AnalysisCateDetailViewModel(report, category, onNext)),
    new AnalysisSuggestViewModel(report, onNext),
  ]
}
