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

  constructor(
    extra: unknown,
    /** What was filled in goes with this page. */
    private readonly losesInput: (creation: PlanCreateViewModel) => boolean,
  ) {
    super()
    if (isJsonObject(extra)) void this.creation.editPlan(readJsonInt(extra, 'planId'))
  }

  override get isHalfFilled(): boolean {
    return this.losesInput(this.creation)
  }
}
