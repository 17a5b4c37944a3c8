import { formatDate, minutePattern, parseLocalDateTime } from '../dates'
import { enumeration, type MemberOf } from '../enumeration'
import { type Field, lenient, listOf, optionalListOf, record, strict, type ValueOf } from '../record'

export const FlowType = enumeration('FlowType', {
  income: { value: 'income', sign: '+', label: '收入', mainColor: '#EE7782', badgeColor: '#DDEEFC' },
  expense: { value: 'expense', sign: '-', label: '支出', mainColor: '#8FC9F6', badgeColor: '#FFE2E4' },
  store: { value: 'store', sign: '+', label: '攒钱', mainColor: '#FBDE73', badgeColor: '#FDF2C7' },
  record: { value: 'record', sign: '', label: '余额调整', mainColor: '#8FC9F6', badgeColor: '#FFE2E4' },
  transfer: { value: 'transfer', sign: '', label: '转账', mainColor: '#8FC9F6', badgeColor: '#FFE2E4' },
})
export type FlowType = MemberOf<typeof FlowType>

/** Income when no member has the value. */
export function flowTypeFromValue(value: string | null): FlowType {
  return FlowType.members.find((type) => type.value === value) ?? FlowType.income
}

/** It has only moved an account, which way its amount tells. No book has it, and no partner sees it. */
export const isAssetEntry = ({ flow_type }: { flow_type: string }): boolean =>
  flow_type === FlowType.record.value || flow_type === FlowType.transfer.value

/** Whose a bill is, seen by the signed-in user. */
export const BillBelongType = enumeration('BillBelongType', {
  self: { label: '自己' },
  ta: { label: '对方' },
  together: { label: '共同' },
})
export type BillBelongType = MemberOf<typeof BillBelongType>

/** Whose bills count. Reports and budgets have tabs with words of their own for it: `FormBillEnum`, `BudgetType`. */
export const BelongType = enumeration('BelongType', {
  all: { value: 'all', label: '所有', number: 0, shortLabel: '我们' },
  me: { value: 'me', label: '自己', number: 1, shortLabel: '我' },
  other: { value: 'other', label: '对方', number: 2, shortLabel: 'Ta' },
  match: { value: 'match', label: '共同', number: 3, shortLabel: '共同' },
})
export type BelongType = MemberOf<typeof BelongType>

export const BillTabType = enumeration('BillTabType', {
  income: { value: 'income' },
  expense: { value: 'expense' },
})
export type BillTabType = MemberOf<typeof BillTabType>

export const FlowCommentModel = record({
  id: lenient.text,
  datetime: lenient.text,
  text: lenient.text,
  user_id: lenient.int,
})
export type FlowCommentModel = ValueOf<typeof FlowCommentModel>

export const FlowReactionModel = record({
  datetime: lenient.text,
  emoji: lenient.text,
  id: lenient.text,
  user_ids: lenient.ints,
})
export type FlowReactionModel = ValueOf<typeof FlowReactionModel>

/** Never in the JSON: every bill comes picked, but for what the book has already. */
const picked: Field<boolean> = { read: ({ in_book }) => in_book !== true, write: () => undefined }

/** One bill as the server sends it. Amounts are cents. */
export const BillFlowModel = record(
  {
    id: strict.int,
    amount: strict.int,
    amount_type_id: strict.int,
    amount_type: strict.text,
    amount_type_icon: strict.text,
    /** The user it belongs to; none for a shared bill. */
    amount_user: strict.optionalInt,
    flow_type: strict.text,
    remark: strict.text,
    /** The day of the bill. */
    datetime: strict.text,
    flow_time: lenient.text,
    status: strict.text,
    /** The user who entered it. */
    action_uid: strict.optionalInt,
    plan_name: strict.text,
    auto: strict.flag,
    regular: strict.flag,
    tempId: strict.text,
    asset_name: strict.text,
    asset_id: strict.optionalInt,
    asset_icon: strict.text,
    images: lenient.texts,
    from: strict.int,
    to: strict.int,
    comments: listOf(FlowCommentModel),
    reactions: listOf(FlowReactionModel),
    /** Of a bill that was read from a file or a screenshot: it has been entered before. */
    in_book: lenient.flag,
    /** Where people pick bills from a list. */
    isSelected: picked,
  },
  {
    written: [
      'id',
      'amount',
      'amount_type_id',
      'amount_type',
      'amount_type_icon',
      'amount_user',
      'flow_type',
      'datetime',
      'flow_time',
      'remark',
      'status',
      'action_uid',
      'plan_name',
      'auto',
      'regular',
      'asset_name',
      'asset_id',
      'asset_icon',
      'images',
      'comments',
      'reactions',
    ],
  },
)
export type BillFlowModel = ValueOf<typeof BillFlowModel>

