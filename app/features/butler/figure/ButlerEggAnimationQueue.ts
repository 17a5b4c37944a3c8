import {
  type ButlerBubbleAction,
  type ButlerInfo,
  ButlerPhase,
  butlerPhaseOf,
} from '../../../../shared/records/butler'
import { ActionQueue, jsonText, standby } from './ActionQueue'
import { ButlerEggPag, butlerEggPagOf } from './animationNames'

/** Moves the egg on its own page, where it breathes until it is broken. */
export class ButlerEggAnimationQueue extends ActionQueue {
  /** @param markLastForTab once the last action is over, the pages that follow the butler's phase move on */
  override enqueueButlerAnimations(
    actions: ButlerBubbleAction[],
    source: string,
    markLastForTab = false,
  ): void {
    // Nobody calls an egg back that has cracked.
    if (this.currentStep?.refreshTabAfter) return
    const last = actions.at(-1)?.animation.at(-1)
    if (markLastForTab && last) last.refreshTabAfter = true
    super.enqueueButlerAnimations(actions, source)
  }

  protected override async begin(): Promise<boolean> {
    const isLoaded = await this.loadFigure('egg')
    // Somebody may have knocked meanwhile.
    if (isLoaded && this.queue.length === 0) this.enqueueButlerAnimations([eggStandby()], this.label)
    return isLoaded
  }

  protected override animationsOf(shape: string): readonly string[] {
    return shape === 'egg' ? ButlerEggPag.members.map(({ file }) => file) : []
  }

  protected override startAction(action: ButlerBubbleAction): void | Promise<void> {
    const shown = butlerEggPagOf(this.skeletonController.value?.playing?.name ?? '')
    const next = butlerEggPagOf(action.animation.at(-1)?.identifier ?? '')
    this.log(`小管家阶段 当前：${shown?.folder ?? ''}, 动画对应的阶段：${jsonText(action)}`)
    if (shown && shown !== next) this.log(`需要切换，切换为：${jsonText(action)}`)
    return super.startAction(action)
  }

  protected override standbyOf({ phase }: ButlerInfo): ButlerBubbleAction | null {
    return butlerPhaseOf(phase) === ButlerPhase.hatched ? null : eggStandby()
  }
}

export const eggStandby = () =>
  standby('egg', 'egg-huxi', { action_message: '破壳后我就可以陪你们记账啦～', priority: 1 }, 3600)
