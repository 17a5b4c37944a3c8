import { jsonMapOf, readJsonInt } from '../../../../shared/json'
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

/** One of the pages on the way to a savings plan. The first one begins it, and those that follow fill in the same. */
export class PlanStepViewModel extends BaseViewModel {
  readonly creation: PlanCreateViewModel

  constructor(
    extra: unknown,
    /** What was filled in goes with this page. */
    private readonly losesInput: (creation: PlanCreateViewModel) => boolean,
    isFirst = false,
  ) {
    super()
    // Another plan may be half made on the pages below, as when somebody comes from a notice.
    this.creation = this.share(scope, isFirst)
    void this.creation.editPlan(readJsonInt(jsonMapOf(extra), 'planId'))
  }

  override get isHalfFilled(): boolean {
    return !this.creation.isSaved && this.losesInput(this.creation)
  }
}
