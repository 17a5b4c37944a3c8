import { lenient, listOf, record, type ValueOf } from '../record'

/** A bill that was read from a screenshot. */
export const OcrBillItem = record({
  /** cents; an income is above 0 */
  amount: lenient.int,
  datetime: lenient.text,
  name: lenient.text,
  /** Its category. */
  type: lenient.text,
  amount_type_icon: lenient.text,
  amount_type_id: lenient.int,
  /** It has been entered before. */
  in_book: lenient.flag,
  /** The picture doesn't show on which day it was. */
  no_day: lenient.flag,
  /** Unique among the bills that were read together. */
  id: lenient.text,
})
export type OcrBillItem = ValueOf<typeof OcrBillItem>

/** How far the server has come with somebody's screenshots. */
export const FlowOcrResult = record({
  image_url: lenient.text,
  image_urls: lenient.texts,
  /** "pending", "success", "fail", or "none" when there are no screenshots. */
  status: lenient.text,
  list: listOf(OcrBillItem),
})
export type FlowOcrResult = ValueOf<typeof FlowOcrResult>

export const hasReadBills = ({ status, list }: FlowOcrResult) => status === 'success' && list.length > 0
