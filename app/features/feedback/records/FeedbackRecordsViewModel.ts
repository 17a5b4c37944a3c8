import type { FeedbackRecordModel } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { clearFeedbackReplyRemind } from '../replyRemind'
import { loadFeedbackRecords } from '../sopRequests'

export class FeedbackRecordsViewModel extends BaseViewModel {
  readonly records = new Observable<readonly FeedbackRecordModel[]>([])
  readonly loadState = new Observable<NetLoadState>('loading')

  override initViewModel(): void {
    this.watchObservables([this.records, this.loadState])
    clearFeedbackReplyRemind()
    void this.load()
  }

  async load(): Promise<void> {
    this.loadState.value = 'loading'
    const { isSuccess, data } = await loadFeedbackRecords()
    this.records.value = data ?? []
    this.loadState.value = isSuccess ? 'done' : 'error'
  }
}
