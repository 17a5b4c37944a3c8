import { definePage, type FeaturePages } from '../../../core/router'
import { HistoryDataPage } from './HistoryDataPage'
import { HistoryImportViewModel } from './HistoryImportViewModel'

export const pages: FeaturePages = {
  '/history': definePage({ viewModel: () => new HistoryImportViewModel(), view: HistoryDataPage }),
}
