import { enumeration, type MemberOf } from '../enumeration'
import { lenient, listOf, memberOr, objectOf, partOf, record, type ValueOf } from '../record'

// Cash is cents, coins are hundredths of a coin.

const rows: typeof listOf = (type) => listOf(type, { refuseOther: true })

/** What earns coins or cash. */
export const WelfareTaskModel = record({
  id: lenient.int,
  type: lenient.text,
  title: lenient.text,
  tag: lenient.text,
  /** How often it was done, and how often it can be. */
  current: lenient.int,
  target: lenient.int,
  status: lenient.int,
  /** The page that its button opens. */
  route: lenient.text,
  sub_title: lenient.text,
})
export type WelfareTaskModel = ValueOf<typeof WelfareTaskModel>

export const CheckInDayModel = record({
  cash: lenient.int,
  coins: lenient.int,
  /** Its number in the period. */
  day: lenient.int,
  tag: lenient.text,
  status: lenient.int,
  is_today: lenient.flag,
})
export type CheckInDayModel = ValueOf<typeof CheckInDayModel>

export const CheckInCalendarModel = record({
  start_date: lenient.text,
  end_date: lenient.text,
  list: rows(CheckInDayModel),
})
export type CheckInCalendarModel = ValueOf<typeof CheckInCalendarModel>

/** What somebody has, and how to earn more. */
export const WelfareHomeModel = record({
  cash: lenient.int,
  coins: lenient.int,
  tasks: rows(WelfareTaskModel),
  check_in: objectOf(CheckInCalendarModel),
})
export type WelfareHomeModel = ValueOf<typeof WelfareHomeModel>

/** What another user has got. */
export const WithdrawCaseModel = record({
  avatar: lenient.text,
  content: lenient.text,
  nickname: lenient.text,
})
export type WithdrawCaseModel = ValueOf<typeof WithdrawCaseModel>

/** What brings a bigger share of the cash pool. */
export const NextType = enumeration('NextType', { task: { value: 'task' }, rank: { value: 'rank' } })
export type NextType = MemberOf<typeof NextType>

/** A place in the cash pool. */
export const CashPoolRankModel = record({
  amount: lenient.int,
  is_self: lenient.flag,
  nickname: lenient.text,
  rank: lenient.int,
  user_id: lenient.int,
})
export type CashPoolRankModel = ValueOf<typeof CashPoolRankModel>

/** The present period of the cash pool that all share. */
export const CashPoolRankingModel = record({
  /** 0 while no period runs. */
  id: lenient.int,
  /** Seconds until it ends. */
  countdown: lenient.int,
  total: lenient.int,
  self_amount: lenient.int,
  self_rank: lenient.int,
  next_amount: lenient.int,
  next_type: memberOr<NextType>(NextType.members, NextType.task),
  /** The tasks that the user has done in it. */
  view_count: lenient.int,
  ranks: rows(CashPoolRankModel),
  latest_cases: rows(WithdrawCaseModel),
})
export type CashPoolRankingModel = ValueOf<typeof CashPoolRankingModel>

/** The welfare centre. */
export const WelfareHomeV2Model = record(
  {
    cash: lenient.int,
    /** With what was withdrawn. */
    total_cash: lenient.int,
    coins: lenient.int,
    tasks: rows(WelfareTaskModel),
    cash_pool: partOf(CashPoolRankingModel),
  },
  { written: ['cash', 'total_cash', 'coins', 'tasks'] },
)
export type WelfareHomeV2Model = ValueOf<typeof WelfareHomeV2Model>

/** A finished period of the cash pool. */
export const CashPoolRecordModel = record({
  avg_cash: lenient.int,
  start_date: lenient.text,
  end_date: lenient.text,
  most_cash: lenient.int,
  pool_id: lenient.int,
  self_cash: lenient.int,
  total_cash: lenient.int,
})
export type CashPoolRecordModel = ValueOf<typeof CashPoolRecordModel>

export const CashPoolHistoryModel = record({ list: rows(CashPoolRecordModel) })
export type CashPoolHistoryModel = ValueOf<typeof CashPoolHistoryModel>

/** What somebody has earned, or spent with a minus. */
export const EarningRecordModel = record({ title: lenient.text, amount: lenient.int, date: lenient.text })
export type EarningRecordModel = ValueOf<typeof EarningRecordModel>

export const EarningRecordsModel = record({
  cash_records: rows(EarningRecordModel),
  coin_records: rows(EarningRecordModel),
})
export type EarningRecordsModel = ValueOf<typeof EarningRecordsModel>

/** What a task has just brought. */
export const EarningItemModel = record({
  amount: lenient.int,
  earning_type: lenient.text,
  tag: lenient.text,
  is_finished: lenient.flag,
})
export type EarningItemModel = ValueOf<typeof EarningItemModel>

/** Where withdrawn cash goes; empty while no account is bound. */
export const RewardAuthModel = record({ alipay_phone_number: lenient.text })
export type RewardAuthModel = ValueOf<typeof RewardAuthModel>

export const WithdrawChoiceModel = record({
  /** Negative for everything. */
  amount: lenient.int,
  tag: lenient.text,
  text: lenient.text,
})
export type WithdrawChoiceModel = ValueOf<typeof WithdrawChoiceModel>

export const WithdrawOptionsModel = record({
  choices: rows(WithdrawChoiceModel),
  cases: rows(WithdrawCaseModel),
})
export type WithdrawOptionsModel = ValueOf<typeof WithdrawOptionsModel>

/** A change of the points. */
export const PointRecordModel = record({ datetime: lenient.text, point: lenient.int, reason: lenient.text })
export type PointRecordModel = ValueOf<typeof PointRecordModel>
