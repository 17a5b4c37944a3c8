import type { JsonObject } from '../../../shared/json'
import {
  planConfirmStatus,
  SaveAnimationType,
  SavePlanConfirmStatus,
  SavingsPlanDetail,
  type SavingsPlanModel,
} from '../../../shared/records/plan'
import type { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { single } from '../../core/single'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiDelete, apiGet, apiPost, apiPut } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading, whileLoading } from '../../ui/loading'
import { dismissToast } from '../../ui/toast'
import { SavingsPlanForm } from './SavingsPlanForm'

/** The server's answer to whatever is asked about it. */
export const planIsGone = 1006

const pathOf = (planId: number) => `/api/plan/${planId}`

/** Makes a plan, or changes the one that is named. */
export const sendPlan = (planId: number | null, body: JsonObject, requestId: string) =>
  planId ? apiPut(pathOf(planId), body, null, { requestId }) : apiPost('/api/plan', body, null, { requestId })

/** The partner of whoever made it, or changed it last, still has to agree. */
export function isWaiting(plan: SavingsPlanModel): boolean {
  return planConfirmStatus(plan) === SavePlanConfirmStatus.unConfirmed
}

/** By its id. One that runs shows its periods; one that waits is summed up, and can be confirmed or refused there. */
export async function openSavingsPlan(planId: number): Promise<void> {
  const detail = await askForPlan(planId, { showLoading: false })
  if (!detail) return
  const { plan } = detail
  return plan && isWaiting(plan) ? openPlanConfirmAnimation(plan) : openSavingPlanDetail(planId, detail)
}

/** Its periods, which show at once when they are known. */
export function openSavingPlanDetail(planId: number, detail?: SavingsPlanDetail): Promise<void> {
  return appRouter().push('/home/save_detail', { planId, detail })
}

const waitingPlanPage = '/home/save_create/save_animation_dialog'

function openPlanConfirmAnimation(plan: SavingsPlanModel): Promise<void> {
  return appRouter().push(waitingPlanPage, { param: plan })
}

/** In the place of a page that was opened for a plan that runs. */
export function showWaitingPlanInstead(page: BaseViewModel, plan: SavingsPlanModel): Promise<boolean> {
  return appRouter().replacePageOf(page, waitingPlanPage, { param: plan })
}

/** From its card, in the list or the chat. One that waits shows its book, and can be confirmed or refused there, too. */
export const openWishPlanCard = (plan: SavingsPlanModel): Promise<void> =>
  plan.completed || isWaiting(plan) ? openPlanBook(plan) : openSavingsPlan(plan.id)

/** The book of a plan that both are done with. */
export const openWishPlanState = (plan: SavingsPlanModel): Promise<void> =>
  openPlanBook({ ...plan, completed: true })

function openPlanBook(plan: SavingsPlanModel): Promise<void> {
  return appRouter().push('/home/wish_create/wish_plan_state', SavingsPlanForm.fromPlan(plan))
}

/** ms in which an impatient finger taps again: by then nobody has read what the plan has become */
const readIn = 1500
const refusal = single(() => ({ at: 0 }))

interface Shown {
  /** Of the plan, as the person has read it. */
  revision: number
  /** The partner may have changed it since, or nobody knows whether the answer got lost. */
  loadAnew(): unknown
  showLoading?: boolean
}

/** True once both have agreed. */
export async function confirmSavingsPlan(
  planId: number,
  { revision, loadAnew, showLoading = true }: Shown,
): Promise<boolean> {
  if (Date.now() - refusal().at < readIn) return false
  const confirm = () => apiPut(`/api/plan/confirm/${planId}`, { revision })
  const reply = await (showLoading ? runWithDelayedLoading(briefWait, confirm) : confirm())
  if (!reply.isSuccess && reply.isAnswered) refusal().at = Date.now()
  if (reply.code === planIsGone) void handlePlanUpdateFailure(reply)
  else if (!reply.isSuccess) loadAnew()
  return reply.isSuccess
}

/** Shows the plan that both have just agreed to. */
export async function openPlanAfterConfirm(planId: number): Promise<void> {
  const plan = (await askForPlan(planId))?.plan
  if (!plan) return
  const { showSaveAnimationDialog } = await import('./result/SaveAnimationDialog')
  if (await showSaveAnimationDialog({ plan, type: SaveAnimationType.create })) await openSavingsPlan(plan.id)
}

/**
 * Takes back a plan that waits, or refuses it. The partner may confirm it at any moment, also while the question is
 * open: then it has begun, and opens instead of being deleted with what was saved.
 */
export async function cancelSavingsPlan(
  planId: number,
  question = confirmCancelPlanDialog,
): Promise<boolean> {
  if (!(await stillWaits(planId)) || !(await question())) return false
  const reply = await whileLoading(() => apiDelete(pathOf(planId), null, { waiting: true }))
  if (!reply.isSuccess && reply.isAnswered) await stillWaits(planId)
  return reply.isSuccess
}

async function stillWaits(planId: number): Promise<boolean> {
  const plan = (await askForPlan(planId, { isFresh: true }))?.plan
  if (plan && !isWaiting(plan)) await appRouter().go('/home/save_detail', { planId })
  return plan ? isWaiting(plan) : false
}

export async function confirmCancelPlanDialog(): Promise<boolean> {
  const { showCustomMessageDialog } = await import('../../ui/dialogs/CustomMessageDialog')
  const confirmed = await showCustomMessageDialog({
    title: '确认取消该存钱计划？',
    content: '取消会舍弃本次编辑的所有内容',
    buttons: 'both',
  })
  return confirmed === true
}

/** One that is gone leads home, if the person likes. Every other failure has been told already. */
export async function handlePlanUpdateFailure({ code, msg }: ApiResponse<unknown>): Promise<void> {
  if (code !== planIsGone) return
  dismissToast()
  const { showCustomMessageDialog } = await import('../../ui/dialogs/CustomMessageDialog')
  if (await showCustomMessageDialog({ title: msg, buttons: 'both' })) void appRouter().go('/home')
}

async function askForPlan(
  planId: number,
  { isFresh = false, showLoading = true } = {},
): Promise<SavingsPlanDetail | null> {
  const ask = () => apiGet(pathOf(planId), SavingsPlanDetail, undefined, { isAsked: true })
  const reply = await (showLoading ? runWithDelayedLoading(briefWait, ask) : ask())
  if (!reply.isSuccess) void handlePlanUpdateFailure(reply)
  return isFresh && reply.isKept ? null : reply.dataOnSuccess
}
