import { groupBy } from '../../../shared/groupBy'

/* What files and screenshots tell of payments, in the same words. */

/** The order never came about, or its money has come back. */
export const neverPaid = /(交易|订单|已)(关闭|取消|撤销)|(支付|交易|付款)失败|待付款|等待.*付款|未付款|未支付/
/** Own money that goes from one place to another, as lists of payments call it. */
export const ownMoney =
  /提现|(信用卡|花呗|借呗|白条|主动|自动).*还款|(单次|自动)转入|余额宝.*转|转入余额宝|零钱通|转出到/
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
