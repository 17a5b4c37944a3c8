import { definePage, type FeaturePages } from '../../core/router'
import { SamplesPage } from './SamplesPage'
import { SamplesVM } from './SamplesVM'

export const pages: FeaturePages = {
  '/debug/ui': definePage({ viewModel: ({ query }) => new SamplesVM(query.get('group')), view: SamplesPage }),
}
