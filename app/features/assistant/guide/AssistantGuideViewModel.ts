import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { AssistantGoalType, guideGoalText } from '../../../../shared/records/assistant'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { isPageRouteCurrent } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { apiPost } from '../../../net/apiRequest'
import { shortText } from '../../../net/NetLogInterceptor'
import { popPage } from '../../../ui/buttons'
import { exitOnSecondBack } from '../../../ui/exitOnSecondBack'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { armHomeGuides } from '../../home/guides/homeGuides'
import { pushRoute } from '../../home/navigation'
import { bindTumoQuiely } from '../../match/mascotPartner'
import { storeAssistantGoalStatus } from '../goalStatus'
import { AssistantExclusivePlanViewModel } from '../plan/AssistantExclusivePlanViewModel'
import { AssistantPlanCreateViewModel } from '../plan/AssistantPlanCreateViewModel'
import { AssistantGreetViewModel } from './AssistantGreetViewModel'
import { AssistantInfoViewModel } from './AssistantInfoViewModel'
import { type AssistantQANode, textOfNodes } from './AssistantQANode'
import { AssistantQaViewModel } from './AssistantQaViewModel'
import type { GuideStepViewModel } from './GuideStepViewModel'

const log = getLogger('AppLog')

/** The steps of the guide, one after the other. */
export const AssistantGuidePage = enumeration('AssistantGuidePage', {
  greet: {},
  qa: {},
  info: {},
  planCreate: {},
  exclusivePlan: {},
})
export type AssistantGuidePage = MemberOf<typeof AssistantGuidePage>

/** Leads somebody new from the mascot's first words to a goal, a profile and a plan. */
export class AssistantGuideViewModel extends BaseViewModel {
  private page: AssistantGuidePage = AssistantGuidePage.greet
  readonly step = new Observable(this.makeStep(this.page))
  private answers: readonly AssistantQANode[] = []
  private goal: AssistantGoalType | null = null
  /** Has a profile already. */
  private readonly returningUser = !getStoreValue(false, 'is_new_user', userStore())
  /** Whether the server took the answers; none before all are given. */
  private submission: Promise<boolean> | null = null

  override initViewModel(): void {
    this.watchObservables([this.step])
    this.step.value.initViewModel()
    this.keep(() => this.step.value.disposeViewModel())
  }

  /** Whoever still has to give a profile can only leave the app. */
  override onSystemBack(): boolean {
    if (this.returningUser || this.page.position > AssistantGuidePage.info.position) void this.leave()
    else exitOnSecondBack()
    return true
  }

  private async leave(): Promise<void> {
    if ((await this.areAnswersKept()) && isPageRouteCurrent(this)) popPage()
  }

  nextGuideStep(): void {
    const { greet, qa, info, planCreate, exclusivePlan } = AssistantGuidePage
    if (this.page === greet) this.showPage(qa)
    else if (this.page === qa) {
      void this.submitGuideAnswers()
      this.showPage(this.returningUser ? planCreate : info)
    } else if (this.page === planCreate) this.showPage(exclusivePlan)
    else if (this.isAfterRewards) void this.openHome()
    else this.showPage(planCreate)
  }

  private showPage(page: AssistantGuidePage): void {
    this.step.value.disposeViewModel()
    this.page = page
    const step = this.makeStep(page)
    step.initViewModel()
    this.step.value = step
  }

  private makeStep(page: AssistantGuidePage): GuideStepViewModel {
    const onNext = () => this.nextGuideStep()
    if (page === AssistantGuidePage.greet) return new AssistantGreetViewModel(onNext)
    if (page === AssistantGuidePage.info) return new AssistantInfoViewModel(onNext)
    if (page === AssistantGuidePage.planCreate) return new AssistantPlanCreateViewModel(onNext)
    if (page === AssistantGuidePage.exclusivePlan) {
      const { guideGoalText: goalText, guideTagTitle: tagTitle, guideTags: tags } = this
      return new AssistantExclusivePlanViewModel({ goalText, tagTitle, tags }, this)
    }
    return new AssistantQaViewModel({
      onNext,
      onGoalChanged: (goal) => this.onGuideGoalChanged(goal),
      onAnswersChanged: (answers) => this.onGuideAnswersChanged(answers),
    })
  }

  private onGuideGoalChanged(goal: AssistantGoalType | null): void {
    log.fine(`AssistantQaScreen goal changed: ${goal}`)
    this.goal = goal
    setStoreValue(goal === AssistantGoalType.getReward, 'is_target_task_money', userStore())
  }

  private onGuideAnswersChanged(answers: readonly AssistantQANode[]): void {
    this.answers = answers
    log.fine(`AssistantQaScreen nodes changed: ${shortText(textOfNodes(answers))}`)
    log.fine(`AssistantQaScreen nodes tags: [${this.guideTags.join(', ')}]`)
  }

  /** Wants rewards, and is asked for nothing else. */
  private get isAfterRewards(): boolean {
    return getStoreValue(false, 'is_target_task_money', userStore())
  }

  get guideGoalText(): string {
    return guideGoalText(this.goal)
  }

  get guideTagTitle(): string {
    return this.first('title')?.title ?? ''
  }

  get guideTags(): string[] {
    return [...new Set(this.answers.flatMap(({ label }) => label ?? []))]
  }

  private first(key: keyof AssistantQANode): AssistantQANode | undefined {
    return this.answers.find((node) => node[key] !== undefined)
  }

  /**
   * Nobody gets past the guide while the server doesn't know the answers: it would only begin again. They are sent
   * once more if they got lost. False when that failed too, and was told.
   */
  async areAnswersKept(): Promise<boolean> {
    if (!this.submission) return true
    return runWithDelayedLoading(briefWait, async () => {
      if (!(await this.submission)) return this.submitGuideAnswers()
      // Without a partner the first bill shows nowhere.
      await this.bindMascot()
      return true
    })
  }

  async openHome(): Promise<void> {
    if (await this.areAnswersKept()) await pushRoute('/home')
  }

  private submitGuideAnswers(): Promise<boolean> {
    this.submission = this.sendAnswers()
    return this.submission
  }

  private async sendAnswers(): Promise<boolean> {
    const userId = userService().currentUserId() ?? 0
    const experience = this.first('experienceChoice')
    setStoreValue(experience?.experienceChoice ?? '1', 'assistant_goal_experiences', commonStore())
    setStoreValue(experience?.anwer ?? '', 'assistant_goal_experiences_answer', commonStore())
    const goal = { goal_type: this.goal?.value ?? null }
    const body = this.isAfterRewards ? goal : { ...goal, ...this.answersToSend() }
    if (!(await apiPost('/api/assistant/goal', body)).isSuccess) return false
    await this.bindMascot()
    storeAssistantGoalStatus(commonStore(), userId, 0)
    armHomeGuides()
    return true
  }

  private async bindMascot(): Promise<void> {
    if (getOnlineConfig('auto_bind_tumo_quiely', true)) await bindTumoQuiely()
  }

  private answersToSend() {
    const [first, second] = [this.first('choice1'), this.first('choice2')]
    return {
      choice1: first?.choice1 ?? null,
      choice2: second?.choice2 ?? null,
      choice1_content: first?.anwer ?? null,
      choice2_content: second?.anwer ?? null,
      help_content: this.first('helpContent')?.helpContent ?? null,
      match_content: this.first('matchContent')?.matchContent ?? null,
      match_exp_content: this.first('experienceChoice')?.anwer ?? null,
      known_match_content: this.first('knownMatchContent')?.knownMatchContent ?? null,
    }
  }
}
