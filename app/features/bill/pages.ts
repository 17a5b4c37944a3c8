import { definePage, type FeaturePages } from '../../core/router'
import { BillEditVM } from './BillEditVM'
import { BillEntryPage } from './BillEntryPage'
import { readBillEditArguments } from './billEditArguments'

export const pages: FeaturePages = {
  '/bill': definePage({
    viewModel: ({ extra }) => new BillEditVM(readBillEditArguments(extra)),
    view: BillEntryPage,
  }),
}
