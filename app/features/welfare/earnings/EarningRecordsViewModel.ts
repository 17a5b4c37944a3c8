import { type EarningRecordModel, EarningRecordsModel } from '../../../../shared/records/welfare'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ValueNotifier } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { apiGet } from '../../../net/apiRequest'
import { BookFollower } from '../../book/BookFollower'
import { showExplanation } from '../showExplanation'
import { EarningHistoryTabType, earningTabTypeFromName } from './earnings'

/** ms for which the page shows its first tab, before it turns to the one that was asked for. */
const firstLook = 50

/** What somebody has earned and spent in the last 30 days. */
export class EarningRecordsViewModel extends BaseViewModel {
  readonly tab = new ValueNotifier<EarningHistoryTabType>(EarningHistoryTabType.coin)
  readonly coinRecords = new ObservableList<EarningRecordModel>()
  readonly cashRecords = new ObservableList<EarningRecordModel>()
  private readonly history = new BookFollower<EarningRecordsModel>({
    ask: (options) => apiGet('/api/reward/earning/history', EarningRecordsModel, undefined, options),
    show: ({ coin_records, cash_records }) => {
      this.coinRecords.replaceObservableList(coin_records)
      this.cashRecords.replaceObservableList(cash_records)
    },
    forget: null,
    followsBills: false,
  })
  readonly loadState = this.history.loadState

  constructor(private readonly asked: { tabType?: unknown }) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.coinRecords, this.cashRecords, this.loadState])
    const turning = setTimeout(() => {
      this.tab.value = earningTabTypeFromName(this.asked.tabType)
    }, firstLook)
    this.keep(this.history.follow(), () => clearTimeout(turning))
  }

  loadEarningHistory(): Promise<boolean> {
    return this.history.load({ isAsked: true })
  }

  explainEarnings(): void {
    showExplanation('收益说明', getOnlineConfig('earning_description', ''))
  }
}
