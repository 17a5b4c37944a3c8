import { isJsonObject } from '../../../../shared/json'
import { SavingsPlanModel } from '../../../../shared/records/plan'
import { definePage, type FeaturePages } from '../../../core/router'
import { WaitingPlanPage } from './WaitingPlanPage'
import { WaitingPlanVM } from './WaitingPlanVM'

const hasPlan = (extra: unknown): extra is { param: SavingsPlanModel } =>
  isJsonObject(extra) && isJsonObject(extra.param)

export const pages: FeaturePages = {
  '/home/save_create/save_animation_dialog': definePage({
    viewModel: ({ extra }) => new WaitingPlanVM(hasPlan(extra) ? extra.param : SavingsPlanModel.fromJson({})),
    view: WaitingPlanPage,
  }),
}