/** By id. A bill that has none yet stays where it is. */
export function compareBills(one: { id?: number }, other: { id?: number }): number {
  return one.id === undefined || other.id === undefined ? 0 : one.id - other.id
}

/** What partners can answer a bill with. */
export const EmojiTextModel = record({ text: lenient.text, emoji: lenient.text })
export type EmojiTextModel = ValueOf<typeof EmojiTextModel>

export const EmojiTextListModel = record({ list: optionalListOf(EmojiTextModel, { skipOther: true }) })
export type EmojiTextListModel = ValueOf<typeof EmojiTextListModel>

/** A bill of the partner that waits for a word. */
export const HomeFlowCard = record({
  /** 0 when there is none. */
  flow_id: lenient.int,
  title: lenient.text,
  amount_type: lenient.text,
  /** cents */
  amount: lenient.int,
  remark: lenient.text,
})
export type HomeFlowCard = ValueOf<typeof HomeFlowCard>

const billFlowRequest = record({
  date: strict.optionalText,
  flow_time: strict.optionalText,
  amount: strict.int,
  amount_user: strict.optionalInt,
  amount_type: strict.optionalText,
  amount_type_id: strict.optionalInt,
  amount_type_icon: strict.optionalText,
  remark: strict.optionalText,
  flow_type: strict.optionalText,
  auto: strict.flag,
  id: strict.optionalText,
  asset_name: strict.optionalText,
  asset_id: strict.optionalInt,
  asset_icon: strict.optionalText,
  images: lenient.texts,
  comments: listOf(FlowCommentModel),
  reactions: listOf(FlowReactionModel),
})
export type BillFlowRequest = ValueOf<typeof billFlowRequest>

/** What a new or changed bill is sent as. */
export const BillFlowRequest = {
  ...billFlowRequest,
  /** A bill as it is. A time that can't be read counts as now. */
  fromFlow(bill: BillFlowModel): BillFlowRequest {
    const { date: _, ...same } = billFlowRequest.fromJson({ ...BillFlowModel.toJson(bill), id: null })
    const momentOf = (text: string) => parseLocalDateTime(text) ?? new Date()
    return {
      ...same,
      id: String(bill.id),
      date: formatDate(momentOf(bill.datetime)),
      flow_time: formatDate(momentOf(bill.flow_time || bill.datetime), minutePattern),
    }
  },
}

/** What of a bill changes together: an expense can't keep the category of an income. */
export const billFieldGroups = [
  ['amount'],
  ['amount_user'],
  ['flow_type', 'amount_type', 'amount_type_id', 'amount_type_icon'],
  ['remark'],
  ['date', 'flow_time'],
  ['asset_id', 'asset_name', 'asset_icon'],
  ['images'],
] as const satisfies (keyof BillFlowRequest)[][]

/** One day of bills with the day's totals. */
export const DailyFlowGroupModel = record({
  date: strict.text,
  income: strict.int,
  expense: strict.int,
  store: strict.int,
  list: optionalListOf(BillFlowModel),
})
export type DailyFlowGroupModel = ValueOf<typeof DailyFlowGroupModel>

export const MonthSummaryModel = record({
  income_target: strict.int,
  expense_target: strict.int,
  total_income: strict.int,
  total_expense: strict.int,
  store_target: strict.int,
  total_store: strict.int,
  remain: strict.int,
  self_expense: strict.int,
  self_income: strict.int,
  self_remain: strict.int,
  self_target: strict.int,
  ta_expense: strict.int,
  ta_income: strict.int,
  ta_remain: strict.int,
  ta_target: strict.int,
  list: optionalListOf(DailyFlowGroupModel),
})
export type MonthSummaryModel = ValueOf<typeof MonthSummaryModel>

/** One page of found bills. */
export const FlowSearchResultModel = record({
  expense_count: strict.int,
  income_count: strict.int,
  total_expense: strict.int,
  total_income: strict.int,
  list: listOf(DailyFlowGroupModel),
})
export type FlowSearchResultModel = ValueOf<typeof FlowSearchResultModel>
