import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { GuideStepViewModel } from './GuideStepViewModel'

// ms
const untilButton = 4440
const fadeOut = 120

/** The mascot says who it is. */
export class AssistantGreetViewModel extends GuideStepViewModel {
  readonly buttonVisible = new Observable(false)
  readonly exiting = new Observable(false)

  constructor(private readonly onNext: () => void) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.buttonVisible, this.exiting])
    trackEvent('assistant_guide_dzh_show')
    void this.showButton()
  }

  private async showButton(): Promise<void> {
    await this.pauseForMotion(untilButton)
    this.buttonVisible.value = true
  }

  async leave(): Promise<void> {
    if (this.exiting.value) return
    trackEvent('assistant_guide_dzh_ck', { duration: this.guideDurationMs })
    this.exiting.value = true
    this.buttonVisible.value = false
    await this.pauseForMotion(fadeOut)
    this.onNext()
  }
}
