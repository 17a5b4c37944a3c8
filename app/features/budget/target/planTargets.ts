import type { BookMonth } from '../../../../shared/months'
import { formatPlaceholders } from '../../../../shared/placeholders'
import { FlowType } from '../../../../shared/records/bill'
import { appEventBus } from '../../../core/AppEventBus'
import { centsOfYuan } from '../../../core/amounts'
import { trackCmgoEvent } from '../../../core/analytics'
import type { Observable } from '../../../core/Observable'
import { requestPatch } from '../../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { BillChangeEvent } from '../../bill/events'

/** What two people plan for a month. */
export const plannedTypes = [FlowType.expense, FlowType.income, FlowType.store] as const
export type PlannedType = (typeof plannedTypes)[number]

/** What they save is the sum of their savings plans; the rest is one figure for both together. */
export type AmountType = Exclude<PlannedType, typeof FlowType.store>

/** What the page shows of the month has the new target as soon as the server has it. False when it hasn't. */
export async function savePlanTarget<Shown extends object | null>(
  flowType: AmountType,
  yuan: number,
  { year, month }: BookMonth,
  shown: Observable<Shown>,
): Promise<boolean> {
  const path = formatPlaceholders('/api/targets/%1', [flowType.value])
  const target_amount = centsOfYuan(yuan)
  const old = shown.valueOrNull
  const reply = await runWithDelayedLoading(briefWait, () =>
    requestPatch(path, { target_amount, year, month }),
  )
  if (!reply.isSuccess) return false
  trackCmgoEvent('Plan.Create.SUC', { type: flowType.label })
  if (old && shown.valueOrNull === old) shown.value = { ...old, [`${flowType.value}_target`]: target_amount }
  // Pages that show the month's bills compare them with it.
  appEventBus().fireEvent(new BillChangeEvent())
  return true
}

/** "45.50", "153": how much of the target is reached, in percent. */
export function targetPercentText({ counted, target }: { counted: number; target: number }): string {
  if (target < 1) return '0'
  const percent = (counted / target) * 100
  return percent.toFixed(percent < 100 ? 2 : 0)
}
