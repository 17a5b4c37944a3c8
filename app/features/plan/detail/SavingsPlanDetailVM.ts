import { readJsonInt } from '../../../../shared/json'
import { TMMessageBodyType } from '../../../../shared/records/message'
import { type PlanDepositModel, SaveType, SavingsPlanDetail } from '../../../../shared/records/plan'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiDelete, apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { briefWait, runWithDelayedLoading, whileLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BookFollower } from '../../book/BookFollower'
import { SavingsPlanForm } from '../SavingsPlanForm'
import { isWaiting, openWishPlanState, planIsGone, showWaitingPlanInstead } from '../savingsPlans'
import { trackSavingCancel } from '../trackSavingCancel'
import { trackSavingPlanEvent } from '../trackSavingPlanEvent'
import type { TiltCoinScene } from './coins/TiltCoinScene'
import { showDepositDialog } from './DepositDialog'
import { showDepositRecordDialog } from './DepositRecordDialog'
import { type PartnerAction, periodSheetTag } from './PeriodSheet'
import { buildPeriodRows, type PlanPeriodRow, withDeposit } from './planPeriodRows'

const noticeKey = 'save_notice_time'
/** ms between two reminders */
const noticePause = 60_000

const unknownPlan = () => SavingsPlanDetail.fromJson({})

interface SavedDeposit {
  record_id: number
  completed: boolean
}

const sideOf = (isSelf: boolean): 'self' | 'other' => (isSelf ? 'self' : 'other')

/** A plan in which both save. After each try it is loaded anew, as the server alone says what has been saved. */
export class SavingsPlanDetailVM extends BaseViewModel {
  readonly detail = new Observable(unknownPlan())
  readonly rows = new ObservableList<PlanPeriodRow>()
  readonly loadState = new Observable<NetLoadState>('loading')
  /** Comes a little later than the page. */
  readonly coinGame = new Observable<TiltCoinScene | null>(null)
  private isOver = false
  private isDeleting = false

  private readonly follower = new BookFollower<SavingsPlanDetail>({
    ask: async (options) => {
      const reply = await apiGet(this.path, SavingsPlanDetail, undefined, options)
      if (reply.code === planIsGone) this.leave(reply.msg)
      return reply
    },
    show: (detail) => this.showPlan(detail),
    fail: () => {
      if (!this.detail.value.plan) this.loadState.value = 'error'
    },
    forget: () => this.leave(),
    // Whoever deletes the plan needn't hear that it is gone.
    concerns: ({ type, raw }) =>
      type === TMMessageBodyType.saveChange && readJsonInt(raw, 'planId') === this.planId && !this.isDeleting,
  })

  /** With what is known of the plan already, so that it shows at once. */
  constructor(
    readonly planId: number,
    private readonly given?: SavingsPlanDetail,
  ) {
    super()
  }

  override initViewModel(): void {
    trackCmgoEvent('Plan.Save.IM')
    this.watchObservables([this.detail, this.rows, this.loadState, this.coinGame])
    if (this.given) this.showPlan(this.given)
    this.keep(this.follower.follow(), () => dismissOverlay(periodSheetTag))
    void this.loadCoinGame()
  }

  get planSaveType(): SaveType {
    return this.detail.value.plan?.method ?? SaveType.unknown
  }

  get isFree(): boolean {
    return this.planSaveType === SaveType.daily_free
  }

  /** A free plan ends when the two say so. */
  get canEnd(): boolean {
    const { plan } = this.detail.value
    return this.isFree && plan !== null && plan.current >= plan.target && !this.isOver
  }

  loadPlanDetail(): Promise<boolean> {
    return this.follower.load()
  }

  retry(): Promise<boolean> {
    this.loadState.value = 'loading'
    return this.follower.load({ isAsked: true })
  }

  /** Saves one side of a period, or shows what was saved there. */
  async onPeriodTapped(isSelf: boolean, index: number): Promise<void> {
    const { self, partner } = this.rows.at(index)
    const item = isSelf ? self : partner
    if (!item.done) {
      trackCmgoEvent('Save.Select.CK')
      return this.depositForPeriod(item, isSelf, index)
    }
    const answer = await showDepositRecordDialog({
      deposit: item,
      index,
      isSelf,
      partnerSaved: partner.done,
    })
    if (answer === 'cancel') await this.cancelPeriodDeposit(item, isSelf)
    else if (answer) await this.handleRemindOrHelp(answer, index)
  }

  async confirmContinueFreePlan(): Promise<void> {
    const isGoingOn = await showCustomMessageDialog({
      title: '是否继续此存钱计划',
      content: '恭喜提前达成自由存钱的计划总金额目标！是否继续执行此存钱计划？',
      confirmText: '继续',
      cancelText: '结束',
      buttons: 'both',
    })
    if (isGoingOn === false) await this.endFreePlan()
  }

  async deletePlanWithConfirm(): Promise<void> {
    const { plan } = this.detail.value
    if (!plan) return
    const isSure = await showCustomMessageDialog({
      title: '确定要删除该计划吗？',
      content: '删除后会清空该计划的所有内容，包括你们两人的存入记录',
      buttons: 'both',
    })
    if (!isSure) return
    // The partner was quicker.
    if (this.disposed) return
    this.isDeleting = true
    const reply = await whileLoading(() => apiDelete(this.path))
    this.isDeleting = false
    // It may be gone all the same.
    if (!reply.isSuccess) return void this.loadPlanDetail()
    trackSavingPlanEvent('删除计划', SavingsPlanForm.fromPlan(plan))
    this.leave()
  }

