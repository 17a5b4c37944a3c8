import { definePage, type FeaturePages } from '../../../core/router'
import { ReceiptCardViewModel } from './DayReceiptViewModel'
import { ReceiptCardPage } from './ReceiptCardPage'

export const pages: FeaturePages = {
  '/bill/receipt': definePage({
    viewModel: ({ extra }) => new ReceiptCardViewModel(typeof extra === 'string' ? extra : undefined),
    view: ReceiptCardPage,
  }),
}
