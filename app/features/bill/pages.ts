import { definePage, type FeaturePages } from '../../core/router'
import { isHttpUrl } from '../../ui/pictures'
import { BillDetailPage } from './detail/BillDetailPage'
import { BillDetailViewModel } from './detail/BillDetailViewModel'
import { readBillDetailArguments } from './detail/billDetailArguments'
import { BillEditVM } from './entry/BillEditVM'
import { BillEntryPage } from './entry/BillEntryPage'
import { readBillEditArguments } from './entry/billEditArguments'
import { ImageRemarkPage } from './imageRemark/ImageRemarkPage'
import { ImageRemarkViewModel } from './imageRemark/ImageRemarkViewModel'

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
}
