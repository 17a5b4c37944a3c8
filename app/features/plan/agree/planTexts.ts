import { dottedDay, formatDate } from '../../../../shared/dates'
import { PlanWay } from '../../../../shared/records/plan'
import { amountText } from '../../../core/amounts'
import { userService } from '../../account/UserService'
import { isIncrementPlan, planWayOf, type SavingsPlanForm } from '../SavingsPlanForm'

// What the pages of a plan say about it.

export const planTotalText = ({ target }: SavingsPlanForm) => amountText(target)

/** What each of the two saves in a period. */
export function perPersonAmountText(form: SavingsPlanForm): string {
  if (planWayOf(form) === PlanWay.free) return '自定义金额'
  return amountText(isIncrementPlan(form) ? form.unit : form.unit / 2)
}

export const planStartDateLabel = ({ start_time }: SavingsPlanForm) => dottedDay(start_time)

/** A plan that doesn't say when begins today. */
export const planStartDateText = ({ start_time }: SavingsPlanForm) =>
  dottedDay(start_time ?? formatDate(new Date()))

export const planEndDateText = ({ end_time }: SavingsPlanForm) => dottedDay(end_time)

/** Whoever makes a plan of a wish is its initiator; once there is one, it knows who that was. */
export function isPartnerPlan({ plan_id, user_id }: SavingsPlanForm): boolean {
  return plan_id !== null && user_id > 0 && !userService().isCurrentUserId(user_id)
}

export function initiatorNickname(form: SavingsPlanForm): string {
  const users = userService()
  return (isPartnerPlan(form) ? users.getFriendInfo() : users.getUserInfo())?.nickname ?? ''
}

export function partnerNickname(form: SavingsPlanForm): string {
  const users = userService()
  return (isPartnerPlan(form) ? users.getUserInfo() : users.getFriendInfo())?.nickname ?? ''
}
