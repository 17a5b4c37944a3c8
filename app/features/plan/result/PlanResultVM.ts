import type { TMMessage } from '../../../../shared/records/message'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter } from '../../../core/router'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { imService } from '../../chat/IMService'
import { partnersChangeOf } from '../planChanges'

/** Shows one plan for as long as there is one. */
export class PlanResultVM extends BaseViewModel {
  private isGone = false

  /** A dialog would stay above the home page. */
  constructor(
    protected readonly planId: number,
    private readonly closeDialog = () => {},
  ) {
    super()
  }

  override initViewModel(): void {
    const follow = (message: TMMessage) => {
      if (partnersChangeOf(this.planId, message) === 'gone') void this.tellThatItIsGone()
    }
    this.keep(imService().addMessageHandler(follow, 'save_animation_dialog'))
  }

  /** Once, whoever says so first. */
  protected async tellThatItIsGone(): Promise<void> {
    if (this.isGone) return
    this.isGone = true
    if (!(await showCustomMessageDialog({ title: '计划已经取消', buttons: 'both' }))) return
    this.closeDialog()
    void appRouter().go('/home')
  }
}
