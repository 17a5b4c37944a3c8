import { BelongType, BillBelongType, type BillFlowModel } from '../../../shared/records/bill'
import { userService } from '../account/UserService'

/** Whose a bill is. One of somebody who is not in the book any more counts as shared. */
export function billBelongOfAmountUser(id: number | null): BillBelongType {
  const users = userService()
  if (id && users.isCurrentUserId(id)) return BillBelongType.self
  return id && users.getFriendInfo()?.id === id ? BillBelongType.ta : BillBelongType.together
}

/** Of a bill that was written before a match ended: what the partner of that time was to have paid is one's own. */
export function presentOwner(id: number | null): number | null {
  const isNobodyHere = billBelongOfAmountUser(id) === BillBelongType.together
  return id && isNobodyHere ? userService().currentUserId() : id
}

/** The owner of a bill as the server names it: nobody for one that belongs to both. */
export function amountUserForBelongType(type: BillBelongType): number | null {
  if (type === BillBelongType.together) return null
  const profile = type === BillBelongType.self ? userService().getUserInfo() : userService().getFriendInfo()
  return profile?.id ?? null
}

/** Whose bills a call asks for, as the server names them: -1 for those of both, nobody for all. */
export function askedOwner(belong: BelongType): number | null {
  if (belong === BelongType.match) return -1
  const users = userService()
  if (belong === BelongType.me) return users.currentUserId()
  return belong === BelongType.other ? (users.getFriendInfo()?.id ?? null) : null
}

type Owned = Pick<BillFlowModel, 'amount_user'>

export const isSharedFlow = ({ amount_user }: Owned) => amount_user === null

/** Tells which bills, or sums of them, count. */
export function ownerFilter(belong: BelongType): (bill: Owned) => boolean {
  if (belong === BelongType.all) return () => true
  if (belong === BelongType.match) return isSharedFlow
  const id = askedOwner(belong)
  return ({ amount_user }) => amount_user !== null && amount_user === id
}
