import { knowsThing } from '../category/categoryByWords'
import { creditAlone } from './payments'

/* What only a bank says of own money, beside whose payments stands what they have left in the account. */

/** "节节高2号购买" has nobody beside it who has sold anything. */
const putAside = /..(转入|存入|买入|购买|互转)$/
const takenBack = /..(转出|卖出|支取|互转)$/

export const isKept = (text: string, isGain: boolean) =>
  (isGain ? takenBack : putAside).test(text) && !knowsThing(text.replace('薪', ''))

/** "信用卡付款" pays what was owed, and so does "白领通还款". */
const byItself = /(自动)?([扣付缴]款|代扣)$/
const repaid = /^(?!.*(贷|分期|转[账帐]))\S{2,8}还款$/

export const isOfCreditAlone = (text: string) => creditAlone.test(text.replace(byItself, ''))
export const isRepaid = (text: string) => repaid.test(text)
