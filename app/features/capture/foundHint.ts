import { groupBy } from '../../../shared/groupBy'
import type { DailyFlowGroupModel } from '../../../shared/records/bill'
import { reasonAgainst } from './CheckedBills'

/** Says why some of the bills that were found aren't picked, and what else was found that makes no bill. */
export function foundHint(days: readonly DailyFlowGroupModel[], leftOut: readonly string[]): string {
  const bills = days.flatMap(({ list }) => list ?? [])
  const reasons = bills.map(reasonAgainst).filter(Boolean)
  const counts = Array.from(
    groupBy(reasons, (reason) => reason),
    ([reason, some]) => `${some.length}笔${reason}`,
  )
  const unpicked = counts.length > 0 && `其中${counts.join('、')}，默认不导入`
  return [unpicked, leftOut.length > 0 && `没有导入：${leftOut.join('、')}`].filter(Boolean).join('。')
}
