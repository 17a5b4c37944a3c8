import { isJsonObject, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { isHttpUrl } from '../../ui/pictures'
import { BillDetailPage } from './BillDetailPage'
import { BillDetailViewModel } from './BillDetailViewModel'
import { BillEditVM } from './BillEditVM'
import { BillEntryPage } from './BillEntryPage'
import { readBillDetailArguments } from './billDetailArguments'
import { readBillEditArguments } from './billEditArguments'
import { ImageRemarkPage } from './imageRemark/ImageRemarkPage'
import { ImageRemarkViewModel } from './imageRemark/ImageRemarkViewModel'
import { MonthTransactionsPage } from './month/MonthTransactionsPage'
import { MonthTransactionsViewModel } from './month/MonthTransactionsViewModel'
import { ReceiptCardViewModel } from './receipt/DayReceiptViewModel'
import { ReceiptCardPage } from './receipt/ReceiptCardPage'
import { ScheduledBillEditPage } from './regular/ScheduledBillEditPage'
import { ScheduledBillEditViewModel } from './regular/ScheduledBillEditViewModel'
import { ScheduledBillListPage } from './regular/ScheduledBillListPage'
import { ScheduledBillListViewModel } from './regular/ScheduledBillListViewModel'
import { BillSearchPage } from './search/BillSearchPage'
import { BillSearchViewModel } from './search/BillSearchViewModel'

export const pages: FeaturePages = {
  '/bill': definePage({
    viewModel: ({ extra }) => new BillEditVM(readBillEditArguments(extra)),
    view: BillEntryPage,
  }),
  '/bill/select_transaction_details': definePage({
    viewModel: (state) => new BillDetailViewModel(readBillDetailArguments(state)),
    view: BillDetailPage,
  }),
  '/bill/remark_imgs': definePage({
    viewModel: ({ extra }) => new ImageRemarkViewModel(Array.isArray(extra) ? extra.filter(isHttpUrl) : []),
    view: ImageRemarkPage,
  }),
  '/bill/transcation': definePage({
    viewModel: ({ extra }) => new MonthTransactionsViewModel(extra),
    view: MonthTransactionsPage,
  }),
  '/bill/search': definePage({
    viewModel: ({ extra }) =>
      new BillSearchViewModel(isJsonObject(extra) ? readJsonString(extra, 'date') : ''),
    view: BillSearchPage,
  }),
  '/bill/receipt': definePage({
    viewModel: ({ extra }) => new ReceiptCardViewModel(typeof extra === 'string' ? extra : undefined),
    view: ReceiptCardPage,
  }),
  '/timer_bill': definePage({
    viewModel: () => new ScheduledBillListViewModel(),
    view: ScheduledBillListPage,
  }),
  '/timer_bill/edit': definePage({
    viewModel: ({ extra }) => new ScheduledBillEditViewModel(typeof extra === 'number' ? extra : null),
    view: ScheduledBillEditPage,
  }),
}
