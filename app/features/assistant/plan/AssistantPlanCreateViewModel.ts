import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { showToast } from '../../../ui/toast'
import { FeatureCarousel } from '../carousel/FeatureCarousel'
import { GuideStepViewModel } from '../guide/GuideStepViewModel'
import { featurePages } from './featurePages'

const generationTime = 2500

/** A plan is made of the answers, and meanwhile the app tells what it can do. */
export class AssistantPlanCreateViewModel extends GuideStepViewModel {
  readonly generated = new Observable(false)
  readonly features = new FeatureCarousel(featurePages)

  constructor(private readonly onNext: () => void) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.generated])
    trackEvent('assistant_guide_scz_show')
    void this.generate()
  }

  openPlan(): void {
    trackEvent('assistant_guide_scz_ck', { duration: this.guideDurationMs })
    this.onNext()
  }

  private async generate(): Promise<void> {
    await this.pause(generationTime)
    this.generated.value = true
    showToast('计划生成成功')
  }
}
