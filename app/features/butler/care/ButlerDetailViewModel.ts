import type { JsonObject } from '../../../../shared/json'
import {
  type ButlerInfo,
  ButlerPhase,
  ButlerStateDescription,
  ButlerTaskList,
  butlerPhaseOf,
  newButlerInfo,
} from '../../../../shared/records/butler'
import { generateCompactUuid, type TMMessage } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { appRouter } from '../../../core/router'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { dismissOverlay } from '../../../ui/overlay'
import { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { imService } from '../../chat/IMService'
import { butlerService } from '../ButlerService'
import { RewardStateEvent } from '../events'
import { ButlerAnimationQueue } from '../figure/ButlerAnimationQueue'
import { showButlerTaskDialog } from '../tasks/ButlerDetailTaskDialog'

/** ms in which a task's dialog goes, before the butler answers */
const answerWait = 500

/** Two people look after their butler. */
export class ButlerDetailViewModel extends BaseViewModel {
  /** What the butler says to what it does. */
  readonly bubbleText = new Observable('')
  /** It couldn't be loaded just now. One that is known shows all the same. */
  private readonly hasFailed = new Observable(false)
  readonly animations = new ButlerAnimationQueue('管家详情页', ({ action_message }) => {
    this.bubbleText.value = action_message
  })

  /** @param wish which tasks to offer at once: "openSatietyTask", "openMoodTask" */
  constructor(private readonly wish: JsonObject = {}) {
    super()
  }

  get butler(): ButlerInfo {
    return butlerService().currentButlerInfo ?? newButlerInfo()
  }

  get loadState(): NetLoadState {
    if (butlerService().currentButlerInfo) return 'done'
    return this.hasFailed.value ? 'error' : 'loading'
  }

  /** What the two meters are about. */
  get stateDescription(): ButlerStateDescription {
    return ButlerStateDescription.fromJson(getOnlineConfig('ai_butler_state_desc', {}))
  }

  override initViewModel(): void {
    trackCmgoEvent('AI.Detail.IM')
    trackEvent('AI_detail_page_show')
    this.watchObservables([this.bubbleText, this.hasFailed])
    this.keep(
      butlerService().butlerStateStream.subscribe(this.safeNotifyListeners),
      butlerService().butlerStateStream.subscribe(() => this.animations.followMood()),
      imService().addMessageHandler(
        (message) => this.onMessage(message),
        `butler_state_switch_mq${generateCompactUuid()}`,
      ),
    )
    // One that is known shows at once, and its figure asks how it is now.
    if (this.loadState !== 'done') void this.load()
    if (this.wish.openSatietyTask === true) this.openSatietyTask()
    if (this.wish.openMoodTask === true) this.openMoodTask()
  }

  async load(): Promise<void> {
    this.hasFailed.value = false
    this.hasFailed.value = !(await butlerService().refreshButlerState())
  }

  openMoodTask(): void {
    this.offerTasks({
      title: '增加心情值',
      scenario: ADScenarioEnum.mood,
      tasksOf: ({ mood_task_list }) => mood_task_list,
    })
  }

  openSatietyTask(): void {
    this.offerTasks({
      title: '增加饱腹值',
      scenario: ADScenarioEnum.satiety,
      tasksOf: ({ satiety_task_list }) => satiety_task_list,
    })
  }

  /** A link may lead here while there is only an egg, or nothing yet: that waits on a page of its own. */
  private offerTasks(tasks: Parameters<typeof showButlerTaskDialog>[0]): void {
    const { currentButlerInfo: known } = butlerService()
    if (known && butlerPhaseOf(known.phase) !== ButlerPhase.hatched)
      void appRouter().push('/butler/butler_v2')
    else void showButlerTaskDialog(tasks)
  }

  /** The two have done something for it. */
  private onMessage({ type, raw }: TMMessage): void {
    if (type.name !== 'butlerBubble') return
    dismissOverlay('ButlerDetailTaskDialog增加饱腹值')
    dismissOverlay('ButlerDetailTaskDialog增加心情值')
    const { list, mood, satiety } = ButlerTaskList.fromJson(raw)
    setTimeout(() => {
      if (this.disposed) return
      this.animations.enqueueButlerAnimations(list, '管家详情页')
      const [kind, gain] = mood > 0 ? (['mood', mood] as const) : (['satiety', satiety] as const)
      appEventBus().fireEvent(new RewardStateEvent(kind, `+${Math.trunc(gain / 10)}`))
    }, answerWait)
  }
}
