import { addDays } from '../../../../shared/dates'
import { bookMonthBefore, daysOfBookMonth } from '../../../../shared/months'
import { WordCloudModel } from '../../../../shared/records/monthlyReport'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { BookFollower } from '../../book/BookFollower'
import { thisBookMonth } from '../../book/bookMonths'
import { noReportStatus, type ReportStatusRecord, reportAnalysisState } from './reportAnalysis'
import { createMonthlyReport } from './reportRequests'

const noWords = WordCloudModel.fromJson({})

/** The way to a month's report: what the month was about, and how far its report is. */
export class LastMonthReportViewModel extends BaseViewModel {
  /** The last one that is over. */
  readonly month = bookMonthBefore(thisBookMonth())
  readonly wordCloud = new Observable<WordCloudModel>(noWords)
  readonly status = new Observable<ReportStatusRecord>(noReportStatus)
  readonly progress = new Observable(0)
  private readonly words = new BookFollower<WordCloudModel>({
    ask: (options) => {
      const { from, until } = daysOfBookMonth(this.month, commonStore().startDay)
      const query = { start: from, end: addDays(until, -1) }
      return apiGet('/api/form/word-cloud', WordCloudModel, query, options)
    },
    show: (words) => {
      this.wordCloud.value = words
    },
    forget: () => {
      this.wordCloud.value = noWords
    },
  })

  override initViewModel(): void {
    trackEvent('ai_report_last_show')
    this.watchObservables([this.wordCloud, this.status, this.progress])
    const { status, progress } = reportAnalysisState()
    this.keep(
      status.listen((record) => {
        const { year, month } = this.month
        if (record.year === year && record.month === month) this.status.value = record
      }),
      progress.listen((value) => {
        this.progress.value = value
      }),
      this.words.follow(),
    )
  }

  createReport(): Promise<void> {
    trackEvent('ai_report_last_ck')
    return createMonthlyReport(this.month)
  }

  openReportList(): Promise<void> {
    return appRouter().push('/report/analysis_year', { year: this.month.year, from: 'AI报告上月' })
  }
}
