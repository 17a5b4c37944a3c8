import type { HistorySelectRangeType } from '../../../../shared/records/billChoices'

/** Other bills of the shown pairing were chosen. */
export class HistoryRangeSelectedEvent {
  constructor(readonly range: HistorySelectRangeType) {}
}
