import { parseLocalDateTime } from '../dates'
import { enumeration, type MemberOf } from '../enumeration'
import {
  type Field,
  lenient,
  listOf,
  optionalListOf,
  record,
  required,
  strict,
  type ValueOf,
} from '../record'

/** What somebody writes to the makers. Its name travels. */
export const SubmitType = enumeration('SubmitType', { bug: {}, feedback: {} })
export type SubmitType = MemberOf<typeof SubmitType>

export const submitTypeOf = (name: string): SubmitType =>
  SubmitType.members.find((type) => type.name === name) ?? SubmitType.bug

export const BugStatus = enumeration('BugStatus', { inRepair: { value: 1 }, conmpleted: { value: 2 } })
export type BugStatus = MemberOf<typeof BugStatus>

export const bugStatusOf = (value: number): BugStatus =>
  BugStatus.members.find((status) => status.value === value) ?? BugStatus.inRepair

export const longestDescription = 200

/** What can be attached to it. */
export const SopFileType = enumeration('SopFileType', { image: {}, video: {} })
export type SopFileType = MemberOf<typeof SopFileType>

/** What a fault can be about. */
export const FeedbackBizModel = record(
  { name: required(strict.text) },
  { checked: { biz: required(strict.text) } },
)
export type FeedbackBizModel = ValueOf<typeof FeedbackBizModel>

export const FeedbackResourceModel = record({
  url: required(strict.text),
  /** The name of a `SopFileType`. */
  type: required(strict.text),
})
export type FeedbackResourceModel = ValueOf<typeof FeedbackResourceModel>

/** A moment as its writer's clock had it. */
const writtenMoment: Field<string> = {
  read(json, key) {
    const text = strict.text.read(json, key)
    if (!parseLocalDateTime(text)) throw new TypeError(`"${key}" is no moment: ${text}`)
    return text
  },
  write: (text) => text,
}

const localMoment: Field<Date> = {
  read: (json, key) => parseLocalDateTime(writtenMoment.read(json, key)) as Date,
  write: (moment) => moment.toISOString(),
}

/** What the makers say to it. */
export const FeedbackReplyModel = record({
  text: required(strict.text),
  created_at: required(localMoment),
  resources: required(optionalListOf(FeedbackResourceModel)),
})
export type FeedbackReplyModel = ValueOf<typeof FeedbackReplyModel>

const checkedWhenThere: Field<unknown> = {
  read: (json, key) => (json[key] ?? null) !== null && writtenMoment.read(json, key),
  write: (value) => value,
}

/** A fault or an idea that somebody has sent. */
export const FeedbackRecordModel = record(
  {
    desc: strict.text,
    category: strict.text,
    /** When it happened, in the words of the form. */
    date: strict.text,
    resources: listOf(FeedbackResourceModel, { refuseOther: true }),
    status: withDefault(strict.optionalInt, BugStatus.inRepair.value),
    created_at: required(writtenMoment),
    /** None is another thing than an empty list: that draws a line. */
    reply: optionalListOf(FeedbackReplyModel),
    feedback_type: withDefault(strict.optionalText, SubmitType.bug.name),
  },
  {
    checked: { id: required(strict.int), biz: required(strict.text), updated_at: checkedWhenThere },
  },
)
export type FeedbackRecordModel = ValueOf<typeof FeedbackRecordModel>

/** A frequent question, which leads to its answer. */
export const DocLinkModel = record({
  id: lenient.int,
  biz: withDefault(lenient.optionalText, '0'),
  title: lenient.text,
  version: lenient.text,
  /** A web address, or a route of the app. */
  link: withDefault(lenient.optionalText, '/sop_home'),
  sort: lenient.int,
  active: lenient.flag,
})
export type DocLinkModel = ValueOf<typeof DocLinkModel>

export const FaqGroupModel = record({
  id: required(strict.int),
  biz: withDefault(strict.optionalText, '0'),
  questions: listOf(DocLinkModel, { refuseOther: true }),
  /** Without one the app has a word for it. */
  name: strict.optionalText,
  sort: lenient.int,
})
export type FaqGroupModel = ValueOf<typeof FaqGroupModel>

export const FaqGroupListModel = record({ list: listOf(FaqGroupModel, { refuseOther: true }) })
export type FaqGroupListModel = ValueOf<typeof FaqGroupListModel>

function withDefault<Value>(field: Field<Value | null>, missing: Value): Field<Value> {
  return { read: (json, key) => field.read(json, key) ?? missing, write: field.write }
}
