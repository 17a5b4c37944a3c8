import { CashPoolHistoryModel, type CashPoolRecordModel } from '../../../../shared/records/welfare'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'

/** The periods of the cash pool that are over. */
export class CashPoolHistoryViewModel extends BaseViewModel {
  readonly records = new Observable<readonly CashPoolRecordModel[]>([])

  override initViewModel(): void {
    this.watchObservables([this.records])
    trackEvent('earn_past_show')
    void this.loadRecords()
  }

  private async loadRecords(): Promise<void> {
    const reply = await whileLoading(() => apiGet('/api/reward/v2/cash/records', CashPoolHistoryModel))
    this.records.value = reply.dataOnSuccess?.list ?? []
  }
}
