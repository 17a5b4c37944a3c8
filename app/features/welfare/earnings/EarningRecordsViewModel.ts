import { type EarningRecordModel, EarningRecordsModel } from '../../../../shared/records/welfare'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ValueNotifier } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { apiGet } from '../../../net/apiRequest'
import { showExplanation } from '../showExplanation'
import { type EarningHistoryTabType, earningTabTypeFromName } from './earnings'

/** What somebody has earned and spent in the last 30 days. */
export class EarningRecordsViewModel extends BaseViewModel {
  readonly tab: ValueNotifier<EarningHistoryTabType>
  readonly coinRecords = new ObservableList<EarningRecordModel>()
  readonly cashRecords = new ObservableList<EarningRecordModel>()

  constructor({ tabType }: { tabType?: unknown }) {
    super()
    this.tab = new ValueNotifier(earningTabTypeFromName(tabType))
  }

  override initViewModel(): void {
    this.watchObservables([this.coinRecords, this.cashRecords])
    void this.loadEarningHistory()
  }

  async loadEarningHistory(): Promise<void> {
    const { dataOnSuccess: history } = await apiGet('/api/reward/earning/history', EarningRecordsModel)
    if (!history) return
    this.coinRecords.replaceObservableList(history.coin_records)
    this.cashRecords.replaceObservableList(history.cash_records)
  }

  explainEarnings(): void {
    showExplanation('收益说明', getOnlineConfig('earning_description', ''))
  }
}
