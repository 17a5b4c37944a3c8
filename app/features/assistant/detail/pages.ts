import { definePage, type FeaturePages } from '../../../core/router'
import { AssistantDetailPage } from './AssistantDetailPage'
import { AssistantDetailViewModel } from './AssistantDetailViewModel'

export const pages: FeaturePages = {
  '/assistant': definePage({
    viewModel: () => new AssistantDetailViewModel(),
    view: AssistantDetailPage,
  }),
}
