import type { MonthlyReportModel, ReportCategoryStatModel } from '../../../../../shared/records/monthlyReport'
import { AnalyzeReportPageTrack } from '../AnalyzeReportPageTrack'
import { AnalysisStepViewModel } from './AnalysisStepViewModel'
import { Reveal } from './Reveal'

/** What there is to say about one category. */
export class AnalysisCateDetailViewModel extends AnalysisStepViewModel {
  readonly kind = AnalyzeReportPageTrack.cateDetail
  readonly header = new Reveal(300)
  readonly bar = new Reveal(500, 'ease-in-out')
  readonly amounts = new Reveal(300)
  readonly card = new Reveal(300)
  readonly setting = new Reveal(500)
  readonly analysis = new Reveal(800)

  constructor(
    report: MonthlyReportModel,
    readonly category: ReportCategoryStatModel,
    onNext: () => void,
  ) {
    super(report, onNext)
  }

  protected async playEntrance(): Promise<void> {
    await this.playAfter(500, this.header)
    await this.playAfter(500, this.bar)
    await this.playAfter(500, this.amounts)
    await this.wait(500)
    const card = this.play(this.card)
    await this.wait(1)
    await Promise.all([card, this.play(this.setting)])
    await this.playAfter(500, this.analysis)
    await this.wait(800)
    void this.play(this.finished)
  }
}
