import {
  type ButlerBubbleAction,
  type ButlerInfo,
  ButlerPhase,
  butlerPhaseOf,
} from '../../../../shared/records/butler'
import { ActionQueue, standby } from './ActionQueue'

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
    return shape === 'egg' ? ['egg-huxi', 'egg-poke'] : []
  }

  protected override standbyOf({ phase }: ButlerInfo): ButlerBubbleAction | null {
    return butlerPhaseOf(phase) === ButlerPhase.hatched ? null : eggStandby()
  }
}

export const eggStandby = () =>
  standby('egg', 'egg-huxi', { action_message: '破壳后我就可以陪你们记账啦～', priority: 1 })
