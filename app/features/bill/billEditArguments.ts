import { isJsonObject } from '../../../shared/json'
import { lenient, listOf, record, strict, type ValueOf } from '../../../shared/record'
import { FlowCommentModel, FlowReactionModel } from '../../../shared/records/bill'

/** What the editor can be opened with. A value of another type is a mistake of whoever opens it. */
const BillEditExtra = record({
  money: strict.text,
  /** "0" expense, "1" income */
  type: strict.text,
  time: strict.text,
  flowTime: strict.text,
  amountType: strict.optionalText,
  icon: strict.optionalText,
  amountTypeIcon: strict.text,
  amountTypeId: strict.int,
  remark: strict.text,
  billID: strict.text,
  /** 0 self, 1 the partner, any other number both */
  belongType: strict.optionalInt,
  fromOCR: strict.flag,
  needPop: strict.flag,
  auto: strict.flag,
  images: lenient.texts,
  linkedAccout: strict.text,
  linkedAccountId: strict.optionalInt,
  linkedAccountIcon: strict.text,
  comments: listOf(FlowCommentModel),
  reactions: listOf(FlowReactionModel),
})

export interface BillEditArguments extends ValueOf<typeof BillEditExtra> {
  /** The editor was opened with values: its amount counts as given, not typed. */
  isPrefilled: boolean
}

export function readBillEditArguments(extra: unknown): BillEditArguments {
  const values = BillEditExtra.fromJson(isJsonObject(extra) ? extra : {})
  return { ...values, amountType: values.amountType ?? values.icon, isPrefilled: isJsonObject(extra) }
}
