import { lenient, listOf, record, type ValueOf } from '../record'
import { bookMarks } from './billFile'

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
  ...bookMarks,
  /** What isn't sure, as the person reads it. */
  doubt: lenient.text,
  /** Unique among the bills that were read together. */
  id: lenient.text,
})
export type OcrBillItem = ValueOf<typeof OcrBillItem>

/** How far the server has come with somebody's screenshots. */
export const FlowOcrResult = record({
  /** Of the screenshots that were sent together; 0 without any. */
  id: lenient.int,
  image_url: lenient.text,
  image_urls: lenient.texts,
  /** "pending", "success", "fail", or "none" when there are no screenshots. */
  status: lenient.text,
  list: listOf(OcrBillItem),
  /** What else stands in the pictures and makes no bill, as the person reads it. */
  left_out: lenient.texts,
})
export type FlowOcrResult = ValueOf<typeof FlowOcrResult>

/** The code of an answer: the screenshots whose bills were to be saved aren't there any more. */
export const screenshotsAreGone = 410

/** Or what tells why there are none. */
export const hasReadBills = ({ status, list, left_out }: FlowOcrResult) =>
  status === 'success' && list.length + left_out.length > 0
