import { Observable } from '../../../core/Observable'
import { GuideStepViewModel } from './GuideStepViewModel'

/** How a part of the screen moves, or has moved last. */
type GuideMove = 'waiting' | 'in' | 'out'

// ms
const untilBubble = 440
const untilAnswers = 2320
const bubbleIn = 280
const betweenBubbleAndAnswers = 300
const answersIn = 320
const answersOut = 480

/** A step in which the mascot asks something in a bubble, with the answers below. */
export class GuideFrameViewModel extends GuideStepViewModel {
  readonly bubble = new Observable<GuideMove>('waiting')
  readonly answersArea = new Observable<GuideMove>('waiting')
  readonly textVisible = new Observable(false)
  /** 0 to 1 */
  readonly progress = new Observable(1)
  /** From a tap on "下一步" until what follows it can be answered. */
  protected isMoving = false

  override initViewModel(): void {
    this.watchObservables([this.bubble, this.answersArea, this.textVisible, this.progress])
    void this.playFirstEntrance()
  }

  private async playFirstEntrance(): Promise<void> {
    await this.pauseForMotion(untilBubble)
    void this.popBubbleIn()
    await this.pauseForMotion(untilAnswers - untilBubble)
    this.answersArea.value = 'in'
  }

  private async popBubbleIn(): Promise<void> {
    this.bubble.value = 'in'
    await this.pauseForMotion(bubbleIn)
    this.textVisible.value = true
  }

  protected async playGuideExitAnimation(): Promise<void> {
    this.bubble.value = 'out'
    this.answersArea.value = 'out'
    await this.pauseForMotion(answersOut)
  }

  protected async playGuideEntranceAnimation(): Promise<void> {
    void this.popBubbleIn()
    await this.pauseForMotion(betweenBubbleAndAnswers)
    this.answersArea.value = 'in'
    await this.pauseForMotion(answersIn)
  }

  /** One at a time: a second tap would save twice, or jump over a question that was answered before. */
  protected async move(steps: () => Promise<void>): Promise<void> {
    if (this.isMoving) return
    this.isMoving = true
    await steps()
    this.isMoving = false
  }

  /** Whether there was one. */
  protected endMove(): boolean {
    const wasMoving = this.isMoving
    this.endWaits()
    this.isMoving = false
    return wasMoving
  }
}
