import type { DailyFlowGroupModel } from '../../../shared/records/bill'

/** Says why some of the bills that were found aren't picked. */
export function bookedHint(days: readonly DailyFlowGroupModel[]): string {
  const count = days.flatMap(({ list }) => list ?? []).filter(({ in_book }) => in_book).length
  return count > 0 ? `其中${count}笔账本里已有，默认不导入` : ''
}
