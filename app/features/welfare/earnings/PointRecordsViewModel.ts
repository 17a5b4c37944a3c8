import { PointRecordModel } from '../../../../shared/records/welfare'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ObservableList } from '../../../core/ObservableList'
import { apiGet } from '../../../net/apiRequest'

export class PointRecordsViewModel extends BaseViewModel {
  readonly records = new ObservableList<PointRecordModel>()

  override initViewModel(): void {
    this.watchObservables([this.records])
    void this.loadPointRecords()
  }

  async loadPointRecords(): Promise<void> {
    const { dataOnSuccess: records } = await apiGet<unknown>('/api/point/records', PointRecordModel)
    if (Array.isArray(records)) this.records.replaceObservableList(records)
  }
}
