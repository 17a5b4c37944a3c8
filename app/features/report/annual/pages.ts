import { definePage, type FeaturePages } from '../../../core/router'
import { AnnualStatsPage } from './AnnualStatsPage'
import { AnnualStatsViewModel } from './AnnualStatsViewModel'

export const pages: FeaturePages = {
  '/bill/annual': definePage({
    viewModel: () => new AnnualStatsViewModel(),
    view: AnnualStatsPage,
  }),
}
