import { definePage, type FeaturePages } from '../../core/router'
import { BillDetailPage } from './detail/BillDetailPage'
import { BillDetailViewModel } from './detail/BillDetailViewModel'
import { readBillDetailArguments } from './detail/openBillDetail'
import { BillEditVM } from './entry/BillEditVM'
import { BillEntryPage } from './entry/BillEntryPage'
import { readBillEditArguments } from './entry/billEditArguments'

export const pages: FeaturePages = {
  '/bill': definePage({
    viewModel: ({ extra }) => new BillEditVM(readBillEditArguments(extra)),
    view: BillEntryPage,
  }),
  '/bill/select_transaction_details': definePage({
    viewModel: (state) => new BillDetailViewModel(readBillDetailArguments(state)),
    view: BillDetailPage,
  }),
}
