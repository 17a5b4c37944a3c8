import {
  type ButlerAnimationStep,
  ButlerBubbleAction,
  type ButlerInfo,
  ButlerTaskList,
} from '../../../../shared/records/butler'
import { appEventBus } from '../../../core/AppEventBus'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { butlerService } from '../ButlerService'
import { ButlerChangedEvent } from '../events'
import { SkeletonController } from './SkeletonController'

/** Their code comes when one is shown. */
const figures = {
  egg: () => import('./eggFigure'),
  bear: () => import('./bearFigure'),
}

/** ms in which only something urgent calls the figure away from what it has begun */
const shortestPlay = 3000
/** ms for which the end of the hatching stays to be seen */
const tabWait = 1000

/** What a butler does, one action after the other. Pages and messages only add to it, and a view shows its figure. */
export abstract class ActionQueue {
  /** Null until the figure has been loaded. */
  readonly skeletonController = new Observable<SkeletonController | null>(null)
  /** It shows with its first action. */
  readonly isVisible = new Observable(false)
  /** Oldest first. */
  protected readonly queue: ButlerBubbleAction[] = []
  /** The last one of the action that plays. */
  protected currentStep: ButlerAnimationStep | undefined
  private lastStart: number | null = null
  private source: string
  private isShown = false
  private readonly logger = getLogger('TMSpineLog')

  /** @param onPlay told of each action that starts */
  constructor(
    protected readonly label: string,
    private readonly onPlay: (action: ButlerBubbleAction) => void = () => {},
  ) {
    this.source = label
  }

  /** For its view, which may show again after it was covered. */
  async showFigure(): Promise<void> {
    if (this.isShown) return
    this.isShown = true
    this.isShown = await this.begin()
    // Something may have come before the figure.
    this.playNextButlerAnimation()
  }

  enqueueButlerAnimations(actions: ButlerBubbleAction[], source: string): void {
    this.source = source
    for (const action of actions) {
      if (this.isPlayable(action) && !this.isRepeated(action)) this.queue.push(this.fitting(action))
    }
    const newest = this.queue.at(-1)
    if (!newest) return
    if (this.lastStart === null) {
      this.log(`初始化时, 没有触发过 call, 入队触发一次。当前队列: ${jsonText(newest)}`)
    } else if (newest.priority === 0) return
    this.playNextButlerAnimation()
  }

  /** The oldest action starts, if the figure is free for it. */
  playNextButlerAnimation(force = false): void {
    if (!this.skeletonController.valueOrNull || !(force || this.isFree())) return
    const next = this.queue.shift()
    if (!next) return
    this.lastStart = Date.now()
    this.startAction(this.fitting(next))
  }

  /** Loads the figure, and gives it its first action. False when it can't be had now. */
  protected abstract begin(): Promise<boolean>

  /** What a figure can do, by its name in an action. */
  protected abstract animationsOf(shape: string): readonly string[]

  /** The action, or what the figure does instead. */
  protected fitting(action: ButlerBubbleAction): ButlerBubbleAction {
    return action
  }

  protected isPlayable({ animation, shape }: ButlerBubbleAction): boolean {
    const known = this.animationsOf(shape)
    return animation.length > 0 && animation.every(({ identifier }) => known.includes(identifier))
  }

  /** What a figure without anything to do goes back to. */
  protected abstract standbyOf(butler: ButlerInfo): ButlerBubbleAction | null

  protected startAction(action: ButlerBubbleAction): void | Promise<void> {
    const controller = this.skeletonController.value
    this.isVisible.value = true
    this.onPlay(action)
    this.currentStep = action.animation.at(-1)
    let delay = 0
    for (const [index, { identifier, loop, duration }] of action.animation.entries()) {
      if (index === 0) controller.setAnimation(identifier, loop)
      else controller.addAnimation(identifier, loop, delay)
      delay = loop ? duration : 0
    }
  }

  /** False when its code can't be had now. */
  protected async loadFigure(name: keyof typeof figures): Promise<boolean> {
    try {
      const { figure } = await figures[name]()
      this.skeletonController.value = new SkeletonController(figure, (done) =>
        this.onButlerAnimationComplete(done),
      )
      this.lastStart = null
      return true
    } catch (error) {
      this.logger.warning(`来源:${this.source} ->骨骼加载失败`, error)
      return false
    }
  }

  protected log(text: string, source = this.source): void {
    this.logger.info(`来源:${source} ->${text}`)
  }

  private async onButlerAnimationComplete(name: string): Promise<void> {
    const step = this.currentStep
    const isOver = step !== undefined && !step.loop && step.identifier === name
    // However short it was: a figure that stands still reports no further end.
    if (this.queue.length > 0) return this.playNextButlerAnimation(isOver)
    if (!isOver) return
    const butler = await butlerService().fetchButlerState()
    if (!butler) return
    if (step.refreshTabAfter) {
      setTimeout(() => appEventBus().fireEvent(new ButlerChangedEvent(butler, true)), tabWait)
    }
    this.standBy(butler, step)
  }

  /** Unless something else has begun after a step. */
  protected standBy(butler: ButlerInfo, after: ButlerAnimationStep | undefined): void {
    const standby = this.standbyOf(butler)
    if (!standby || this.queue.length > 0 || this.currentStep !== after) return
    this.log(`还原成待机持续动画:${JSON.stringify(ButlerTaskList.toJson(butler.action))}`)
    this.enqueueButlerAnimations([standby], '还原待机')
    this.playNextButlerAnimation(true)
  }

  private isRepeated({ animation }: ButlerBubbleAction): boolean {
    const newest = this.queue.at(-1)?.animation
    if (newest?.length !== animation.length) return false
    return newest.every((step) => animation.some(({ identifier }) => identifier === step.identifier))
  }

  private isFree(): boolean {
    const isUrgent = this.queue.at(-1)?.priority !== 0
    return isUrgent || this.lastStart === null || Date.now() - this.lastStart >= shortestPlay
  }
}

export const jsonText = (action: ButlerBubbleAction) => JSON.stringify(ButlerBubbleAction.toJson(action))

/** An action of a single loop. */
export const standby = (
  shape: string,
  identifier: string,
  rest: Partial<ButlerBubbleAction> = {},
  duration = 0,
) => ButlerBubbleAction.fromJson({ shape, animation: [{ identifier, loop: true, duration }], ...rest })
