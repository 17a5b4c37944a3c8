import { CashPoolHistoryModel, type CashPoolRecordModel } from '../../../../shared/records/welfare'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileOpening } from '../../../ui/loading'
import { BookFollower } from '../../book/BookFollower'

/** The periods of the cash pool that are over. */
export class CashPoolHistoryViewModel extends BaseViewModel {
  readonly records = new Observable<readonly CashPoolRecordModel[]>([])
  private readonly history = new BookFollower<CashPoolHistoryModel>({
    ask: (options) => {
      const ask = () => apiGet('/api/reward/v2/cash/records', CashPoolHistoryModel, undefined, options)
      return this.loadState.value === 'loading' ? whileOpening(ask) : ask()
    },
    show: ({ list }) => {
      this.records.value = list
    },
    forget: null,
    followsBills: false,
  })
  readonly loadState: Observable<NetLoadState> = this.history.loadState

  override initViewModel(): void {
    this.watchObservables([this.records, this.loadState])
    trackEvent('earn_past_show')
    this.keep(this.history.follow())
  }

  retry(): Promise<boolean> {
    return this.history.load({ isAsked: true })
  }
}
