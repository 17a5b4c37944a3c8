import { definePage, type FeaturePages } from '../../../core/router'
import { PlanCreatePage } from './PlanCreatePage'
import { PlanNamePage } from './PlanNamePage'
import { PlanStepViewModel } from './PlanStepViewModel'
import { SaveWaySelectPage } from './SaveWaySelectPage'

const stepOf = (view: typeof PlanNamePage) =>
  definePage({ viewModel: ({ extra }) => new PlanStepViewModel(extra), view })

export const pages: FeaturePages = {
  '/home/save_create/save_create_name': stepOf(PlanNamePage),
  '/home/save_create/save_type_select': stepOf(SaveWaySelectPage),
  '/home/save_create': stepOf(PlanCreatePage),
}
