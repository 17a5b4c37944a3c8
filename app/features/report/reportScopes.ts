import { FlowType } from '../../../shared/records/bill'
import { FormBillEnum } from '../../../shared/records/billChoices'
import { userService } from '../account/UserService'

const { all, self, ta, together } = FormBillEnum

/** Nobody saves for both at once: each puts something into a plan. */
export function scopesOf(type: FlowType): readonly FormBillEnum[] {
  return type === FlowType.store ? [all, self, ta] : FormBillEnum.members
}

/** As calls name an owner: -1 for both of them, nobody for all. */
export function ownerOfScope(scope: FormBillEnum): number | null {
  if (scope === together) return -1
  const users = userService()
  if (scope === self) return users.currentUserId()
  return scope === ta ? (users.getFriendInfo()?.id ?? null) : null
}

/** Whether something with this owner counts; without one it belongs to both. */
export function isOfScope(owner: number | null, scope: FormBillEnum): boolean {
  if (scope === all) return true
  return scope === together ? owner === null : owner !== null && owner === ownerOfScope(scope)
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
