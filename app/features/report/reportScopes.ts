import { BelongType, FlowType } from '../../../shared/records/bill'
import { FormBillEnum } from '../../../shared/records/billChoices'
import { userService } from '../account/UserService'

/** Nobody saves for both at once: each puts something into a plan. */
export function scopesOf(type: FlowType): readonly FormBillEnum[] {
  const { all, self, ta } = FormBillEnum
  return type === FlowType.store ? [all, self, ta] : FormBillEnum.members
}

/** As calls name an owner: -1 for both of them, nobody for all. */
export function ownerOfScope(scope: BelongType): number | null {
  if (scope === BelongType.match) return -1
  const users = userService()
  if (scope === BelongType.me) return users.currentUserId()
  return scope === BelongType.other ? (users.getFriendInfo()?.id ?? null) : null
}

/** Whether something with this owner counts; without one it belongs to both. */
export function isOfScope(owner: number | null, scope: BelongType): boolean {
  if (scope === BelongType.all) return true
  return scope === BelongType.match ? owner === null : owner !== null && owner === ownerOfScope(scope)
}

/** By the name of the scope. */
type ScopeColours = Record<string, string>

const expense = { all: '#8fc9f6', self: '#bcdffa', ta: '#f6cb89', together: '#b2e695' }
/** Of lines and marks. */
export const reportScopeColours: Record<FlowType['value'], ScopeColours> = {
  expense,
  income: { all: '#ffa0a8', self: '#ffcbcf', ta: '#f6cb89', together: '#b2e695' },
  store: { all: '#fbde73', self: '#fdedb2', ta: '#f6cb89' },
  record: expense,
  transfer: expense,
}
