import { readJsonInt, readJsonString } from '../../../../shared/json'
import { generateCompactUuid } from '../../../../shared/records/message'
import {
  type PlanCoverModel,
  SaveType,
  SavingsPlanDetail,
  type SavingsPlanModel,
} from '../../../../shared/records/plan'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { FilledForm } from '../../../core/FilledForm'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { defaultPlanCover } from '../defaultPlanCover'
import { loadPlanCovers } from '../loadPlanCovers'
import { handlePlanUpdateFailure, openSavingsPlan, sendPlan } from '../savingsPlans'
import { showPlanCoverPicker } from './PlanCoverPicker'
import { type BaseSaveWayFactory, saveWayFormOf } from './saveWayForms'

const noName = '好的计划得配上一个好的名称'

/** A savings plan on its way: name, way to save, amounts and cover. Its pages fill it in one after the other. */
export class PlanCreateViewModel extends BaseViewModel {
  readonly name = new Observable('')
  readonly saveType = new Observable<SaveType>(SaveType.daily)
  readonly wayForm = new Observable<BaseSaveWayFactory | null>(null)
  readonly covers = new ObservableList<PlanCoverModel>()
  /** -1 until one is picked. */
  readonly coverIndex = new Observable(-1)
  readonly loadState = new Observable<NetLoadState>('done')
  /** What each way to save has in common. */
  readonly form = new FilledForm([this.name, this.coverIndex])
  isSaved = false
  /** The plan that is made anew. */
  private planId: number | null = null
  private plan: SavingsPlanModel | null = null
  /** Until the server answers: a call that is repeated makes no second plan, and undoes no change of the partner. */
  private readonly requestId = generateCompactUuid()
  private isSending = false

  override initViewModel(): void {
    this.watchObservables([
      this.name,
      this.saveType,
      this.wayForm,
      this.covers,
      this.coverIndex,
      this.loadState,
    ])
    trackCmgoEvent('Plan.Save.Create.IM')
    void loadPlanCovers(this.covers)
  }

  /** Without an id the plan is a new one. */
  async editPlan(planId: number): Promise<void> {
    if (!planId) return
    this.planId = planId
    await this.loadPlanDetail()
  }

  async loadPlanDetail(): Promise<void> {
    this.loadState.value = 'loading'
    const reply = await apiGet(`/api/plan/${this.planId}`, SavingsPlanDetail, undefined, { isAsked: true })
    const plan = reply.dataOnSuccess?.plan
    this.loadState.value = plan ? 'done' : 'error'
    if (!plan) return handlePlanUpdateFailure(reply)
    this.plan = plan
    this.name.value = plan.name
    this.saveType.value = plan.method
    this.form.begin()
  }

  get isPlanNameValid(): boolean {
    return this.name.value.trim() !== ''
  }

  get canCreate(): boolean {
    return this.isPlanNameValid && this.wayForm.valueOrNull?.complete === true
  }

  /** A loaded cover stays until another one is picked. */
  get selectedPlanCoverUrl(): string {
    const { covers, coverIndex, plan } = this
    const chosen = covers.items[coverIndex.value]?.url ?? plan?.cover
    return chosen || covers.items[0]?.url || defaultPlanCover()
  }

  setPlanName(text: string): void {
    this.name.value = text
  }

  confirmPlanName(): void {
    if (this.isPlanNameValid) void appRouter().push('/home/save_create/save_type_select')
    else showToast(noName)
  }

  selectPopularPlanName(text: string): void {
    this.name.value = text
    this.confirmPlanName()
  }

  chooseSaveWay(type: SaveType): void {
    this.saveType.value = type
  }

  /** A way that is chosen again begins anew. */
  confirmSaveWay(): void {
    const type = this.saveType.value
    if (type === SaveType.unknown) {
      showToast('请选择你想怎么存钱吧～')
      return
    }
    const form = saveWayFormOf(type)
    form.fillWayFormFromPlan(this.plan)
    this.watchObservables([form.amount, form.start, form.count], false)
    this.wayForm.value = form
    void appRouter().push('/home/save_create', { savingPeriod: type })
  }

  async openPlanCoverPicker(): Promise<void> {
    const { items } = this.covers
    if (items.length === 0) showToast('暂时只有一个封面呢')
    const shown = items.findIndex(({ url }) => url === this.selectedPlanCoverUrl)
    const index = await showPlanCoverPicker(items, shown)
    if (index !== undefined) this.coverIndex.value = index
  }

  async submitPlanForm(): Promise<void> {
    const form = this.wayForm.valueOrNull
    if (!form || !this.canCreate)
      return showToast(this.name.value ? '你的计划还有需要填写的哦，再检查检查' : noName)
    if (this.isSending) return
    this.isSending = true
    const body = {
      ...form.buildWayRequestBody(),
      end_time: form.lastDay,
      name: this.name.value,
      cover: this.selectedPlanCoverUrl,
    }
    const { planId, requestId } = this
    const reply = await whileLoading(() => sendPlan(planId, body, requestId))
    this.isSending = false
    if (!reply.dataOnSuccess) return handlePlanUpdateFailure(reply)
    this.isSaved = true
    await appRouter().returnHome()
    if (!this.planId) trackCmgoEvent('Plan.Save.Create.SUC', { type: form.type.label })
    void openSavingsPlan(readJsonInt(reply.dataOnSuccess, 'id'))
    const tips = readJsonString(reply.dataOnSuccess, 'tips')
    if (tips) showToast(tips)
  }
}
