import { isCalled, isPetNameOf } from '../../core/givenNameOf'
import { partnerWords } from '../../core/words'
import { toldApart } from '../chat/namesOfPartner'
import { isSentByOneOf, maybeToSelf } from './owner'

/* Money that goes from one of the two to the other stays with them: neither has spent or earned it. */

const betweenTheTwo = '你们之间的转账'

const wish =
  '(((生日|节日|新年|新春|周年|纪念日|七夕|[\\u4e00-\\u9fff]{2}节|520|1314)\\s?)*快乐|520|1314|我?爱你|辛苦[了啦]?)'
const share = '((这个|本)?月|\\d{1,2}月份?)?的?(生活费|零花钱|家用|红包|差额)'
/** "转账给沈嘉树" and "*嘉树" name 嘉树 alone, and "老公转来的生活费", "11月家用 老公" or "老婆520快乐" the partner of whoever says so. */
const movedTo = new RegExp(
  `^(${share}\\s)?(我\\s?(→|->)\\s?)?(微信|支付宝|云闪付)?(转账|红包)?[-－—:：\\s]*(${wish}|(发|转)?给|转|来自)?[*\\s，,]*`,
)
const movedBy = new RegExp(
  `[\\s，,]*${wish}?([转发打给塞交寄汇拿带](回?[来家]?|过来|给我|我)[的了]?|\\s?(→|->)\\s?我)?(的?\\s?${share})?$`,
)
/** "晴晴家用" and "航航转账" */
const allowance = new RegExp(`(?<=\\S)的?(${share}|转账)$`)
/** "子昂给房租" and "给嘉怡 房租": who pays the rest of it tells that it was paid. */
const partOfCosts =
  /(?<=^[转发]?给\S{1,4}\s?|^\S{1,4}[转给][了来我的]{0,2})(\d{1,2}月)?(房租|水电费?|菜钱|饭钱|伙食费)(的?一半)?$/
/** Also as people keep them among their contacts: "亲爱的老婆", "老公大人", "媳妇❤️". */
const isPartner = new RegExp(`^(我的?|亲爱的)?(${partnerWords})(大人)?[^\\p{L}\\p{N}]*$`, 'u')

/** "沈嘉树(135***@qq.com)" */
const account = /[(（][^()（）]*[\d*@][^()（）]*[)）]$/

/** Behind it stands whoever has got it, as an app calls them. */
const isSentTo = /^(转账|云闪付转账)?[-－—:：\s]*转给|^云闪付转账/

const longestFullName = 3
const ofFamily = /^的?(爸|妈|爹|爷爷|奶奶|公公|婆婆|哥|姐|弟|妹)/
/**
 * Whom money went to may stand before what for, and pictures lose the gap between them: "沈嘉树装修阳台", but "沈嘉树妈妈"
 * is somebody else.
 */
const beginsWithOne = (names: string[], said: string) =>
  [...names.map((name) => name.length), longestFullName].some(
    (length) => isCalled(names, said.slice(0, length)) && !ofFamily.test(said.slice(length)),
  )

/** A note of "老婆" or "晴晴" alone may tell for whom something was bought. What somebody calls themselves comes first. */
function namesOnly([nickname, ...names]: string[], said: string, isNote: boolean): boolean {
  const name = said.replace(partOfCosts, '').replace(movedTo, '').replace(movedBy, '').replace(allowance, '')
  return (
    isCalled(names, name.replace(account, '')) ||
    (!(isNote && name === said) && isPartner.test(name)) ||
    (name !== said && isPetNameOf(nickname ?? '', name))
  )
}

/** Who has paid or got it, and how. */
export interface Sent {
  /** Where a note names the bill. */
  party?: string
  /** Whose account it came from or went to, unless it was earned or spent whoever that is. */
  holder?: string
  /** The list is of somebody else, who has left out what only went to another account of theirs. */
  isOfOther?: boolean
  /** From one person to another, or between accounts. */
  isTransfer?: boolean
}

export interface Told {
  flow_type: 'income' | 'expense'
  /** What it is called in a file, or in a picture. */
  remark?: string
  name?: string
  sent?: Sent
  /** Only files of this app have it, and their bills were told by people. */
  ownership?: unknown
}

/** Tells why a bill that one of the two has found may be none, whichever of them the file or the picture is of. */
export function keptByThem(finder: string, partner: string | null): (bill: Told) => string {
  const finders = toldApart([finder])
  const partners = toldApart([partner ?? ''])
  const called = [partner ?? '', ...partners]
  // "小本→安娜 12月差额" in a list that both keep: one of the two is whoever reads it.
  const withMe = (text: string) => (finder ? text.replace(finder, '我') : text)
  return ({ remark = '', name = '', sent = {}, ownership, flow_type }) => {
    const { party = '', holder = '', isOfOther, isTransfer } = sent
    if (ownership) return ''
    const said = name || remark
    const hasCome = flow_type === 'income'
    // In a picture a wallet may stand where its owner would.
    const named = name ? [name.replace(movedTo, ''), party] : isTransfer ? [remark] : []
    const isWithFinder =
      isSentByOneOf(finders, holder, '', hasCome) ||
      named.some((whom) => isSentByOneOf(finders, whom, said, hasCome))
    if (isWithFinder) return isOfOther ? betweenTheTwo : maybeToSelf
    const isBetween =
      partner !== null &&
      (namesOnly(called, withMe(remark.replace(party, '').trim()), true) ||
        ((isTransfer || isSentTo.test(said)) && beginsWithOne(partners, said.replace(movedTo, ''))) ||
        [name, party, holder].some((one) => namesOnly(called, one, false)))
    return isBetween ? betweenTheTwo : ''
  }
}
