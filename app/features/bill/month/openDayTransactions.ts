import { isJsonObject } from '../../../../shared/json'
import type { FlowType, MonthSummaryModel } from '../../../../shared/records/bill'
import { appRouter } from '../../../core/router'

interface Given {
  /** The month as whoever opens the page shows it. */
  summary: MonthSummaryModel
}

/** The month of that day, as the page that lists it day by day. With its bills given they show at once. */
export function openDayTransactions(date: string, flowType: FlowType, given?: Given): Promise<void> {
  return appRouter().push('/bill/transcation', { date, flowType: flowType.value, ...given })
}

export const isMonthGiven = (extra: unknown): extra is Given =>
  isJsonObject(extra) && isJsonObject(extra.summary)
