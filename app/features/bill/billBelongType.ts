import { BillBelongType } from '../../../shared/records/bill'
import { userService } from '../account/UserService'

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
