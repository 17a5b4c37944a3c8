import { definePage, type FeaturePages } from '../../../core/router'
import { PlanCreatePage } from './PlanCreatePage'
import type { PlanCreateViewModel } from './PlanCreateViewModel'
import { PlanNamePage } from './PlanNamePage'
import { PlanStepViewModel } from './PlanStepViewModel'
import { SaveWaySelectPage } from './SaveWaySelectPage'

const stepOf = (
  view: typeof PlanNamePage,
  losesInput: (creation: PlanCreateViewModel) => boolean,
  isFirst?: boolean,
) => definePage({ viewModel: ({ extra }) => new PlanStepViewModel(extra, losesInput, isFirst), view })

export const pages: FeaturePages = {
  '/home/save_create/save_create_name': stepOf(PlanNamePage, ({ form }) => form.isChanged, true),
  '/home/save_create/save_type_select': stepOf(SaveWaySelectPage, () => false),
  '/home/save_create': stepOf(PlanCreatePage, ({ wayForm }) => wayForm.valueOrNull?.isChanged === true),
}
