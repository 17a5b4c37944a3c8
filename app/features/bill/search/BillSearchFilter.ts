import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { BelongType, FlowType } from '../../../../shared/records/bill'
import type { CategorySelectItem } from '../../category/CategorySelectItem'
import { askedOwner } from '../billBelongType'

export const FilterBillType = enumeration('FilterBillType', {
  all: { label: '全部', flowType: null },
  exp: { label: '支出', flowType: FlowType.expense },
  inc: { label: '收入', flowType: FlowType.income },
})
export type FilterBillType = MemberOf<typeof FilterBillType>

export const FilterAssociateType = enumeration('FilterAssociateType', {
  all: { label: '全部', belongType: BelongType.all },
  self: { label: '自己', belongType: BelongType.me },
  other: { label: '对方', belongType: BelongType.other },
  common: { label: '共同', belongType: BelongType.match },
})
export type FilterAssociateType = MemberOf<typeof FilterAssociateType>

export interface BillSearchFilter {
  billType: FilterBillType
  /** Of that type; none for all types. */
  categories: readonly CategorySelectItem[]
  owner: FilterAssociateType
  /** Cents; -1 while there is no limit. */
  minAmount: number
  maxAmount: number
}

export const emptyFilter: BillSearchFilter = {
  billType: FilterBillType.all,
  categories: [],
  owner: FilterAssociateType.all,
  minAmount: -1,
  maxAmount: -1,
}

export function isFilterActive({ billType, owner, minAmount, maxAmount }: BillSearchFilter): boolean {
  return (
    billType !== FilterBillType.all || owner !== FilterAssociateType.all || minAmount > 0 || maxAmount > 0
  )
}

/** The filter as the server is asked; null doesn't filter. */
export function filterValues({ billType, categories, owner, minAmount, maxAmount }: BillSearchFilter) {
  // "全部" also means the bills of categories that are gone.
  const isLimited = categories.length > 0 && !categories.some(({ isAll }) => isAll)
  return {
    amount_type: isLimited ? categories.map(({ label }) => label) : null,
    amount_user: askedOwner(owner.belongType),
    flow_type: billType.flowType?.value ?? null,
    max_amount: maxAmount > 0 ? maxAmount : null,
    min_amount: minAmount > 0 ? minAmount : null,
  }
}
