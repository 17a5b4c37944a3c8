import { definePage, type FeaturePages } from '../../../core/router'
import { BillExportPage } from './BillExportPage'
import { ExportHomeViewModel } from './ExportHomeViewModel'

export const pages: FeaturePages = {
  '/export': definePage({ viewModel: () => new ExportHomeViewModel(), view: BillExportPage }),
}
