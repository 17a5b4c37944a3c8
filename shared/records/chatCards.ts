import { isJsonObject, type JsonObject } from '../json'
import {
  type Field,
  lenient,
  memberOr,
  optionalObjectOf,
  partOf,
  record,
  recordsOf,
  type ValueOf,
} from '../record'
import { BillFlowModel, billFields, FlowCommentModel, FlowReactionModel, FlowType } from './bill'
import { CalenderType } from './billChoices'

// What the cards of the chat hold in their "data". Amounts are cents.

const optionalObject: Field<JsonObject | null> = {
  read: (json, key) => (isJsonObject(json[key]) ? json[key] : null),
  write: (value) => value,
}

const { status: _, ...onCard } = billFields(lenient)

/** A bill as it is now, or was when it was deleted. */
export const ChatFlowItem = record({
  ...onCard,
  flow_type: memberOr(FlowType.members, FlowType.expense),
  plan_id: lenient.int,
  user_name: lenient.text,
  ocr: lenient.flag,
  /** 1 once it was deleted. */
  msg_status: lenient.int,
  comments: recordsOf(FlowCommentModel),
  reactions: recordsOf(FlowReactionModel),
})
export type ChatFlowItem = ValueOf<typeof ChatFlowItem>

export const ChatFlows = record({ flows: recordsOf(ChatFlowItem) })

export const chatFlowToBillFlowModel = (item: ChatFlowItem): BillFlowModel =>
  BillFlowModel.fromJson(ChatFlowItem.toJson(item))

const ChatKindTotal = record({ flow_count: lenient.int, total_amount: lenient.int })

/** What one of the two has booked, or both together: those are nobody. */
const ChatSummaryPerson = record({
  user_id: lenient.optionalInt,
  expense: optionalObjectOf(ChatKindTotal),
  income: optionalObjectOf(ChatKindTotal),
  store: optionalObjectOf(ChatKindTotal),
  remain: lenient.int,
})
export type ChatSummaryPerson = ValueOf<typeof ChatSummaryPerson>

/** A word for a period: its name, or "weekly" and "monthly". */
const period: Field<CalenderType> = {
  read: (json, key) =>
    CalenderType.members.find(({ value, secondWord }) => json[key] === value || json[key] === secondWord) ??
    CalenderType.month,
  write: ({ value }) => value,
}

const ChatSummary = record({
  title: lenient.text,
  tip: lenient.text,
  route: lenient.text,
  start_time: lenient.text,
  period,
  items: recordsOf(ChatSummaryPerson),
})
export type ChatSummary = ValueOf<typeof ChatSummary>

export const ChatSummaryData = record({ summary: partOf(ChatSummary) })

/** A chip: something to do next. */
export const ChatNotice = record({
  content: lenient.text,
  /** "#FBDE73"; with eight digits the first two are how opaque it is. */
  color: lenient.text,
  text_color: lenient.text,
  radius: lenient.int,
  start_chat: lenient.flag,
  route: lenient.text,
  route_extra: optionalObject,
  /** A question to the butler. */
  chat: lenient.text,
  update_char: lenient.flag,
  char_id: lenient.int,
  analysis: optionalObject,
})
export type ChatNotice = ValueOf<typeof ChatNotice>

export const ChatNotices = record({ notices: recordsOf(ChatNotice) })

const ChatDeposit = record({ user_id: lenient.optionalInt, saved: lenient.flag, unit: lenient.int })

/** What a plan asks of the two on a day. */
export const SaveReminder = record({
  plan_id: lenient.int,
  plan_name: lenient.text,
  /** The name of a `SaveType`. */
  method: lenient.text,
  date: lenient.text,
  record: recordsOf(ChatDeposit),
})
export type SaveReminder = ValueOf<typeof SaveReminder>

export const SaveReminders = record({ saves: recordsOf(SaveReminder) })
