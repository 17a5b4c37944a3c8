import { SaveAnimationType, SavingsPlanDetail, type SavingsPlanModel } from '../../../../shared/records/plan'
import { trackCmgoEvent } from '../../../core/analytics'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import { userService } from '../../account/UserService'
import { BookFollower } from '../../book/BookFollower'
import { openSavingPlanNamePage } from '../openSavingPlanNamePage'
import { partnersChangeOf } from '../planChanges'
import {
  cancelSavingsPlan,
  confirmSavingsPlan,
  isWaiting,
  openPlanAfterConfirm,
  openSavingsPlan,
  planIsGone,
} from '../savingsPlans'
import { PlanResultVM } from './PlanResultVM'

/** A plan to which one of the two still has to agree: whoever changes it asks the other one. */
export class WaitingPlanVM extends PlanResultVM {
  readonly plan: Observable<SavingsPlanModel>
  /** The other one has agreed while this page was open. */
  readonly hasBegun = new Observable(false)
  private readonly follower = new BookFollower<SavingsPlanDetail>(
    {
      // Opened from outside the page knows of no plan.
      question: () => (this.planId === 0 ? null : String(this.planId)),
      ask: async (options) => {
        const reply = await apiGet(`/api/plan/${this.planId}`, SavingsPlanDetail, undefined, options)
        if (reply.code === planIsGone && !this.disposed) void this.tellThatItIsGone()
        return reply
      },
      concerns: (message) => partnersChangeOf(this.planId, message) === 'changed',
      show: ({ plan }) => {
        if (!plan) return
        this.plan.value = plan
        this.hasBegun.value = !isWaiting(plan)
      },
      forget: () => this.close(),
    },
    true,
  )

  constructor(plan: SavingsPlanModel) {
    super(plan.id)
    this.plan = new Observable(plan)
  }

  override initViewModel(): void {
    super.initViewModel()
    this.watchObservables([this.plan, this.hasBegun])
    this.keep(this.follower.follow())
  }

  /** Whoever asks, or the one who is asked. */
  get role(): 'initiator' | 'partner' | null {
    const { user_id } = this.plan.value
    if (userService().isCurrentUserId(user_id)) return 'initiator'
    return userService().getFriendInfo()?.id === user_id ? 'partner' : null
  }

  get title(): string {
    if (this.hasBegun.value) return SaveAnimationType.create.message
    if (this.role === 'partner') return ''
    return this.role === 'initiator' ? '等待对方确认' : SaveAnimationType.confirm.message
  }

  close(): void {
    appRouter().popPageOf(this)
  }

  openPlan(): Promise<void> {
    this.close()
    return openSavingsPlan(this.planId)
  }

  async cancelPlan(): Promise<void> {
    trackCmgoEvent(this.role === 'initiator' ? 'DD.Cancel.CK' : 'BY.Refuse.CK')
    if (await cancelSavingsPlan(this.planId)) this.close()
  }

  changePlan(): Promise<void> {
    trackCmgoEvent('BY.Rework.CK')
    return openSavingPlanNamePage(this.planId)
  }

  async confirmPlan(): Promise<void> {
    trackCmgoEvent('BY.Confirm.CK')
    const { revision } = this.plan.value
    if (!(await confirmSavingsPlan(this.planId, { revision, loadAnew: () => this.follower.load() }))) return
    await appRouter().returnHome()
    void openPlanAfterConfirm(this.planId)
  }
}
