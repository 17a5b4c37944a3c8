import { definePage, type FeaturePages } from '../../../core/router'
import { MonthTransactionsPage } from './MonthTransactionsPage'
import { MonthTransactionsViewModel } from './MonthTransactionsViewModel'

export const pages: FeaturePages = {
  '/bill/transcation': definePage({
    viewModel: ({ extra }) => new MonthTransactionsViewModel(extra),
    view: MonthTransactionsPage,
  }),
}
