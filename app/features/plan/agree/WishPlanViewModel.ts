import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { readJsonInt } from '../../../../shared/json'
import { generateCompactUuid, type TMMessage } from '../../../../shared/records/message'
import {
  SavingsPlanDetail,
  type SavingsPlanModel,
  WishEnterWay,
  WishPageType,
} from '../../../../shared/records/plan'
import { appEventBus } from '../../../core/AppEventBus'
import { Observable } from '../../../core/Observable'
import { pause } from '../../../core/pause'
import { appRouter } from '../../../core/router'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { ShakeAnimationController } from '../../../ui/motion/ShakeWrapper'
import { staggeredDelay } from '../../../ui/motion/staggeredDelay'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BookFollower } from '../../book/BookFollower'
import { imService } from '../../chat/IMService'
import { PlanListChangedEvent } from '../events'
import { partnersChangeOf } from '../planChanges'
import { amountPerPeriod, isIncrementPlan, SavingsPlanForm, WishList, wishPlanBody } from '../SavingsPlanForm'
import {
  cancelSavingsPlan,
  confirmSavingsPlan,
  handlePlanUpdateFailure,
  isWaiting,
  openSavingsPlan,
  planIsGone,
  sendPlan,
} from '../savingsPlans'
import { shareSavingPlanCard } from '../share/shareSavingPlanCard'
import { trackSavingPlanEvent } from '../trackSavingPlanEvent'
import { PlanFormViewModel } from './PlanFormViewModel'
import { isPartnerPlan } from './planTexts'

const { basic, planWay, proposal, completed: bookWritten } = WishPageType

/** What a plan can't do without, in the order in which it is asked for. */
const basicFields = ['start_time', 'end_time', 'target', 'title'] as const
export type BasicField = (typeof basicFields)[number]

/** Each step is drawn from the whole. */
export interface StepProps {
  viewModel: WishPlanViewModel
}

/** A wish becomes a plan that both have signed. Its book is also opened later, to be signed or looked at. */
export class WishPlanViewModel extends PlanFormViewModel {
  readonly step = new Observable(firstStepOf(this.form.value))
  /** The step has been done and goes. */
  readonly isLeaving = new Observable(false)
  /** The buttons come once everything else is there. */
  readonly bottomVisible = new Observable(false)
  /** The lines that were found empty. */
  readonly missing = new Observable<readonly BasicField[]>([])
  readonly shakes: Record<BasicField, ShakeAnimationController> = {
    start_time: new ShakeAnimationController(),
    end_time: new ShakeAnimationController(),
    target: new ShakeAnimationController(),
    title: new ShakeAnimationController(),
  }
  /** Lies over the step for a moment; empty, or a blank, when there is none. */
  readonly notice = new Observable('')
  /** The partner, here or on the other phone, has agreed while the book lies open. */
  readonly planStarted = new Observable(false)
  /** What is shared as a picture. */
  planCard: HTMLElement | null = null
  private requestId = generateCompactUuid()
  private isSending = false
  private entrance: ReturnType<typeof setTimeout> | undefined

  private readonly follower = new BookFollower<SavingsPlanDetail>(
    {
      question: () => (this.isBookOpen ? String(this.planId) : null),
      ask: (options) => this.askForPlan(options),
      concerns: (message) => partnersChangeOf(this.planId, message) === 'changed',
      show: ({ plan }) => plan && this.showPlan(plan),
      forget: () => closeGonePage(this),
    },
    true,
  )

  constructor(
    wish: SavingsPlanForm,
    private readonly enterWay: WishEnterWay,
  ) {
    super(wish)
  }

  override initViewModel(): void {
    super.initViewModel()
    const { step, isLeaving, bottomVisible, missing, notice, planStarted } = this
    this.watchObservables([step, isLeaving, bottomVisible, missing, notice, planStarted], false)
    const form = this.form.value
    if (form.plan_id === null && !form.system) this.change({ unit: amountPerPeriod(form) })
    this.enterStep(step.value)
    this.keep(
      () => clearTimeout(this.entrance),
      this.follower.follow(),
      imService().addMessageHandler((message) => void this.onMessage(message), generateCompactUuid()),
    )
    if (form.system && this.enterWay === WishEnterWay.wishCreate && !this.showsInviteActions)
      void this.showWishPlanNotice()
  }

