import {
  type ButlerBubbleAction,
  type ButlerInfo,
  ButlerPhase,
  butlerPhaseOf,
} from '../../../../shared/records/butler'
import { butlerService } from '../ButlerService'
import { ActionQueue, jsonText, standby } from './ActionQueue'
import { bearAnimations, eggAnimations } from './animationNames'

/** Moves egg or bear, by the butler's phase. The egg gives way as soon as there is something for the bear to do. */
export class ButlerAnimationQueue extends ActionQueue {
  /** Whose figure is shown, or on its way. */
  private phase: ButlerPhase = ButlerPhase.incubating
  private loading: Promise<boolean> | null = null
  /** What plays. */
  private current: ButlerBubbleAction | null = null

  protected override async begin(): Promise<boolean> {
    const known = butlerService().currentButlerInfo
    const asked = butlerService().recentButlerState()
    const butler = known ?? (await asked)
    this.loading = this.loadButlerSkeleton(butlerPhaseOf(butler?.phase ?? 0))
    if (!(await this.loading)) return false
    const last = butlerService().currentButlerInfo?.action.list.at(-1)
    if (last) this.enqueueButlerAnimations([last], this.label)
    // What was known may be of yesterday, when it wasn't hungry yet.
    void asked.then(() => this.followMood())
    return true
  }

  /** Its meters may have changed: whoever rests shows it at once. */
  followMood(): void {
    const butler = butlerService().currentButlerInfo
    const rest = butler?.action.list.at(-1)
    if (!butler || !rest || !this.current || !this.currentStep?.loop) return
    if (jsonText(rest) !== jsonText(this.current)) this.standBy(butler, this.currentStep)
  }

  protected override animationsOf(shape: string): readonly string[] {
    if (shape === 'egg') return eggAnimations
    return shape === 'bear' ? bearAnimations : []
  }

  /** A bear doesn't go back into its egg. */
  protected override fitting(action: ButlerBubbleAction): ButlerBubbleAction {
    if (this.phase !== ButlerPhase.hatched || action.shape === 'bear') return action
    this.log(`入队数据骨骼降级，强制切换为熊的待机状态: ${jsonText(action)}`)
    return standby('bear', 'daiji')
  }

  protected override async startAction(action: ButlerBubbleAction): Promise<void> {
    this.log(`小管家阶段 当前：${this.phase.figure}, 动画对应的阶段：${jsonText(action)}`)
    if (action.shape !== this.phase.figure) {
      this.log(`需要切换，切换为：${jsonText(action)}`)
      this.skeletonController.value.clearTracks()
      this.loading = this.loadButlerSkeleton(ButlerPhase.hatched)
    }
    await this.loading
    this.current = action
    if (action.shape === this.phase.figure) return super.startAction(action)
    this.log('准备执行动画，但当前骨骼和动画不是同一个阶段，不执行动画')
  }

  protected override standbyOf({ phase, action }: ButlerInfo): ButlerBubbleAction | null {
    return butlerPhaseOf(phase) === ButlerPhase.unhatch ? null : (action.list.at(-1) ?? null)
  }

  protected async loadButlerSkeleton(phase: ButlerPhase): Promise<boolean> {
    const before = this.phase
    this.phase = phase
    this.log(`当前使用的骨骼: ${phase === ButlerPhase.hatched ? '熊' : '蛋'}`, this.label)
    const isLoaded = await this.loadFigure(phase.figure)
    if (!isLoaded) this.phase = before
    return isLoaded
  }
}
