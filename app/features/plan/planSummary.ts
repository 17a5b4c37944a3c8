import { daysBetween, dottedDay } from '../../../shared/dates'
import { countPlanPeriods } from '../../../shared/planPeriods'
import { fixedSaveTypes, SaveType, type SavingsPlanModel } from '../../../shared/records/plan'
import { amountText, formatCompactAmount } from '../../core/amounts'

/** What it is, and how much or how. */
export type PlanFact = readonly [label: string, value: string]

/** "2026.12.30-2027.12.29" */
export const planDateRangeText = ({ start_time, end_time }: SavingsPlanModel) =>
  `${dottedDay(start_time)}-${dottedDay(end_time)}`

/** "365" from one New Year's Day to the next; nothing while one of its days is missing. */
export function planDurationDaysText({ start_time, end_time }: SavingsPlanModel): string {
  return start_time && end_time && String(daysBetween(start_time, end_time) || 0)
}

/** "/10000.00", behind what has been saved of it. */
export function planTargetText({ target }: SavingsPlanModel): string {
  return formatCompactAmount(target / 100, { symbol: '/' })
}

const fixedWays = new Map<SaveType, string>([
  [SaveType.daily, '两人每日定存'],
  [SaveType.weekly, '两人每周定存'],
  [SaveType.monthly, '两人每月定存'],
])

/** "两人每日定存¥13.70": what each of the two puts aside. */
export function planWayDescription(plan: SavingsPlanModel): string {
  const { method, target } = plan
  const way = fixedWays.get(method)
  if (way) return `${way}${amountText(target / 2 / countPlanPeriods(plan))}`
  return method === SaveType.unknown ? '' : `情侣存钱计划-${method.label}`
}

export function planSummaryRows(plan: SavingsPlanModel): PlanFact[] {
  const { method, target } = plan
  if (method === SaveType.unknown) return []
  const isFree = method === SaveType.daily_free
  const isFixed = fixedSaveTypes.includes(method)
  return [
    [isFree ? '计划共同目标金额' : isFixed ? '存钱目标' : '计划两人共同存入', amountText(target)],
    [isFree ? '存钱方式：' : '存钱方式', planWayDescription(plan)],
  ]
}