  private get path(): string {
    return `/api/plan/${this.planId}`
  }

  private showPlan(detail: SavingsPlanDetail): void {
    const { plan } = detail
    if (plan?.completed) return void this.celebrate(detail)
    if (plan && isWaiting(plan)) return void showWaitingPlanInstead(this, plan)
    this.detail.value = detail
    this.rows.replaceObservableList(buildPeriodRows(detail))
    this.syncCoins()
    this.loadState.value = 'done'
  }

  private async loadCoinGame(): Promise<void> {
    // Without a connection there are no coins.
    const code = await import('./coins/TiltCoinScene').catch(() => null)
    if (!code || this.disposed) return
    const game = new code.TiltCoinScene()
    this.keep(() => game.end())
    this.coinGame.value = game
    this.syncCoins()
  }

  private syncCoins(): void {
    const { self_url = '', other_url = '' } = this.detail.value.plan?.wish_item ?? {}
    const savedBy = (owner: 'self' | 'partner') => this.rows.items.filter((row) => row[owner].done).length
    this.coinGame.valueOrNull?.syncCoinTiers('self', savedBy('self'), self_url)
    this.coinGame.valueOrNull?.syncCoinTiers('partner', savedBy('partner'), other_url)
  }

  /** Once, however often the plan is loaded meanwhile. From its book the way leads home. */
  private async celebrate({ plan }: SavingsPlanDetail): Promise<void> {
    if (!plan || this.isOver) return
    this.isOver = true
    dismissOverlay(periodSheetTag)
    await openWishPlanState(plan)
  }

  private leave(why?: string): void {
    this.detail.value = unknownPlan()
    closeGonePage(this, why)
  }

  private async depositForPeriod(
    item: PlanDepositModel,
    isSelf: boolean,
    index: number,
    entered?: number,
  ): Promise<void> {
    const planned = item.amount ?? 0
    const answer = await showDepositDialog({
      planned,
      isFreePlan: this.isFree,
      entered,
      isSelf,
      partnerSaved: this.rows.at(index).partner.done,
    })
    if (answer === undefined) return
    if (typeof answer === 'string') return this.handleRemindOrHelp(answer, index)
    const { planId: plan_id } = this
    const deposit = { plan_id, amount: answer.amount || planned, self: isSelf, date: item.date }
    const saved = { ...item, amount: deposit.amount, from: userService().currentUserId() }
    const show = (detail: SavingsPlanDetail, { record_id: id, completed }: SavedDeposit) =>
      withDeposit(detail, {
        side: sideOf(isSelf),
        id,
        deposit: { ...saved, created_at: new Date().toISOString() },
        completed,
      })
    if (!(await this.change(() => apiPost<SavedDeposit>('/api/plan/record', deposit), show))) {
      const isOpen = !this.disposed && !this.isOver && !this.rows.at(index)[isSelf ? 'self' : 'partner'].done
      // What was typed stays.
      if (isOpen && answer.amount > 0) await this.depositForPeriod(item, isSelf, index, answer.amount)
      return
    }
    trackCmgoEvent('Save.SUC', { from: answer.from })
    if (this.canEnd && !this.disposed) await this.confirmContinueFreePlan()
  }

  private async cancelPeriodDeposit({ id }: PlanDepositModel, isSelf: boolean): Promise<void> {
    const show = (detail: SavingsPlanDetail) => withDeposit(detail, { side: sideOf(isSelf), id })
    if (await this.change(() => apiDelete(`/api/plan/record/${id ?? 0}`), show)) trackSavingCancel(isSelf)
  }

  /** Of a call that fails nobody knows whether the server has heard it, so that its outcome shows in any case. */
  private change<Saved>(
    send: () => Promise<ApiResponse<Saved>>,
    show: (detail: SavingsPlanDetail, saved: Saved) => SavingsPlanDetail,
  ): Promise<boolean> {
    return runWithDelayedLoading(briefWait, async () => {
      const { dataOnSuccess: saved } = await send()
      if (saved && !this.disposed) this.follower.showSaved(show(this.detail.value, saved))
      const load = this.loadPlanDetail()
      if (!saved) await load
      return saved !== null
    })
  }

  private handleRemindOrHelp(action: PartnerAction, index: number): Promise<void> {
    return action === 'remind' ? this.remindPartner() : this.onPeriodTapped(false, index)
  }

  private async remindPartner(): Promise<void> {
    const store = commonStore()
    if (Date.now() - getStoreValue(0, noticeKey, store) <= noticePause)
      return showToast('已经给对方发送推送提醒啦，等会再来吧')
    const { planId: plan_id } = this
    const reply = await whileLoading(() => apiPost('/api/plan/push', { message: '推送内容', plan_id }))
    if (!reply.isSuccess) return
    setStoreValue(Date.now(), noticeKey, store)
    showToast('消息正在快马加鞭地发给对方')
  }

  private async endFreePlan(): Promise<void> {
    const reply = await whileLoading(() => apiPut(`/api/plan/free/${this.planId}`, {}))
    if (reply.isSuccess) await this.celebrate(this.detail.value)
  }
}
