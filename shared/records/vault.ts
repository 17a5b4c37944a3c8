import { enumeration, type MemberOf } from '../enumeration'
import {
  type Field,
  lenient,
  listOf,
  objectOf,
  optionalListOf,
  type RecordType,
  record,
  required,
  strict,
  type ValueOf,
} from '../record'

// Amounts are cents.

export const VaultPermission = enumeration('VaultPermission', { personal: { number: 1, label: '个人金库' } })
export type VaultPermission = MemberOf<typeof VaultPermission>

/** How often an automatic plan saves, and how many savings that makes. */
export const VaultPlayWay = enumeration('VaultPlayWay', {
  daily: { label: '每天攒', value: 'DAILY', year: 365, halfYear: 180, quarter: 90, week: 7, month: 30 },
  week: { label: '每周攒', value: 'WEEKLY', year: 52, halfYear: 26, quarter: 13, week: 1, month: 4 },
  month: { label: '每月攒', value: 'MONTHLY', year: 12, halfYear: 6, quarter: 3, week: 0, month: 1 },
})
export type VaultPlayWay = MemberOf<typeof VaultPlayWay>

/** How long an automatic plan runs. */
export const VaultPlayPeriod = enumeration('VaultPlayPeriod', {
  threeDays: { label: '' },
  always: { label: '一直攒' },
  week: { label: '一周' },
  month: { label: '一个月' },
  year: { label: '一年' },
  halfYear: { label: '半年' },
  quarter: { label: '一季度' },
})
export type VaultPlayPeriod = MemberOf<typeof VaultPlayPeriod>

export const VaultModel = record({
  id: lenient.int,
  name: lenient.text,
  cover: lenient.text,
  balance: lenient.int,
  /** Its owner. */
  user_id: lenient.int,
})
export type VaultModel = ValueOf<typeof VaultModel>

const number: Field<number> = required(strict.int)
const text: Field<string> = required(strict.optionalText)

/** A plan that saves by itself. One that isn't whole is refused. */
export const VaultPlanModel = record(
  {
    /** Of one saving. */
    amount: number,
    /** The value of a `VaultPlayWay`. */
    calendar_type: text,
    current: number,
    id: number,
    name: text,
    plan_status: number,
    /** How many savings it runs for; -1 for ever. */
    plan_times: number,
  },
  { checked: { plan_type: number, user_id: number } },
)
export type VaultPlanModel = ValueOf<typeof VaultPlanModel>

/** None without the key; what is no object is refused. */
function optionalPart<Value>(type: RecordType<Value>): Field<Value | null> {
  const part = objectOf(type)
  return {
    read: (json, key) => ((json[key] ?? null) === null ? null : part.read(json, key)),
    write: (value) => value && part.write(value),
  }
}

/** The automatic plan that has ended last. */
export const LatestVaultPlanModel = record({ plan: optionalPart(VaultPlanModel), vault_id: lenient.int })
export type LatestVaultPlanModel = ValueOf<typeof LatestVaultPlanModel>

export const VaultListModel = record({
  list: optionalListOf(VaultModel),
  /** The vault touched last. */
  latest_id: lenient.int,
  latest_finished_plan: optionalPart(LatestVaultPlanModel),
})
export type VaultListModel = ValueOf<typeof VaultListModel>

export const VaultDetailModel = record({
  balance: lenient.int,
  user_id: lenient.int,
  cover: lenient.text,
  /** What is wrong with the vault at the moment. */
  error_msg: strict.optionalText,
  name: lenient.text,
  plan_list: listOf(VaultPlanModel),
})
export type VaultDetailModel = ValueOf<typeof VaultDetailModel>

/** What became of something that was confirmed, or not, in the payment app. */
export const VaultOpenStatusModel = record({ status: lenient.int, error_msg: lenient.text })
export type VaultOpenStatusModel = ValueOf<typeof VaultOpenStatusModel>

export const VaultRecordModel = record({ amount: lenient.int, date: lenient.text, title: lenient.text })
export type VaultRecordModel = ValueOf<typeof VaultRecordModel>

export const VaultRecordListModel = record({ list: optionalListOf(VaultRecordModel) })
export type VaultRecordListModel = ValueOf<typeof VaultRecordListModel>
