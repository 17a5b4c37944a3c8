import { enumeration, type MemberOf } from '../enumeration'
import { type Field, lenient, memberOr, partOf, record, recordsOf, type ValueOf } from '../record'
import { BillFlowModel, DailyFlowGroupModel } from './bill'

// Scripts that operators write to show the app.

export const PromotionType = enumeration('PromotionType', {
  comment: { value: 'comment', label: '评论详情' },
  chat: { value: 'chat', label: 'AI聊天' },
})
export type PromotionType = MemberOf<typeof PromotionType>

export const PromotionMsgType = enumeration('PromotionMsgType', {
  text: { value: 'text' },
  image: { value: 'image' },
  flow: { value: 'flow' },
})
export type PromotionMsgType = MemberOf<typeof PromotionMsgType>

export const ThreadMessageItem = record({
  /** Of a picture its address. */
  content: lenient.text,
  /** seconds that it waits for */
  duration: lenient.int,
  type: memberOr(PromotionMsgType.members, PromotionMsgType.text),
  flow: partOf(BillFlowModel),
})
export type ThreadMessageItem = ValueOf<typeof ThreadMessageItem>

/** What follows when exactly that is typed. */
export const ThreadExchange = record({
  input: partOf(ThreadMessageItem),
  reply: recordsOf(ThreadMessageItem),
})
export type ThreadExchange = ValueOf<typeof ThreadExchange>

const exchanges = recordsOf(ThreadExchange)
/** None for a script that isn't written yet. */
const optionalExchanges: Field<ThreadExchange[] | null> = {
  read: (json, key) => ((json[key] ?? null) === null ? null : exchanges.read(json, key)),
  write: (value) => value && exchanges.write(value),
}

export const FlowChatThreadModel = record({
  /** The day whose bills are commented. */
  flow: partOf(DailyFlowGroupModel),
  type: memberOr(PromotionType.members, PromotionType.comment),
  /** Plays by itself. */
  pre_msg: recordsOf(ThreadMessageItem),
  msg: optionalExchanges,
})
export type FlowChatThreadModel = ValueOf<typeof FlowChatThreadModel>
