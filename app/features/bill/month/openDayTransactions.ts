import type { FlowType } from '../../../../shared/records/bill'
import { appRouter } from '../../../core/router'

/** The month of that day, as the page that lists it day by day. */
export function openDayTransactions(date: string, flowType: FlowType): Promise<void> {
  return appRouter().push('/bill/transcation', { date, flowType: flowType.value })
}
