import { PointRecordModel } from '../../../../shared/records/welfare'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { ObservableList } from '../../../core/ObservableList'
import { apiGetList } from '../../../net/apiRequest'
import { BookFollower } from '../../book/BookFollower'

export class PointRecordsViewModel extends BaseViewModel {
  readonly records = new ObservableList<PointRecordModel>()
  private readonly history = new BookFollower<PointRecordModel[]>({
    ask: (options) => apiGetList('/api/point/records', PointRecordModel, options),
    show: (records) => this.records.replaceObservableList(records),
    forget: null,
    followsBills: false,
  })
  readonly loadState = this.history.loadState

  override initViewModel(): void {
    this.watchObservables([this.records, this.loadState])
    this.keep(this.history.follow())
  }

  loadPointRecords(): Promise<boolean> {
    return this.history.load({ isAsked: true })
  }
}
