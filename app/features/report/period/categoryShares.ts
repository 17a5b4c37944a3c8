import { groupBy } from '../../../../shared/groupBy'
import { FlowType } from '../../../../shared/records/bill'
import type { ReportEntryModel } from '../../../../shared/records/report'

/** What a category came to, or a savings plan. */
export interface CategoryShareGroup {
  groupName: string
  groupIcon: string
  groupColour: string
  billCount: number
  /** Cents. */
  groupAmount: number
}

export interface CategoryShareModel {
  totalAmount: number
  /** The largest first. */
  sortedGroups: CategoryShareGroup[]
  /** The same, with the small ones as one. */
  chartSlices: CategoryShareGroup[]
}

const moreColour = '#CDCDCD'
/** By rank; plans have no colour of their own. */
const planShareColours = ['#FFD32F', '#FBDE73', '#FFEAA2', '#FFF8D7']
const mostCategories = 10

const sum = <Item>(items: readonly Item[], numberOf: (item: Item) => number | null) =>
  items.reduce((total, item) => total + (numberOf(item) ?? 0), 0)

function groupShareEntries(entries: readonly ReportEntryModel[], type: FlowType): CategoryShareGroup[] {
  const nameOf = (entry: ReportEntryModel) =>
    (type === FlowType.store ? entry.plan_name : entry.amount_type) ?? ''
  return [...groupBy(entries, nameOf)]
    .map(([groupName, list]) => ({
      groupName,
      groupIcon: list.find((entry) => entry.amount_type_icon)?.amount_type_icon ?? '',
      groupColour: `#${list[0]?.amount_type_color ?? 'FBDE73'}`,
      billCount: sum(list, (entry) => entry.amount_type_count),
      groupAmount: sum(list, (entry) => entry.amount),
    }))
    .sort((one, other) => other.groupAmount - one.groupAmount)
}

export function buildCategoryShareModel(
  entries: readonly ReportEntryModel[],
  type: FlowType,
): CategoryShareModel {
  const isStore = type === FlowType.store
  const groups = groupShareEntries(entries, type)
  const sortedGroups = isStore
    ? groups.map((group, rank) => ({ ...group, groupColour: planShareColours[rank] ?? moreColour }))
    : groups
  const mostSlices = isStore ? planShareColours.length : mostCategories
  return {
    totalAmount: sum(groups, (group) => group.groupAmount),
    sortedGroups,
    chartSlices: [...sortedGroups.slice(0, mostSlices), ...asOne(sortedGroups.slice(mostSlices))],
  }
}

function asOne(groups: CategoryShareGroup[]): CategoryShareGroup[] {
  if (groups.length === 0) return []
  const billCount = sum(groups, (group) => group.billCount)
  const groupAmount = sum(groups, (group) => group.groupAmount)
  return [{ groupName: '更多', groupIcon: '', groupColour: moreColour, billCount, groupAmount }]
}
