import type { FeedbackRecordModel } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { BookFollower } from '../../book/BookFollower'
import { clearFeedbackReplyRemind } from '../replyRemind'
import { loadFeedbackRecords } from '../sopRequests'

export class FeedbackRecordsViewModel extends BaseViewModel {
  readonly records = new Observable<readonly FeedbackRecordModel[]>([])
  private readonly sent = new BookFollower<FeedbackRecordModel[]>({
    ask: loadFeedbackRecords,
    show: (records) => {
      this.records.value = records
    },
    forget: null,
    followsBills: false,
  })
  readonly loadState = this.sent.loadState

  override initViewModel(): void {
    this.watchObservables([this.records, this.loadState])
    clearFeedbackReplyRemind()
    this.keep(this.sent.follow())
  }

  load(): Promise<boolean> {
    return this.sent.load({ isAsked: true })
  }
}
