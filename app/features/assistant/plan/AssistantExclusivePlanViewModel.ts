import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { GuideStepViewModel } from '../guide/GuideStepViewModel'
import { ExclusiveTaskViewModel } from './ExclusiveTaskViewModel'

/** When the last part of the first task has come in. */
const untilSwipe = 7900

/** What the guide has made of the answers. */
export interface ExclusivePlan {
  goalText: string
  tagTitle: string
  tags: readonly string[]
}

interface Guide {
  /** Whether the server has the answers: without them every page leads back here. */
  areAnswersKept(): Promise<boolean>
  openHome(): Promise<void>
}

/** Shows the plan, then its first task beside it, and ends the guide. */
export class AssistantExclusivePlanViewModel extends GuideStepViewModel {
  /** None while the plan is being read. */
  readonly firstTask = new Observable<ExclusiveTaskViewModel | null>(null)
  readonly swipeEnabled = new Observable(false)
  readonly showStartButton = new Observable(false)

  constructor(
    readonly plan: ExclusivePlan,
    private readonly guide: Guide,
  ) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.firstTask, this.swipeEnabled, this.showStartButton])
    trackEvent('assistant_guide_fx_show')
  }

  async onAnalysisNext(): Promise<void> {
    if (this.firstTask.hasValue) return
    trackEvent('assistant_guide_fx_ck', { ck_function_name: '下一步', duration: this.guideDurationMs })
    const task = new ExclusiveTaskViewModel({
      areAnswersKept: () => this.guide.areAnswersKept(),
      onFinish: () => this.onFirstTaskFinished(),
    })
    task.initViewModel()
    this.keep(() => task.disposeViewModel())
    this.firstTask.value = task
    await this.pauseForMotion(untilSwipe)
    this.swipeEnabled.value = true
  }

  onStartUsingTap(): Promise<void> {
    trackEvent('assistant_guide_sjjh_ck', { ck_function_name: '开始使用', duration: this.guideDurationMs })
    return this.guide.openHome()
  }

  private onFirstTaskFinished(): void {
    this.showStartButton.value = true
  }
}
