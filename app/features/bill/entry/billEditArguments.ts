import { enumeration } from '../../../../shared/enumeration'
import { isJsonObject, jsonMapOf } from '../../../../shared/json'
import { lenient, listOf, record, strict, type ValueOf } from '../../../../shared/record'
import {
  type BillFlowModel,
  FlowCommentModel,
  FlowReactionModel,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import { yuanText } from '../../../core/amounts'
import { billBelongOfAmountUser } from '../billBelongType'

/** What somebody is led to the editor for: the first task of a plan. */
export const BillEditScene = enumeration('BillEditScene', { exclusePlan: {} })

/** What the editor can be opened with. A value of another type is a mistake of whoever opens it. */
const BillEditExtra = record({
  money: strict.text,
  /** "0" expense, "1" income */
  type: strict.text,
  time: strict.text,
  flowTime: strict.text,
  /** When whoever opens the editor began to keep the time. */
  trackTime: strict.optionalText,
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
  /** The place of a `BillEditScene` */
  scene: strict.optionalInt,
})

type BillEditExtra = ValueOf<typeof BillEditExtra>

/** Opens the editor on a bill. */
export function billEditExtra(
  bill: BillFlowModel,
): Omit<BillEditExtra, 'icon' | 'fromOCR' | 'needPop' | 'scene' | 'trackTime'> {
  return {
    money: yuanText(bill.amount),
    type: String(1 - flowTypeFromValue(bill.flow_type).position),
    time: bill.datetime,
    flowTime: bill.flow_time || bill.datetime,
    amountType: bill.amount_type,
    amountTypeIcon: bill.amount_type_icon,
    amountTypeId: bill.amount_type_id,
    remark: bill.remark,
    auto: bill.auto,
    billID: bill.id ? String(bill.id) : '',
    images: bill.images,
    belongType: billBelongOfAmountUser(bill.amount_user).position,
    linkedAccout: bill.asset_name,
    linkedAccountId: bill.asset_id,
    linkedAccountIcon: bill.asset_icon,
    comments: bill.comments,
    reactions: bill.reactions,
  }
}

export interface BillEditArguments extends BillEditExtra {
  /** The editor was opened with values: its amount counts as given, not typed. */
  isPrefilled: boolean
}

export function readBillEditArguments(extra: unknown): BillEditArguments {
  const values = BillEditExtra.fromJson(jsonMapOf(extra))
  return { ...values, amountType: values.amountType ?? values.icon, isPrefilled: isJsonObject(extra) }
}
