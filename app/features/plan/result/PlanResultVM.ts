import type { TMMessage } from '../../../../shared/records/message'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter } from '../../../core/router'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { imService } from '../../chat/IMService'
import { partnersChangeOf } from '../planChanges'

/** Shows one plan for as long as there is one. */
export class PlanResultVM extends BaseViewModel {
  /** A dialog would stay above the home page. */
  constructor(
    protected readonly planId: number,
    private readonly closeDialog = () => {},
  ) {
    super()
  }

  override initViewModel(): void {
    this.keep(
      imService().addMessageHandler((message) => void this.onMessage(message), 'save_animation_dialog'),
    )
  }

  private async onMessage(message: TMMessage): Promise<void> {
    if (partnersChangeOf(this.planId, message) !== 'gone') return
    if (!(await showCustomMessageDialog({ title: '计划已经取消', buttons: 'both' }))) return
    this.closeDialog()
    void appRouter().go('/home')
  }
}
