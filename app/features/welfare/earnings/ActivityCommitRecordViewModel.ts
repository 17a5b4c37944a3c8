import { BaseViewModel } from '../../../core/BaseViewModel'
import { type ActivityCommitRecord, ReviewStatus } from './ActivityCommitRecord'
import { showContactCode, showRefusal } from './activityDialogs'

export class ActivityCommitRecordViewModel extends BaseViewModel {
  constructor(readonly records: readonly ActivityCommitRecord[]) {
    super()
  }

  /** What a tap on the record does; nothing while there is no more to say. */
  actionOf(record: ActivityCommitRecord): (() => void) | undefined {
    if (record.status === ReviewStatus.failed) return () => showRefusal(record)
    if (record.status === ReviewStatus.success && record.qr_code) return () => showContactCode(record)
    return undefined
  }
}
