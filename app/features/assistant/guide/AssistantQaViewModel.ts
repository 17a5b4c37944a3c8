import type { AssistantGoalType } from '../../../../shared/records/assistant'
import { trackEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { type AssistantQANode, guideOptionHashCode } from './AssistantQANode'
import { GuideFrameViewModel } from './GuideFrameViewModel'
import { goalQuestions, guideProgressFor } from './goalQuestions'

// ms
const untilNextQuestion = 300
const statementStands = 1080
const untilAfterStatement = 800

interface Listener {
  onNext(): void
  onGoalChanged(goal: AssistantGoalType | null): void
  /** What was passed so far, answers and questions alike. */
  onAnswersChanged(answers: readonly AssistantQANode[]): void
}

/** Asks one question of the tree after the other. */
export class AssistantQaViewModel extends GuideFrameViewModel {
  readonly node = new Observable(goalQuestions)
  /** The answer to it that was tapped last, also on an earlier visit. */
  readonly chosen = new Observable<AssistantQANode | null>(null)
  private readonly allChosen = new Map<number, AssistantQANode>()
  /** The questions behind this one, each with what had been answered when it came. */
  private readonly history: { question: AssistantQANode; answers: readonly AssistantQANode[] }[] = []
  private answers: readonly AssistantQANode[] = []

  constructor(private readonly listener: Listener) {
    super()
  }

  override initViewModel(): void {
    super.initViewModel()
    this.watchObservables([this.node, this.chosen], false)
    this.show(goalQuestions)
  }

  get canStepBack(): boolean {
    return this.history.length > 0
  }

  onGuideOptionTap(option: AssistantQANode): void {
    // Whoever answers has seen the question.
    this.endMove()
    const { clickEvent } = this.node.value
    this.allChosen.set(guideOptionHashCode(this.node.value), option)
    this.chosen.value = option
    if (clickEvent) trackEvent(clickEvent, { option_text: option.anwer, duration: this.guideDurationMs })
  }

  async onGuideNextTap(): Promise<void> {
    const chosen = this.chosen.valueOrNull
    if (!chosen) return
    await this.move(async () => {
      void this.playGuideExitAnimation()
      await this.pauseForMotion(untilNextQuestion)
      const { transition, options } = this.showGuideNode(chosen)
      await this.playGuideEntranceAnimation()
      if (!transition || !options[0]) return
      await this.pause(statementStands)
      void this.playGuideExitAnimation()
      await this.pauseForMotion(untilAfterStatement)
      this.showGuideNode(options[0])
      await this.playGuideEntranceAnimation()
    })
  }

  guideStepBack(): void {
    const { pageName } = this.node.value
    if (pageName) trackEvent('assistant_guide_back_ck', { page_name: pageName })
    const last = this.history.pop()
    if (!last) return
    const wasMoving = this.endMove()
    this.show(last.question)
    this.reportGuideGoal(last.question)
    this.setAnswers(last.answers)
    // What was on its way out comes back.
    if (wasMoving) void this.move(() => this.playGuideEntranceAnimation())
  }

  /** An answer leads to the question behind it, if there is one. Returns what shows now. */
  private showGuideNode(node: AssistantQANode): AssistantQANode {
    const [onlyOption] = node.options.length === 1 && !node.transition ? node.options : []
    const shown = onlyOption ?? node
    const left = this.node.value
    if (!left.transition) this.history.push({ question: left, answers: this.answers })
    this.show(shown)
    this.reportGuideGoal(node)
    this.setAnswers([...this.answers, node])
    if (node.options.length === 0) this.listener.onNext()
    return shown
  }

  private show(node: AssistantQANode): void {
    this.node.value = node
    this.chosen.value = this.allChosen.get(guideOptionHashCode(node)) ?? null
    this.progress.value = guideProgressFor(node)
    this.startedAt = Date.now()
    if (node.showEvent) trackEvent(node.showEvent)
  }

  private reportGuideGoal(node: AssistantQANode): void {
    if (node === goalQuestions) this.listener.onGoalChanged(null)
    else if (node.goal) this.listener.onGoalChanged(node.goal)
  }

  private setAnswers(answers: readonly AssistantQANode[]): void {
    this.answers = answers
    this.listener.onAnswersChanged(answers)
  }
}
