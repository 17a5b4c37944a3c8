import { lenient, listOf, record, required, type ValueOf } from '../record'
import { BillFlowModel, billFields, FlowCommentModel, FlowReactionModel, type FlowType } from './bill'
import type { CalenderType } from './billChoices'

/** What one owner, or all, earned, spent and saved: see `statisticKeys`. Amounts are cents, changes are percent. */
export const ReportStatisticsSet = record({
  all: lenient.map,
  both: lenient.map,
  self: lenient.map,
  ta: lenient.map,
})
export type ReportStatisticsSet = ValueOf<typeof ReportStatisticsSet>
export type ReportStatistics = ReportStatisticsSet['all']

const periodWords = { week: 'weekly', month: 'monthly', year: 'yearly' }

/** Under which names the amounts of a period stand. A change has the same name with "_change" behind it. */
export function statisticKeys({ value }: CalenderType, { value: flow }: Pick<FlowType, 'value'>) {
  const period = periodWords[value]
  return {
    total: `total_${period}_${flow}`,
    dailyAverage: `${period}_daily_avg_${flow}`,
    /** Only of a year. */
    monthlyAverage: `${period}_monthly_avg_${flow}`,
    today: `today_${flow}`,
  }
}

/** What one owner had in one category or savings plan, on a day or in a month. */
export const ReportEntryModel = record({
  id: lenient.id,
  amount: lenient.optionalInt,
  /** None for what belongs to both. */
  amount_user: lenient.optionalInt,
  flow_type: lenient.optionalText,
  amount_type: lenient.optionalText,
  amount_type_id: lenient.optionalInt,
  amount_type_icon: lenient.optionalText,
  /** Six hexadecimal digits. */
  amount_type_color: lenient.optionalText,
  date: lenient.optionalText,
  flow_time: lenient.optionalText,
  month: lenient.optionalInt,
  /** How many bills are behind the amount. */
  amount_type_count: lenient.optionalInt,
  plan_name: lenient.optionalText,
  comments: listOf(FlowCommentModel),
  reactions: listOf(FlowReactionModel),
})
export type ReportEntryModel = ValueOf<typeof ReportEntryModel>

export const ReportFormsModel = record({ trend: listOf(ReportEntryModel) })
export type ReportFormsModel = ValueOf<typeof ReportFormsModel>

const { status: _, ...ranked } = billFields({
  int: lenient.optionalInt,
  optionalInt: lenient.optionalInt,
  text: lenient.optionalText,
  flag: lenient.optionalFlag,
})

/** A bill of the ranking; `rankedBill` makes it one as the lists show it. */
const ReportFlowEntry = record({ ...ranked, asset_icon: lenient.text })

export const rankedBill = (entry: ValueOf<typeof ReportFlowEntry>): BillFlowModel =>
  BillFlowModel.fromJson(ReportFlowEntry.toJson(entry))

/** A page of the bills of a period, the largest first. The counts are those of the whole period. */
export const ReportFlowListModel = record({
  list: required(listOf(ReportFlowEntry)),
  total: required(lenient.int),
  expense_total: lenient.int,
  both_expense_total: lenient.int,
  self_expense_total: lenient.int,
  ta_expense_total: lenient.int,
  income_total: lenient.int,
  both_income_total: lenient.int,
  self_income_total: lenient.int,
  ta_income_total: lenient.int,
})
export type ReportFlowListModel = ValueOf<typeof ReportFlowListModel>
