import { ButlerPhase, ButlerTaskList, ButlerTaskType, butlerPhaseOf } from '../../../../shared/records/butler'
import { generateCompactUuid, type TMMessage } from '../../../../shared/records/message'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { manifestValue } from '../../../core/manifest'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import type { WebPageArgs } from '../../../core/webRoute'
import { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { imService } from '../../chat/IMService'
import { butlerService } from '../ButlerService'
import { ButlerEggAnimationQueue, eggStandby } from '../figure/ButlerEggAnimationQueue'
import { showButlerTaskDialog } from '../tasks/ButlerDetailTaskDialog'

const second = 1000
const standbyAfter = 2000
const nextKnockAfter = 2000

/** An egg that waits to hatch. */
export class ButlerEggViewModel extends BaseViewModel {
  readonly hatchCountdown = new Observable(countdownOf(0))
  readonly animations = new ButlerEggAnimationQueue('butler_egg_page')
  private hatchTapAllowed = true
  private isAsking = false

  get phase(): ButlerPhase | null {
    const butler = butlerService().currentButlerInfo
    return butler && butlerPhaseOf(butler.phase)
  }

  override initViewModel(): void {
    this.watchObservables([this.hatchCountdown])
    const countdown = setInterval(() => this.countDown(), second)
    this.keep(
      butlerService().butlerStateStream.subscribe(() => this.showCountdown()),
      imService().addMessageHandler(
        (message) => this.onMessage(message),
        `butler_state_switch_mq${generateCompactUuid()}`,
      ),
      () => clearInterval(countdown),
    )
    this.showCountdown()
  }

  /** Each time the page shows, until the returned function is called. */
  comeIntoView(): () => void {
    const standby = setTimeout(
      () => this.animations.enqueueButlerAnimations([eggStandby()], '进入页面播放待机动画'),
      standbyAfter,
    )
    return () => clearTimeout(standby)
  }

  /** Breaks an egg that is ready. Where there is none, the server says so. */
  async pokeButlerEgg(): Promise<void> {
    const { phase } = this
    if (!phase || phase === ButlerPhase.incubating || !this.hatchTapAllowed) return
    if (phase !== ButlerPhase.unhatch && butlerService().secondsToHatching() > 0) return
    this.hatchTapAllowed = false
    await butlerService().hatchButler()
    setTimeout(() => {
      this.hatchTapAllowed = true
    }, nextKnockAfter)
  }

  openHatchTasks(): void {
    void showButlerTaskDialog({
      title: '加速任务',
      tag: 'Hatch',
      subtitle: '每日凌晨0点刷新',
      endsEmpty: true,
      scenario: ADScenarioEnum.hatch,
      tasksOf: ({ hatch_task_list }) => hatch_task_list,
    })
  }

  openButlerActivityPage(): void {
    trackCmgoEvent(ButlerTaskType.activity.clickEvent)
    const extra: WebPageArgs = { url: `${manifestValue('web/url')}/#/home`, needPopControl: true }
    void appRouter().push('/web', extra)
  }

  private showCountdown(): void {
    const isRunning = this.phase === ButlerPhase.incubating
    this.hatchCountdown.value = countdownOf(isRunning ? butlerService().secondsToHatching() : 0)
  }

  /** It runs to a moment: a page that isn't seen counts no seconds. From then on it asks until the egg is ready. */
  private countDown(): void {
    this.showCountdown()
    const isOver = this.phase === ButlerPhase.incubating && butlerService().secondsToHatching() === 0
    if (!isOver || this.isAsking) return
    this.isAsking = true
    void butlerService()
      .fetchButlerState()
      .finally(() => {
        this.isAsking = false
      })
  }

  private onMessage({ type, raw }: TMMessage): void {
    if (type.name !== 'butlerBubble') return
    const { list, from_break } = ButlerTaskList.fromJson(raw)
    const ofEgg = list
      .map((action) => ({
        ...action,
        animation: action.animation.filter(({ identifier }) => identifier === 'egg-poke'),
      }))
      .filter(({ shape, animation }) => shape === 'egg' && animation.length > 0)
    this.animations.enqueueButlerAnimations(ofEgg, '管家未破壳', from_break)
  }
}

function countdownOf(seconds: number) {
  const minutes = Math.trunc(seconds / 60)
  const hours = Math.trunc(minutes / 60)
  return { days: Math.trunc(hours / 24), hours: hours % 24, minutes: minutes % 60, seconds: seconds % 60 }
}
