import { FlowType } from '../../../shared/records/bill'
import { FormBillEnum } from '../../../shared/records/billChoices'

/** Nobody saves for both at once: each puts something into a plan. */
export function scopesOf(type: FlowType): readonly FormBillEnum[] {
  const { all, self, ta } = FormBillEnum
  return type === FlowType.store ? [all, self, ta] : FormBillEnum.members
}

/** By the name of the scope. */
type ScopeColours = Record<string, string>

const expense = { all: '#8fc9f6', self: '#bcdffa', ta: '#f6cb89', together: '#57b06c' }
/** Of lines and marks. Who can't tell red from green knows them by their brightness. */
export const reportScopeColours: Record<FlowType['value'], ScopeColours> = {
  expense,
  income: { all: '#ffa0a8', self: '#ffcbcf', ta: '#f6cb89', together: '#57b06c' },
  store: { all: '#fbde73', self: '#fdedb2', ta: '#f6cb89' },
  record: expense,
  transfer: expense,
}
