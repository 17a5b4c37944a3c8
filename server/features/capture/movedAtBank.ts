import { knowsThing } from '../category/categoryByWords'
import { creditAlone } from './payments'

/* What only a bank says of own money, beside whose payments stands what they have left in the account. */

/** "节节高2号购买" has nobody beside it who has sold anything. */
const putAside = /..(转入|存入|买入|购买|互转)$/
const takenBack = /..(转出|卖出|支取|互转)$/

export const isKept = (text: string, isGain: boolean) =>
  (isGain ? takenBack : putAside).test(text) && !knowsThing(text.replace('薪', ''))

/** "天天基金网" and "华泰证券" keep what they get for whoever has sent it. */
const investsThere =
  /(?<!保险?|公积|维修|慈善|^壹|教育|救助|发展|班级?|家庭)基金(网|销售|管理(?!局|中心|处|委)|投资|股份|有限|$)|(证券|期货|理财)(股份|有限|公司|经纪|$)|理财通$|^(且慢|蛋卷|雪球|好买|盈米|同花顺|东方财富|富途|老虎证券)/
/** They pay wages, too, and ask for fees. */
const isOfWork = /工资|薪|奖|报销|劳务|[稿佣]|(?<!消)费|红包|培训|津贴|补贴|保险|捐|公益|慈善/
export const isInvestedAt = (whom: string, texts: string[]) =>
  investsThere.test(whom) && !texts.some((text) => isOfWork.test(text))
/** What stands alone beside a transfer. */
export const isForFunds = /^(买|转)?(理财|基金|股票|炒股|定投|投资)(款|资金|账户)?$/

/** "信用卡付款" pays what was owed, and so does "白领通还款". */
const byItself = /(自动)?([扣付缴]款|代扣)$/
const repaid = /^(?!.*(贷|分期|转[账帐]))\S{2,8}还款$/

export const isOfCreditAlone = (text: string) => creditAlone.test(text.replace(byItself, ''))
export const isRepaid = (text: string) => repaid.test(text)

/** "转招行" and "转到工行卡" beside a person: few write so of anybody else's account. */
export const isToOwnBank = (text: string) =>
  /^(他行|跨行)?转[账入]?[去往至到给回]?(我|自己)?的?([工农中建交招]行|邮储|(?!本|他|跨|网|手机)\S{2,4}银行|信用社)(的?卡|账户)?$/.test(
    text,
  )
