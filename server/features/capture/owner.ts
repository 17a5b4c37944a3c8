import { isCalled } from '../../core/givenNameOf'
import { surnames } from '../../core/words'
import { isPerson, tells } from './names'
import { isOfHome } from './payments'

/* Whose account a list is of, and what its owner has only moved elsewhere. */

const person =
  '(?!\\p{Script=Han}{0,3}(?:银行|人民币|活期|账户|储蓄|余额|额度))[\\p{Script=Han}*]{2,4}|[\\p{Script=Han}*]{2,8}[·•．][\\p{Script=Han}*]{2,8}'
const numberOfCard =
  '(?:(?:[卡账]|账\\s{1,9}(?=[号户]))\\S{0,9}(?:\\s[[【]?(?:\\p{Script=Han}{2,6}银行)?)?[\\s\\d*]{0,20}|\\*\\s?)\\d{4}'
const branchOfCard =
  '\\p{Script=Han}{2,20}行(?:营业部)?\\s{1,9}|\\p{Script=Han}{2,4}\\s(?=\\p{Script=Han}{2,4}[\\]】])'
/** Before its number, as in "一卡通 李明 6214****3318". */
const beforeCard =
  /(?:^|[:：\s[【])(?!\p{Script=Han}{0,3}(?:银行|卡|账户|储蓄|活期|一卡通|号))([\p{Script=Han}*]{2,4})(?:\s{1,3}(?:活期|储蓄|借记|人民币)\p{Script=Han}{0,4})?\s{0,3}[(（]?(?=\d{4,6}\s?\*{2,12}\s?\d{3,4}(?!\d))/u
const owners = [
  /(?:户\s*名|(?:客户|账户)名称|姓\s*名)(?:\s+(?![账卡证]|\S*(?:号码?|行|日期|时间|币种|类型)(?=\s|$))|[^:：]{0,20}[:：]\s*[[【]?)([\p{L}*]+(?:[·•．][\p{L}*]+)*)/u,
  new RegExp(
    `(?:持卡人|[开账]户人|[所持]有人|存款人|查询人|申请人|打印人)\\s+([${surnames}][\\p{Script=Han}*]{1,2})(?=\\s|$)`,
    'u',
  ),
  // The gap may be lost in a picture.
  new RegExp(`(?<!对方|[收付]款)户\\s?名([${surnames}][\\p{Script=Han}*]{1,2})(?!\\p{Script=Han})`, 'u'),
  /(?:户主|持卡人|用户(?=[:：])|(?:客户|[开账]户人|[所持]有人|存款人(?:名称)?|卡主|查询人|申请人|打印人|Name)(?=[:：]))[:：\s]{0,3}[[【]?([\p{Script=Han}*]{2,4})/u,
  /尊敬的(?:客户|用户)?\s?([\p{Script=Han}*]{2,4}?)\s?(?:先生|女士|(?<!客户|用户)[:：,，])/u,
  /(?<!\p{Script=Han})([\p{Script=Han}*]{2,4}?)(?:先生|女士)[:：,，]/u,
  /证明[:：]?\s?([\p{Script=Han}*]{2,4})\s?[(（](?:居民)?身份证/u,
  /(?<!\p{Script=Han})(\p{Script=Han}{2,4})的(?:账户|(?:交易|收支)明细|银行流水|\p{Script=Han}{0,4}卡)/u,
  /(?:[Aa]ccount|ACCOUNT) (?:[Nn]ame|NAME|[Hh]older)[:：\s]{0,3}(?:[A-Z ]{1,40}(?=\p{Script=Han}))?(\p{Script=Han}{2,4}|[A-Z]{2,20}(?: [A-Z]{2,20}(?![a-z])){1,2})/u,
  new RegExp(
    `${numberOfCard}(?:[)）]?[^\\p{L}\\d]{0,3}\\s{1,20}|\\s?[(（])(?:${branchOfCard})?(${person})(?=[\\]】)）\\s]|$)`,
    'u',
  ),
  beforeCard,
  /(?<!\p{Script=Han})(?!\p{Script=Han}{0,3}(?:行|卡|账户|明细|活期|人民币))([\p{Script=Han}*]{2,4}?)\s{0,3}(?:(?:储蓄|借记|信用|[一二]类)卡\s?[(（]?(?:尾号)?|[(（]?尾号)[\s*]{0,9}\d{4}(?!\d)/u,
  /别名[:：]\s{0,3}(?!\p{Script=Han}{0,3}卡)(\p{Script=Han}{2,4})(?![\p{Script=Han}:：])/u,
  /[你您]好[，,\s]{1,3}([\p{Script=Han}*]{2,4})(?!\p{Script=Han})|(?<!\p{Script=Han})([\p{Script=Han}*]{2,4}?)[，,\s]{1,3}[你您]好/u,
]
/** "户名: [ 李明 ]" */
const gapInBrackets = /(?<=[[【])\s{1,40}|\s{1,40}(?=[\]】])/g
/** Whose account it is, as it stands above all: "户名：李明", also with a "*" in it. */
export function ownerIn(title: string): string {
  const whole = title.replace(gapInBrackets, '')
  return owners.map((form) => form.exec(whole)?.slice(1).find(Boolean)).find(Boolean) ?? ''
}

/** "姜子牙" sells no teeth, and "汤小米" no soup. */
export const fullName = new RegExp(
  `^[${surnames}]\\p{Script=Han}{1,2}(?<!师傅|老师|阿姨|医生|教练|[店馆铺嫂])$`,
  'u',
)

/** Whose name it may be, in a column that has others too. */
export const isName = (text: string) =>
  tells(text) && !text.includes('*') && (isPerson(text) || fullName.test(text))

/** "招商银行 李明" and "李明（工商银行）" have a name among others. */
export const namesIn = (text: string) => [text, ...text.split(/[^\p{Script=Han}*·•．]+/u)]

/** Whoever stands above a list or in its file's name, in whatever words, and beside some of its payments. */
export const namedAbove = (title: string, others: string[]) =>
  [...new Set(others)].find(
    (name) =>
      title.includes(name.charAt(0)) &&
      isName(name) &&
      // "陈静" isn't "陈静怡", nor does she own "给陈静的钱".
      new RegExp(`(?<![给与和跟向])${[...name].join('\\s?')}(?!(?!卡)\\p{L}(?!\\p{L}))`, 'u').test(title),
  ) ?? ''

/** "李*明" is "李小明", but "李**" may be anybody of that family. */
function isNamedAs(one: string, other: string, fewestSigns: number): boolean {
  const same = [...one].filter((sign, place) => sign === other[place] && sign !== '*')
  const isHidden = (sign: string, place: number) => sign === '*' || other[place] === '*'
  const hidden = [...one].filter(isHidden)
  return (
    one.length === other.length && same.length >= fewestSigns && same.length + hidden.length === one.length
  )
}

/** What for, its owner may note beside it, and pays from there. */
export const isTransfer = /转[账帐入出存支]|汇|[跨他]行|网银(?!在线)|(手机|网上|掌上)银行/
export const isSentByHand = (words: string) => isTransfer.test(words) || words.includes('红包')
/** It counts, although it comes from one's own name, or goes there: first as a bank calls it, then as others do. */
const counted = {
  income: [/代发|^(?!.*本金).*[利结]息|收益|分红/, /报销|工资(?!卡)|薪|奖金/],
  expense: [
    /(贷款|按揭|个贷)\S{0,4}(还[款本]|归还|扣|收|本[金息])|归还贷款|还本付息|^(?!.*本金).*[利罚结]息|(手续|工本|年|账户管理|短信|服务)费/,
    new RegExp(`(?<!还\\S{0,4})(${isOfHome.source})|贷款(?![用备])|(^|\\s)还贷(?=\\s|$)`),
  ],
} as const
/** "李明 招商银行8812", whose gap a picture may not show, or "李明（工商银行）". */
const bankBehind =
  /^(\s.*|[^\p{L}]*((先生|女士)?[^\p{L}]*|(尾号|\p{Script=Han}{2,4}(银行|农信|信用社|农商行?)|(微信|支付宝)?(零钱|余额|钱包)|\p{Script=Han}{0,4}([二三]类户|[工农中建交招]行|邮储)).*|([存攒备留还]\p{Script=Han}{1,8}|本人)[)）]?|的?([跨他同]行)?(转[账帐入出]|汇[款入出])([至到]?\p{Script=Han}{2,4}银行)?|工资卡转[入来]))$/su
/** "超级网银 李明", "工商银行/李明" or "向李明转账": before the name stands only how the money went. */
export const waysBefore =
  /[^\p{L}]+|支付宝|微信|财付通|云闪付|[对收付汇]款?[方人]|户名|账[户号]|来自|红包|[转发]?[向给至从]|转[账帐入出存取支]|汇[款入出]|支[取出]|存入|现金|[跨他同本]行|行内|柜[面台]|实时|约定|普通|[小大]额|贷记|个人|超级网银|网银|互联|银联|支付平台|(储蓄|借记|信用|银行)卡|\p{Script=Han}{2,6}银行(股份有限公司)?(\p{Script=Han}{2,10}[分支]行)?|[工农中建交招]行|邮储/gu
export const isCounted = (words: string, kind: keyof typeof counted) =>
  counted[kind][0].test(words) || (!isTransfer.test(words) && counted[kind][1].test(words))

/** No name stands further behind. */
const longestWhom = 60

/** Whether somebody's own name stands there, and nobody else's. */
function names(owner: string, text: string, fewestSigns: number): boolean {
  const whom = text.slice(0, longestWhom)
  return [...whom].some((_, place) => {
    const end = place + owner.length
    return (
      isNamedAs(owner, whom.slice(place, end), fewestSigns) &&
      whom.slice(0, place).replace(waysBefore, '') === '' &&
      bankBehind.test(whom.slice(end))
    )
  })
}

export const mayBeOwner = (owner: string, whom: string) => names(owner, whom, 1) && !names(owner, whom, 2)

export const isSentByOwner = (owner: string, whom: string, words: string, hasCome: boolean) =>
  names(owner, whom, 2) && !isCounted(words, hasCome ? 'income' : 'expense')

/** Of what seems to have gone to somebody's other account. */
export const maybeToSelf = '可能是本人转账'

/** By somebody who is called so, as in "李明-招商银行(8812)", also where a surname stands before one of their names. */
export const isSentByOneOf = (names: string[], whom: string, words: string, hasCome: boolean) =>
  names
    .flatMap((name) => {
      const place = whom.indexOf(name)
      return place > 0 ? [name, whom.slice(place - 1, place + name.length)] : name
    })
    .some((name) => isCalled(names, name) && isSentByOwner(name, whom, words, hasCome))

/** Whose own money a page tells of, as the same person has sent and received it. */
export function senderToSelf(lines: string[]): string {
  const [payer = '', payee = ''] = ['付', '收'].map((side) => {
    const named = new RegExp(
      `^${side}款(?:方|人|账户|(?=户名))(?:名称|户名|姓名)?[:：\\s]*(?!\\S{0,4}银行)([\\p{Script=Han}*]{2,4})(?=$|\\s|\\p{Script=Han}{2}银行)`,
      'u',
    )
    return lines.flatMap((line) => named.exec(line)?.[1] ?? [])[0]
  })
  return isSentByOwner(payer, payee, '', false) ? payer : ''
}
