import { jsonMapOf } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { ButlerDetailPage } from './ButlerDetailPage'
import { ButlerDetailViewModel } from './ButlerDetailViewModel'

export const pages: FeaturePages = {
  '/butler/butler_detail_page': definePage({
    viewModel: ({ extra }) => new ButlerDetailViewModel(jsonMapOf(extra)),
    view: ButlerDetailPage,
  }),
}
