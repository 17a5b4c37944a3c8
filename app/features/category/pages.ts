import { definePage, type FeaturePages } from '../../core/router'
import { BillCategorySettingPage } from './BillCategorySettingPage'
import { BillCategorySettingViewModel } from './BillCategorySettingViewModel'
import { BillCategoryTransferDataPage } from './BillCategoryTransferDataPage'
import { BillCategoryTransferDataViewModel } from './BillCategoryTransferDataViewModel'
import { BillCategoryTransferintoPage } from './BillCategoryTransferintoPage'
import { BillCategoryTransferintoViewModel } from './BillCategoryTransferintoViewModel'

export const pages: FeaturePages = {
  '/bill/bill_category_setting_page': definePage({
    viewModel: ({ extra }) => new BillCategorySettingViewModel(extra),
    view: BillCategorySettingPage,
  }),
  '/bill/bill_category_transferdata_page': definePage({
    viewModel: ({ extra }) => new BillCategoryTransferDataViewModel(extra),
    view: BillCategoryTransferDataPage,
  }),
  '/bill/bill_category_transferinto_page': definePage({
    viewModel: ({ extra }) => new BillCategoryTransferintoViewModel(extra),
    view: BillCategoryTransferintoPage,
  }),
}
