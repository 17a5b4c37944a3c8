import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { isJsonObject, jsonMapOf, readJsonList, readJsonString } from '../../../../shared/json'
import { type Field, lenient, record, type ValueOf } from '../../../../shared/record'

/** What has become of a submission. */
export const ReviewStatus = enumeration('ReviewStatus', {
  pending: { numbers: [3, 7], label: '审核中', color: '#666666', action: '' },
  failed: { numbers: [2], label: '审核失败', color: '#E26955', action: '查看原因 >' },
  success: { numbers: [1, 6], label: '审核成功', color: '#68BF4D', action: '扫码添加客服 >' },
})
export type ReviewStatus = MemberOf<typeof ReviewStatus>

const status: Field<ReviewStatus> = {
  read: (json, key) =>
    ReviewStatus.members.find(({ numbers }) => numbers.some((number) => number === json[key])) ??
    ReviewStatus.pending,
  write: ({ numbers }) => numbers[0],
}

/** What somebody has sent in for an activity. */
export const ActivityCommitRecord = record({
  /** Web pages call it "title". */
  name: { ...lenient.text, read: (json, key) => readJsonString(json, 'title') || readJsonString(json, key) },
  created_at: lenient.text,
  status,
  link: lenient.text,
  qr_code: lenient.text,
  refuse_reason: lenient.text,
})
export type ActivityCommitRecord = ValueOf<typeof ActivityCommitRecord>

/** As a page is given them. */
export function activityRecordsIn(extra: unknown): ActivityCommitRecord[] {
  return readJsonList(jsonMapOf(extra), 'dataList').filter(isJsonObject).map(ActivityCommitRecord.fromJson)
}
