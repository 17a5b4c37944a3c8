import { formatDate, minutePattern } from '../../../../shared/dates'
import { BillBelongType, BillFlowRequest, FlowType } from '../../../../shared/records/bill'
import { userService } from '../../account/UserService'

/** A new bill of today, with what is given. */
export function buildBillFlowRequest(given: Partial<BillFlowRequest> = {}): BillFlowRequest {
  const now = new Date()
  return {
    ...BillFlowRequest.fromJson({}),
    amount_user: userService().getUserInfo()?.id ?? 0,
    flow_type: FlowType.expense.value,
    amount_type: '',
    amount_type_id: 0,
    amount_type_icon: '',
    asset_name: '',
    ...given,
    date: given.date || formatDate(now),
    flow_time: given.flow_time || formatDate(now, minutePattern),
  }
}

/** Whose a bill is. One of somebody who is not in the book any more counts as shared. */
export function billBelongOfAmountUser(id: number | null): BillBelongType {
  const users = userService()
  if (id && users.isCurrentUserId(id)) return BillBelongType.self
  return id && users.getFriendInfo()?.id === id ? BillBelongType.ta : BillBelongType.together
}

/** The owner of a bill as the server names it: nobody for one that belongs to both. */
export function amountUserForBelongType(type: BillBelongType): number | null {
  if (type === BillBelongType.together) return null
  const profile = type === BillBelongType.self ? userService().getUserInfo() : userService().getFriendInfo()
  return profile?.id ?? null
}
