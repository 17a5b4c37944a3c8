import { trackEvent } from '../../../core/analytics'
import { showToast } from '../../../ui/toast'
import { ProfileForm } from '../../account/ProfileForm'
import { GuideFrameViewModel } from './GuideFrameViewModel'

/** Name, face and birthday of somebody new. */
export class AssistantInfoViewModel extends GuideFrameViewModel {
  readonly form = new ProfileForm()

  constructor(private readonly onNext: () => void) {
    super()
  }

  override initViewModel(): void {
    this.form.initViewModel()
    this.keep(() => this.form.disposeViewModel())
    trackEvent('assistant_guide_bcxx_show')
    super.initViewModel()
  }

  async onGuideInfoNext(): Promise<void> {
    if (this.answersArea.value === 'waiting') return this.showFormNow()
    // A form that comes back can be sent as soon as it is there.
    if (this.answersArea.value === 'in') this.endMove()
    await this.move(async () => {
      await this.playGuideExitAnimation()
      trackEvent('assistant_guide_bcxx_ck', { duration: this.guideDurationMs })
      if (await this.form.saveProfile()) return this.onNext()
      showToast('出错啦，稍后再试一试呢')
      await this.playGuideEntranceAnimation()
    })
  }

  /** Nobody saves a form that they haven't seen; whoever is in a hurry gets it at once. */
  private async showFormNow(): Promise<void> {
    if (!this.isMoving) this.endWaits()
    await this.move(() => this.playGuideEntranceAnimation())
  }
}
