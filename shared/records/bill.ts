import { formatDate, minutePattern, parseLocalDateTime } from '../dates'
import { enumeration, type MemberOf } from '../enumeration'
import { type Field, lenient, listOf, optionalListOf, record, strict, type ValueOf } from '../record'
import { bookMarks } from './billFile'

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

/**
 * The fields of a bill, in the order in which they are written. The bills of a list, of a report and of a card in the
 * chat have them too, but for the status. Each record says how it reads them, and what stands for a missing one.
 */
export const billFields = <Int, OptionalInt, Text, Flag>({
  int,
  optionalInt,
  text,
  flag,
}: {
  int: Field<Int>
  optionalInt: Field<OptionalInt>
  text: Field<Text>
  flag: Field<Flag>
}) => ({
  id: int,
  /** cents */
  amount: int,
  amount_type_id: int,
  amount_type: text,
  amount_type_icon: text,
  /** The user it belongs to; none for a shared bill. */
  amount_user: optionalInt,
  flow_type: text,
  /** The day of the bill. */
  datetime: text,
  flow_time: text,
  remark: text,
  status: text,
  /** The user who entered it. */
  action_uid: optionalInt,
  plan_name: text,
  auto: flag,
  regular: flag,
  asset_name: text,
  asset_id: optionalInt,
  asset_icon: text,
  images: lenient.texts,
  comments: listOf(FlowCommentModel),
  reactions: listOf(FlowReactionModel),
})
export type BillField = keyof ReturnType<typeof billFields>

/** Never in the JSON: every bill comes picked, but for what the book has already and what is in doubt. */
const picked: Field<boolean> = {
  read: ({ in_book, maybe_in_book, doubt }) => in_book !== true && !maybe_in_book && !doubt,
  write: () => undefined,
}

const written = billFields(strict)

/** One bill as the server sends it. */
export const BillFlowModel = record(
  {
    ...written,
    flow_time: lenient.text,
    tempId: strict.text,
    from: strict.int,
    to: strict.int,
    /** Of a bill that was read from a file or a screenshot. */
    ...bookMarks,
    /** What isn't sure about such a bill itself, as the person reads it. */
    doubt: lenient.text,
    /** Where people pick bills from a list. */
    isSelected: picked,
  },
  { written: Object.keys(written) as BillField[] },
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

/** What a bill has without anybody entering it. All other fields belong into the request. */
type Unentered = 'datetime' | 'status' | 'action_uid' | 'plan_name' | 'regular'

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
} satisfies Record<Exclude<BillField, Unentered> | 'date', Field<unknown>>)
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

/** The bill as the request leaves it. */
export function withEdits(bill: BillFlowModel, request: BillFlowRequest): BillFlowModel {
  const { id: _, date, ...edited } = BillFlowRequest.toJson(request)
  return { ...BillFlowModel.fromJson({ ...bill, ...edited, datetime: date }), isSelected: bill.isSelected }
}

/** What people can change. Fields with the same word change together: an expense can't keep an income's category. */
export const changesWith = {
  amount: 'amount',
  amount_user: 'owner',
  flow_type: 'category',
  amount_type: 'category',
  amount_type_id: 'category',
  amount_type_icon: 'category',
  remark: 'remark',
  date: 'time',
  flow_time: 'time',
  asset_id: 'account',
  asset_name: 'account',
  asset_icon: 'account',
  images: 'images',
} satisfies Record<Exclude<keyof BillFlowRequest, 'id' | 'auto' | 'comments' | 'reactions'>, string>
export type ChangeableField = keyof typeof changesWith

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