  /** Whoever has made a plan can only wait. */
  get showsInviteActions(): boolean {
    const form = this.form.value
    return this.isBookOpen && !this.planStarted.value && !isPartnerPlan(form)
  }

  /** One that runs is deleted where its savings show: whoever waited for it is led there. */
  get canChangePlan(): boolean {
    return this.isBookOpen && !(this.planStarted.value && isPartnerPlan(this.form.value))
  }

  get isBasicStepComplete(): boolean {
    return this.firstMissing === undefined
  }

  override onSystemBack(): boolean {
    void this.onWishPlanBack()
    return true
  }

  async onWishPlanBack(): Promise<void> {
    if (this.step.value === bookWritten || (await confirmExitPlanEditing())) void appRouter().go('/home')
  }

  /** The button of the step. Where it can go on, the step leaves, and the next one comes. */
  async finishStep(): Promise<void> {
    if (this.isLeaving.value || !(await this.actionOfStep()) || this.disposed) return
    this.bottomVisible.value = false
    this.isLeaving.value = true
  }

  advanceWishPageStep(): void {
    const next = WishPageType.members[this.step.value.position + 1]
    if (!next) return
    this.enterStep(next)
    // On a slow connection the partner may have signed the book before it opens here.
    void this.follower.load()
  }

  /** The partner changes what is asked; then the initiator has to agree. */
  get canEdit(): boolean {
    return isPartnerPlan(this.form.value) && !isIncrementPlan(this.form.value)
  }

  editPlan(): void {
    this.enterStep(proposal)
  }

  /** One that the partner has confirmed meanwhile opens instead. */
  async deleteWishPlan(): Promise<void> {
    if (!(await cancelSavingsPlan(this.planId, askToDelete))) return
    trackSavingPlanEvent('删除计划', this.form.value)
    appRouter().popPageOf(this)
  }

  backToPlanList(): void {
    appEventBus().fireEvent(new PlanListChangedEvent(this.form.value.plan_id))
    appRouter().popPageOf(this)
  }

  /** An invitation also reaches the partner's phone. */
  sharePlanBook({ sendInvitePush = false } = {}): Promise<void> {
    return shareSavingPlanCard(this.planCard, this.form.value, { sendInvitePush })
  }

  /** Whoever comes back from the plan finds it in the list. */
  startSaving(): Promise<void> {
    appEventBus().fireEvent(new PlanListChangedEvent(null))
    appRouter().popPageOf(this)
    return openSavingsPlan(this.planId)
  }

  private get planId(): number {
    return this.form.value.plan_id ?? 0
  }

  /** Until the plan is done, both may still change what it says. */
  private get isBookOpen(): boolean {
    const { plan_id, planCompleted } = this.form.value
    return this.step.value === bookWritten && plan_id !== null && !planCompleted
  }

  private get firstMissing(): BasicField | undefined {
    const { start_time, end_time, target, title } = this.form.value
    const isDay = (text: string | null) => parseLocalDateTime(text ?? '') !== null
    const isFilled = {
      start_time: isDay(start_time),
      end_time: isDay(end_time),
      target: target > 0,
      title: title !== '',
    }
    return basicFields.find((field) => !isFilled[field])
  }

  private enterStep(step: WishPageType): void {
    this.step.value = step
    this.isLeaving.value = false
    this.bottomVisible.value = false
    clearTimeout(this.entrance)
    this.entrance = setTimeout(
      () => {
        this.bottomVisible.value = true
      },
      staggeredDelay(step.entranceIndex, step.extraDelay),
    )
  }

  private actionOfStep(): boolean | Promise<boolean> {
    switch (this.step.value) {
      case basic:
        return this.basicStepAction()
      case planWay:
        return this.planWayStepAction()
      case proposal:
        return this.proposalStepAction()
      default:
        return this.completedStepAction()
    }
  }

  private basicStepAction(): boolean {
    const { firstMissing } = this
    if (firstMissing) {
      this.missing.value = [...this.missing.value, firstMissing]
      this.shakes[firstMissing].toggleShake(true, 2)
      return false
    }
    const { start_time, end_time } = this.form.value
    const isReversed = (start_time ?? '') > end_time
    if (isReversed || end_time <= formatDate(new Date())) {
      showToast(isReversed ? '开始时间不能大于结束时间' : '请修改心愿结束时间为未来时间')
      return false
    }
    trackSavingPlanEvent('启动页', this.form.value)
    return true
  }

