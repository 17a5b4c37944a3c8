import { enumeration, type MemberOf } from '../enumeration'
import { lenient, listOf, record, type ValueOf } from '../record'

export const BillTimerMethodType = enumeration('BillTimerMethodType', {
  daily: { label: '每天', value: 'daily' },
  weekly: { label: '每周', value: 'weekly' },
  monthly: { label: '每月', value: 'monthly' },
})
export type BillTimerMethodType = MemberOf<typeof BillTimerMethodType>

export const DialyItems = enumeration('DialyItems', {
  daily: { label: '每天', value: 'daily_every' },
  weekday: { label: '工作日', value: 'daily_workday' },
  weekend: { label: '周末', value: 'daily_weekend' },
})
export type DialyItems = MemberOf<typeof DialyItems>

export const WeeklyItems = enumeration('WeeklyItems', {
  monday: { label: '周一', number: 1 },
  tuesday: { label: '周二', number: 2 },
  wednesday: { label: '周三', number: 3 },
  thursday: { label: '周四', number: 4 },
  friday: { label: '周五', number: 5 },
  saturday: { label: '周六', number: 6 },
  sunday: { label: '周日', number: 0 },
})
export type WeeklyItems = MemberOf<typeof WeeklyItems>

/** The period of a monthly rule for each month's last day. */
export const monthEnd = 'monthly_end'

/** A rule that books a bill again and again. */
export const ScheduledBillModel = record({
  id: lenient.optionalInt,
  /** The user whose bills it books; none for shared ones. */
  amount_user: lenient.optionalInt,
  /** cents */
  amount: lenient.optionalInt,
  amount_type: lenient.optionalText,
  amount_type_id: lenient.optionalInt,
  amount_type_icon: lenient.optionalText,
  /** The last day, empty when there is none. */
  end_time: lenient.optionalText,
  flow_type: lenient.optionalText,
  forever: lenient.optionalFlag,
  /** The value of a `BillTimerMethodType`. */
  method: lenient.optionalText,
  /** Daily: the value of a `DialyItems`; weekly: the number of a `WeeklyItems`; monthly: a day or `monthEnd`. */
  period: lenient.optionalText,
  remark: lenient.optionalText,
  start_time: lenient.optionalText,
  asset_name: lenient.optionalText,
  asset_id: lenient.optionalInt,
})
export type ScheduledBillModel = ValueOf<typeof ScheduledBillModel>

export const ScheduledBillListReply = record({
  in_progress: listOf(ScheduledBillModel),
  finished: listOf(ScheduledBillModel),
  has_next: lenient.flag,
})
export type ScheduledBillListReply = ValueOf<typeof ScheduledBillListReply>
