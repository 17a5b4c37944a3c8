import { apiPost } from '../../../net/apiRequest'
import { drawPicture } from '../../../ui/drawPicture'
import { promptEnableNotifications } from '../../notice/prompts/notifyPrompts'
import type { SavingsPlanForm } from '../SavingsPlanForm'
import {
  markPartnerInvitePushed,
  markPlanNotifyGuideShown,
  mayPushPartnerInvite,
  wasPlanNotifyGuideShown,
} from './planMarks'
import { showSavePlanShareDialog } from './SavePlanShareDialog'

/** Shares a plan's card as a picture. An invitation also reaches the partner's phone. */
export async function shareSavingPlanCard(
  card: HTMLElement | null,
  form: SavingsPlanForm,
  { sendInvitePush = false } = {},
): Promise<void> {
  const picture = await drawPicture(card)
  if (!picture) return
  await showSavePlanShareDialog(picture, form)
  await promptNotificationsForPlan(form.plan_id)
  if (sendInvitePush) void sendPartnerInvitePush(form)
}

/** Whoever waits for the partner's answer wants to hear it. Asks once for each plan, whatever is said to it. */
export async function promptNotificationsForPlan(planId: number | null): Promise<void> {
  if (planId === null || wasPlanNotifyGuideShown(planId)) return
  const noteAsked = () => markPlanNotifyGuideShown(planId)
  await promptEnableNotifications('开启后可及时收到对方确认计划的消息提醒', '存钱计划', noteAsked)
}

/** Once a day for each plan. Nobody hears of one that fails, and the next try counts. */
export async function sendPartnerInvitePush({ plan_id, title }: SavingsPlanForm): Promise<void> {
  const planId = plan_id ?? 0
  if (!mayPushPartnerInvite(planId)) return
  const reply = await apiPost('/api/plan/push/invite', { name: title, plan_id }, null, { isAsked: false })
  if (reply.isSuccess) markPartnerInvitePushed(planId)
}
