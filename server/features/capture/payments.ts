import { groupBy } from '../../../shared/groupBy'

/* What files and screenshots tell of payments, in the same words. */

/** The order never came about, or its money has come back. */
export const neverPaid = /关闭|失败|取消|撤销|待付款|等待.*付款|未付款|未支付/
export const isRefund = /退款/
/** Of others that stand there too. */
export const isSum = /^(合计|总计|小计|共计|总额)[:：]?$/

/** Why a payment makes no bill, as the person reads it behind a number. */
const reasons = {
  moved: '不是收支',
  unpaid: '没有成交',
  loneRefund: '退款（没有找到原来的支出）',
  foreign: '是其他币种',
  unknown: '没有写明收入或支出',
  sum: '是合计',
}
export type Reason = keyof typeof reasons

/** "3笔不是收支" */
export const reasonsText = (leftOut: Reason[]) =>
  Array.from(
    groupBy(leftOut, (reason) => reason),
    ([reason, some]) => `${some.length}笔${reasons[reason]}`,
  )
