import { jsonMapOf, readJsonInt, readJsonString } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { ReportAnalysisPager } from './analysis/ReportAnalysisPager'
import { ReportAnalysisViewModel } from './analysis/ReportAnalysisViewModel'
import { LastMonthReportPage } from './LastMonthReportPage'
import { LastMonthReportViewModel } from './LastMonthReportViewModel'
import { ReportListPage } from './ReportListPage'
import { ReportListViewModel } from './ReportListViewModel'

/** What a page is opened with, as far as it was told. */
function given(extra: unknown) {
  const told = jsonMapOf(extra)
  return {
    year: readJsonInt(told, 'year'),
    month: readJsonInt(told, 'month'),
    from: readJsonString(told, 'from') || undefined,
  }
}

export const pages: FeaturePages = {
  '/report/analysis_year': definePage({
    viewModel({ extra }) {
      const { year, from } = given(extra)
      return new ReportListViewModel(year, from)
    },
    view: ReportListPage,
  }),
  '/report/analysis_month': definePage({
    viewModel: () => new LastMonthReportViewModel(),
    view: LastMonthReportPage,
  }),
  '/report/analysis_intro': definePage({
    viewModel({ extra }) {
      const { year, month } = given(extra)
      return new ReportAnalysisViewModel(year, month)
    },
    view: ReportAnalysisPager,
  }),
}
