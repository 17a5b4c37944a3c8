import { readStoreJsonMap, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'

// What this phone remembers of each plan: an object by the plan's id.

const invitePushes = 'wish_invite_push_notice'
const notifyGuides = 'wish_plan_open_notify_guide'
/** ms between two invitations to one plan */
const invitePause = 24 * 60 * 60_000

const markOf = (key: string, planId: number) => readStoreJsonMap(commonStore(), key)[planId]

function mark(key: string, planId: number, value: unknown): void {
  setStoreValue({ ...readStoreJsonMap(commonStore(), key), [planId]: value }, key, commonStore())
}

export function mayPushPartnerInvite(planId: number): boolean {
  return Date.now() - Number(markOf(invitePushes, planId) ?? 0) >= invitePause
}

export const markPartnerInvitePushed = (planId: number) => mark(invitePushes, planId, Date.now())

export const wasPlanNotifyGuideShown = (planId: number) => markOf(notifyGuides, planId) === true

export const markPlanNotifyGuideShown = (planId: number) => mark(notifyGuides, planId, true)
