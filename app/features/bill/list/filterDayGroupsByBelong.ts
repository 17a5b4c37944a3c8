import { BelongType, type DailyFlowGroupModel, FlowType } from '../../../../shared/records/bill'
import { ownerFilter } from '../billBelongType'

/** The month's days for one owner tab. Their totals count only the bills that are kept. */
export function filterDayGroupsByBelong(
  days: readonly DailyFlowGroupModel[],
  belong: BelongType,
): DailyFlowGroupModel[] {
  if (belong === BelongType.all) return days.filter((day) => day.list?.length)
  const isKept = ownerFilter(belong)
  return days
    .map((day) => {
      const list = (day.list ?? []).filter(isKept)
      const sum = ({ value }: FlowType) =>
        list.reduce((total, bill) => total + (bill.flow_type === value ? bill.amount : 0), 0)
      return {
        ...day,
        list,
        income: sum(FlowType.income),
        expense: sum(FlowType.expense),
        store: sum(FlowType.store),
      }
    })
    .filter((day) => day.list.length > 0)
}
