import { definePage, type FeaturePages } from '../../../core/router'
import { BillClearPage } from './BillClearPage'
import { BillClearViewModel } from './BillClearViewModel'

export const pages: FeaturePages = {
  '/bill/clear': definePage({ viewModel: () => new BillClearViewModel(), view: BillClearPage }),
}
