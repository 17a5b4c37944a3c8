import { jsonMapOf, readJsonString } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { BillSearchPage } from './BillSearchPage'
import { BillSearchViewModel } from './BillSearchViewModel'

export const pages: FeaturePages = {
  '/bill/search': definePage({
    viewModel: ({ extra }) => new BillSearchViewModel(readJsonString(jsonMapOf(extra), 'date')),
    view: BillSearchPage,
  }),
}