  private planWayStepAction(): boolean {
    if (this.chosenItem) trackSavingPlanEvent('存钱方式页', this.form.value)
    else showToast('这次要存入什么呢?')
    return this.chosenItem !== null
  }

  /** The mascot agrees to everything: its plan begins at once. */
  private async proposalStepAction(): Promise<boolean> {
    if (!(await this.saveWishPlan())) return false
    if (!userService().isPartnerVirtual()) return true
    void this.startSaving()
    return false
  }

  private async completedStepAction(): Promise<boolean> {
    if (this.form.value.planCompleted) await this.sharePlanBook()
    else if (await this.confirmWishPlan()) this.planStarted.value = true
    return false
  }

  private async confirmWishPlan(): Promise<boolean> {
    const isConfirmed = await confirmSavingsPlan(this.planId, {
      revision: this.form.value.revision,
      loadAnew: () => this.follower.load(),
      showLoading: false,
    })
    if (isConfirmed) trackSavingPlanEvent('确认计划', this.form.value)
    return isConfirmed
  }

  /** Once, however often it is tapped; when the answer is lost, the next try is the same call. */
  private async saveWishPlan(): Promise<boolean> {
    if (this.isSending) return false
    this.isSending = true
    const { planId, requestId } = this
    const body = wishPlanBody(this.form.value)
    const reply = await runWithDelayedLoading(briefWait, () => sendPlan(planId, body, requestId))
    this.isSending = false
    if (!reply.dataOnSuccess) {
      // The partner has deleted the wish.
      if (reply.code === 404) appRouter().popPageOf(this)
      void handlePlanUpdateFailure(reply)
      if (reply.isAnswered && planId === 0) void this.turnToPartnersPlan()
      return false
    }
    this.requestId = generateCompactUuid()
    const user_id = userService().currentUserId() ?? 0
    this.change({ plan_id: readJsonInt(reply.dataOnSuccess, 'id'), user_id })
    trackSavingPlanEvent(planId ? '修改计划' : '开启计划', this.form.value)
    return true
  }

  /** The partner was quicker to make a plan for this wish: that one is to be signed now. */
  private async turnToPartnersPlan(): Promise<void> {
    const { dataOnSuccess: wishes, isKept } = await apiGet('/api/wishes', WishList)
    const wish = wishes?.find(({ id }) => id === this.form.value.id)
    if (this.disposed || isKept || !wish?.plan_id) return
    this.form.value = wish
    this.enterStep(bookWritten)
    void this.follower.load()
  }

  private async showWishPlanNotice(): Promise<void> {
    await pause(300)
    this.notice.value = '心愿已开启，请确认你的存钱计划吧～'
    await pause(2000)
    this.notice.value = ' '
    await pause(1000)
    this.notice.value = ''
  }

  private async askForPlan(options: { isAsked: boolean }): Promise<ApiResponse<SavingsPlanDetail>> {
    const reply = await apiGet(`/api/plan/${this.planId}`, SavingsPlanDetail, undefined, options)
    if (reply.code === planIsGone) this.leaveGonePlan()
    return reply
  }

  private showPlan(plan: SavingsPlanModel): void {
    this.form.value = SavingsPlanForm.fromPlan(plan)
    if (!isWaiting(plan)) this.planStarted.value = true
  }

  private onMessage(message: TMMessage): void {
    if (partnersChangeOf(this.planId, message) === 'gone') this.leaveGonePlan()
  }

  private leaveGonePlan(): void {
    closeGonePage(this)
    void showCustomMessageDialog({ title: '计划已经取消' }, { keepSingle: true })
  }
}

/** A wish of the app already says how to save; one that has a plan shows it. */
function firstStepOf({ plan_id, planCompleted, system }: SavingsPlanForm): WishPageType {
  if (plan_id !== null || planCompleted) return bookWritten
  return system ? proposal : basic
}

async function confirmExitPlanEditing(): Promise<boolean> {
  const isLeaving = await showCustomMessageDialog({
    title: '确认退出编辑存钱计划？',
    content: '退出将不会保留本次编辑的所有内容',
    buttons: 'both',
  })
  return isLeaving === true
}

async function askToDelete(): Promise<boolean> {
  const isDeleting = await showCustomMessageDialog({
    title: '确认删除该存钱计划？',
    content: '删除计划会舍弃该计划的所有内容',
    buttons: 'both',
  })
  return isDeleting === true
}
