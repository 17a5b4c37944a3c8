import { enumeration, type MemberOf } from '../enumeration'
import { type Field, lenient, listOf, memberOr, record, type ValueOf } from '../record'

/** A day of the challenge, by the number that stands for it: everything is done, and the person has collected it. */
export const CheckInStatus = enumeration('CheckInStatus', { uncompleted: {}, completed: {}, received: {} })
export type CheckInStatus = MemberOf<typeof CheckInStatus>

export const CheckInTaskStatus = enumeration('CheckInTaskStatus', { uncompleted: {}, completed: {} })
export type CheckInTaskStatus = MemberOf<typeof CheckInTaskStatus>

/** What a day asks for, with the words of its button. */
export const CheckInTaskType = enumeration('CheckInTaskType', {
  checkIn: { value: 'check_in', label: '去签到' },
  account: { value: 'account', label: '去记账' },
  watch: { value: 'watch', label: '去观看' },
  createVault: { value: 'create_vault', label: '去创建' },
  createVaultPlan: { value: 'create_vault_plan', label: '去创建' },
  store: { value: 'store', label: '去攒入' },
})
export type CheckInTaskType = MemberOf<typeof CheckInTaskType>

/** A member by its place, and a certain one for any other number. */
function numbered<Type extends { position: number }>(members: readonly Type[], other: Type): Field<Type> {
  return {
    read: (json, key) => members.find(({ position }) => position === json[key]) ?? other,
    write: ({ position }) => position,
  }
}

export const CheckInRecordModel = record({
  status: numbered<CheckInStatus>(CheckInStatus.members, CheckInStatus.uncompleted),
  /** The videos that were watched to make up for the day. */
  viewed_count: lenient.int,
})
export type CheckInRecordModel = ValueOf<typeof CheckInRecordModel>

export const ChallengeTaskModel = record({
  status: numbered<CheckInTaskStatus>(CheckInTaskStatus.members, CheckInTaskStatus.uncompleted),
  title: lenient.text,
  remark: lenient.text,
  task_type: memberOr<CheckInTaskType>(CheckInTaskType.members, CheckInTaskType.checkIn),
})
export type ChallengeTaskModel = ValueOf<typeof ChallengeTaskModel>

/** A year of keeping the book every day, with a reward at its end. */
export const HabitChallengeModel = record({
  id: lenient.int,
  /** The days that are done. */
  check_in_times: lenient.int,
  /** That of today; the first day is 1. */
  current_number: lenient.int,
  start_date: lenient.text,
  end_date: lenient.text,
  make_up_times: lenient.int,
  remain_days: lenient.int,
  /** cents */
  reward: lenient.int,
  total_days: lenient.int,
  /** Day by day. */
  check_in_records: listOf(CheckInRecordModel),
  /** Those of today. */
  tasks: listOf(ChallengeTaskModel),
})
export type HabitChallengeModel = ValueOf<typeof HabitChallengeModel>
