import { isJsonObject, readJsonInt } from '../../../../shared/json'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { SharedScope } from '../../../core/SharedScope'
import { PlanCreateViewModel } from './PlanCreateViewModel'

const scope = new SharedScope(
  'save_create',
  () => {
    const creation = new PlanCreateViewModel()
    creation.initViewModel()
    return creation
  },
  (creation) => creation.disposeViewModel(),
)

/** One of the pages on the way to a savings plan: all of them fill in the same one. */
export class PlanStepViewModel extends BaseViewModel {
  readonly creation = this.share(scope)

  constructor(extra: unknown) {
    super()
    if (isJsonObject(extra)) void this.creation.editPlan(readJsonInt(extra, 'planId'))
  }
}
