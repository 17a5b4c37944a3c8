import { knowsThing } from '../category/categoryByWords'
import { oneOf } from './oneOf'
import { fullName } from './owner'
import { isInstalment } from './payments'

/* What people have lent to each other: some count it, and what has come back. So it comes unticked, from wherever. */

export const maybeLoan = '可能是借还款'

/** Whether it has gone or come, as books call it, whose own kind or category it is. */
const named = {
  expense:
    /^(应收(款项?)?|借出[款的]?|借[款钱]?出去|外借|借(出|[款钱])?给.{1,4}|还([借欠][债钱款]|[债钱])|归还([借欠]款|债务)|还给(别人|他人|朋友)|lend(ing)?|lent( money)?)$/i,
  income:
    /^(应付(款项?)?|借[入来][款的]?|[收讨]回|([收追讨]回|收)([借欠]款|借出|[债账])|借出收回|[借欠]款(归还|[收还]回)|.{0,4}还[我钱]|别人还款?|borrow(ed|ing)?|loan repaid)$/i,
}
export const loanNamed = (name: string) =>
  (['expense', 'income'] as const).find((kind) => named[kind].test(name)) ?? null

export const isLoanNamed = (name: string) =>
  loanNamed(name) !== null || /^(借[款钱]|[债负][务债权])$/.test(name)

/** What a bank has lent paid for something that stands in no book, and what it gets each month is the price of that. */
export const repaysBank = (text: string) =>
  /贷款?\s?\S{0,2}(还款|归还|扣款|[本利]息|本金|代扣)|还贷(款|(?=\s|$))/.test(text) && isInstalment.test(text)

const sum = '(\\d+|[一二两三四五六七八九十几]+(?=[十百千万块元]))[十百千万]*[块元]?'
const person =
  '([你我他她您](们?家|们俩?|俩)?|[阿小老]([A-Za-z]+|\\S)|\\S{0,3}[爸妈爹娘哥姐弟妹嫂姨叔舅姑伯婶爷奶公婆]子?|\\S{0,2}(朋友|同[事学]|邻居|亲戚|丈人|发小|闺蜜|[室舍]友|兄弟))'
const before = '(上[次回]|之前|以前|前几天|上个?[月周]|去年)'

const lent = oneOf('', [
  /借([给你]|[钱款]给|我(?!的)|走|去(?!花)|钱|款(?=\s|$|归?还)|出(?=[\s\d一二两三四五六七八九十]|$)|\S{0,4}的钱)|还钱给|\b(lent|borrowed) (money|to|from)\b/,
  /(^|\s)借(款|[^\s\d，,]{2,3})(周转|应急|救急|开店|装修|看病|结婚|买[房车货]|交[房学])/,
  new RegExp(`(^|\\s)(借${person}|${person}借)(?=[\\d\\s，,]|$)`),
  // "先拿去交房租": whatever it is to pay for.
  /先拿[去着来]?(交|付|还|给|垫|用|花|买|办|装修|看病|过年|进货|应急|周转)/,
  /来借了?[一二两三四五六七八九十\d]|(^|\s)借\S{0,3}[一二两三四五六七八九十\d]+[百千万块元]/,
  /(^|\s)[跟向找问]\S{1,5}借([的了到\d]|\s|$)/,
  // What was rented goes back, too.
  /(?<!租.{0,12})(月底|[年节][前后底]|[下这]个?(月|周|星期|礼拜)\S?|过[几两]天|[明后]天|周[一二三四五六日末]|发了?工资)后?[就再]?还([你我给]|(?=[\s，,。]|$))/,
  /(暂时?|临时|先)借(?![后阅记])|欠[你我]的?钱?(?=\s|$)|(^|\s)还?欠(?![费缴交税条薪款])\S{1,4}(?=[\s\d]|$)|(^|\s)[^\s\d]{1,3}(?<![拖亏])还?欠(?=[\s\d]|$)|[讨收追要]回\S{0,4}[欠借]款/,
])

/** What a part of a sentence ends with: "还王姐的钱", "老李还了一千", "还二姐" and "第二期还款". */
const paidBack = new RegExp(
  `(?<![退返偿])还(?![有没是要想能会可剩差原]|欠(?!款))(${[
    `[了清完上的]*给?${person}?的?(钱|[借欠]?款|债|${sum})`,
    `\\S{2,8}的(钱|[借欠]款)`,
    `给?${person}的?`,
    `款?[了完]?\\S{0,3}(第\\S{1,2}[期笔次]|最后一笔|一?部分|一半|[清完上])`,
    `\\S{0,4}${before}的钱?`,
    `\\S{0,8}借(的|[款钱])\\S{0,4}`,
  ].join('|')})[了的]?(谢谢|感谢|辛苦|哈|啦)?\\S?$|\\S(?<![退返偿取])还[的了]?$|借我?的(钱|${sum})?$`,
)
/** Few people write that they lend: somebody is short of money, has it until then, or need not hurry. */
const helpsOut = oneOf('', [
  /(周转|急用|[应救]\S{0,2}急)(一?下|\S{1,2}[天月]|用|的?钱)?(?=[\s，,。！!~～]|$)|手头\S{0,2}紧|(首付|买[房车]|装修|钱)\S{0,2}差|[差缺]\S{0,2}钱|钱不够|难关/,
  /((拿[去着]|[你您]们?先)\S?[用花使顶垫]|先\S{0,2}[用花使顶垫](着|一下|吧))(着|一下|吧)?(?=[\s，,。]|$)/,
  /(宽[裕松绰]|有钱|有了|方便|发了?工资)了?(时候|的时候)?\S?再|不\S{0,2}急着?(还|用)/,
])
/** A shared dinner or a ticket that somebody has bought stays what it was, and a loan of a bank has a bill. */
const isOrdinary = /[费票租押餐饭贷供油]|分期|按揭|信用|AA/i
/** For these people lend. */
const large =
  /(买|盖|装)\S{0,2}[房车修](?![票款])|[交付]?首付|结婚|[开盘]店|店里|进货|看病|住院|[做动]?手术|[交凑]\S{0,2}学费/g
/** An app calls whatever goes to people so, also where it is no present. */
const toPeople = '转账红包'

/** "借刘凯" beside "刘凯" or "刘*". Without anybody beside it that must be a name, and no thing. */
export function isLentTo(text: string, whom: string): boolean {
  const [, named = ''] = /^[借还]给?了?(\p{Script=Han}{2,4}?)的?[钱款]?$/u.exec(text) ?? []
  const isSame = (sign: string, place: number) => [sign, '*'].includes(whom.at(place - named.length) ?? '')
  if (!whom) return fullName.test(named) && !knowsThing(named)
  return named !== '' && whom.length >= named.length && [...named].every(isSame)
}

export function isLent(text: string): boolean {
  if (lent.test(text)) return true
  const isTold = helpsOut.test(text) || text.split(/[\s，,。！!；;～~…]+/).some((part) => paidBack.test(part))
  const whatFor = isTold ? text.replace(large, '').replace(toPeople, '') : ''
  return isTold && !isOrdinary.test(whatFor) && !knowsThing(whatFor)
}
