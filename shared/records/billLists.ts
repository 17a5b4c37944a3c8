import { dayPattern, formatDate, minutePattern, parseLocalDateTime } from '../dates'
import {
  type Field,
  listOf,
  objectOf,
  optionalListOf,
  type RecordType,
  record,
  required,
  strict,
  type ValueOf,
} from '../record'
import { BillFlowModel, billFields, DailyFlowGroupModel } from './bill'

/** The days of a period with their bills. */
export const DailyFlowGroupListModel = record({ list: listOf(DailyFlowGroupModel) })
export type DailyFlowGroupListModel = ValueOf<typeof DailyFlowGroupListModel>

/** The bills of one day. */
export const BillFlowListModel = record({ list: listOf(BillFlowModel) })
export type BillFlowListModel = ValueOf<typeof BillFlowListModel>

/** A moment that arrives under another key and is kept as the text that is shown; empty when it can't be read. */
function shownMoment(key: string, text: Field<string>, pattern: string): Field<string> {
  return {
    read(json) {
      const moment = parseLocalDateTime(text.read(json, key))
      return moment ? formatDate(moment, pattern) : ''
    },
    write: (value) => value,
  }
}

const {
  status: _,
  datetime: _datetime,
  flow_time: _flowTime,
  ...listed
} = billFields({ ...strict, optionalInt: strict.int })

/** One row of a paged list. */
export const FlowListItemModel = record({
  ...listed,
  user_name: strict.text,
  date: shownMoment('datetime', required(strict.text), dayPattern),
  time: shownMoment('flow_time', strict.text, minutePattern),
  images: strict.optionalTexts,
})
export type FlowListItemModel = ValueOf<typeof FlowListItemModel>

/** The same bill as the page that shows it alone takes it. */
export function recordToBillFlow(row: FlowListItemModel): BillFlowModel {
  return BillFlowModel.fromJson({
    ...row,
    datetime: row.date,
    flow_time: row.time,
    // Nobody's id: it belongs to both, or to no account.
    amount_user: row.amount_user || null,
    asset_id: row.asset_id || null,
  })
}

export const DayExpenseModel = record(
  { date: strict.text, total: strict.int, list: optionalListOf(FlowListItemModel) },
  { checked: { expense: strict.int } },
)
export type DayExpenseModel = ValueOf<typeof DayExpenseModel>

/** One page of a long list; the totals are those of the whole list. */
export const FlowPageModel = record(
  {
    /** Where the next page begins. */
    next_date: strict.text,
    total_amount: strict.int,
    total_count: strict.int,
    list: optionalListOf(DayExpenseModel),
  },
  { checked: { next_id: strict.int } },
)
export type FlowPageModel = ValueOf<typeof FlowPageModel>

const figures: RecordType<Record<string, number>> = {
  fromJson(json) {
    const wrong = Object.keys(json).find((key) => !Number.isInteger(json[key]))
    if (wrong !== undefined) throw new TypeError(`"${wrong}" is not a whole number`)
    return json as Record<string, number>
  },
  toJson: (value) => value,
}

/** What came in and went out in a period, and the same for its parts. */
export const PeriodSummaryModel = record({
  expense: strict.optionalInt,
  income: strict.optionalInt,
  store: strict.optionalInt,
  remain: strict.optionalInt,
  list: optionalListOf(figures),
})
export type PeriodSummaryModel = ValueOf<typeof PeriodSummaryModel>

/** A year, by whose bills are counted. */
export const ScopeAmountsModel = record({
  all: objectOf(PeriodSummaryModel),
  both: objectOf(PeriodSummaryModel),
  other: objectOf(PeriodSummaryModel),
  self: objectOf(PeriodSummaryModel),
})
export type ScopeAmountsModel = ValueOf<typeof ScopeAmountsModel>
