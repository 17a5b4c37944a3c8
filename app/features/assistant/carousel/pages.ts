import { definePage, type FeaturePages } from '../../../core/router'
import { PreGuidancePage } from './PreGuidancePage'
import { PreGuidanceViewModel } from './PreGuidanceViewModel'

export const pages: FeaturePages = {
  '/pre_guidance': definePage({ viewModel: () => new PreGuidanceViewModel(), view: PreGuidancePage }),
}
