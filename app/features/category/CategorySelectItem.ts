import type { FlowType } from '../../../shared/records/bill'
import { categoriesForType } from '../../../shared/records/category'
import { readAppTypesConfig } from './categoryConfig'

/** A category to tick, or the one item that stands for all of them. */
export interface CategorySelectItem {
  label: string
  icon: string
  isAll: boolean
}

const allCategories: CategorySelectItem = { label: '全部', icon: '', isAll: true }

export function isSameItem(one: CategorySelectItem, other: CategorySelectItem): boolean {
  return one.label === other.label && one.icon === other.icon && one.isAll === other.isAll
}

/** "全部", the categories in use, then the others. */
export function categorySelectItems(type: FlowType): CategorySelectItem[] {
  const config = readAppTypesConfig()
  const { active, in_active } = config ? categoriesForType(config, type) : { active: [], in_active: [] }
  const items = [...active, ...in_active].map(({ name, icon }) => ({ label: name, icon, isAll: false }))
  return [allCategories, ...items]
}

/** What is ticked after a tap. "全部" ticks and clears all; it goes with the first one that is taken out. */
export function toggleItem(
  ticked: readonly CategorySelectItem[],
  item: CategorySelectItem,
  all: readonly CategorySelectItem[],
): readonly CategorySelectItem[] {
  const isTicked = ticked.some((other) => isSameItem(other, item))
  if (item.isAll) return isTicked ? [] : all
  return isTicked ? ticked.filter((other) => !other.isAll && !isSameItem(other, item)) : [...ticked, item]
}
