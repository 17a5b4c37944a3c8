import {
  givenNameOf,
  isCalled,
  isFamilyName,
  isPetNameOf,
  mayBeOfFamily,
  mayBeSame,
} from '../../core/givenNameOf'
import { partnerWords } from '../../core/words'
import { toldApart } from '../chat/namesOfPartner'
import { isSentByOneOf, maybeToSelf, waysBefore } from './owner'
import type { LeftOut } from './payments'

/* Money that goes from one of the two to the other stays with them: neither has spent or earned it. */

const betweenTheTwo = '你们之间的转账'
const maybeBetween = `可能是${betweenTheTwo}`
/** A bank has moved it to another account of the same person, as their whole name tells. */
export const toSelf = '本人转账'

/** All that may stand beside a name where money has gone or come, as in "收到嘉树的转账" and "老公转来的11月家用". */
const how = new RegExp(
  [
    '(((生日|节日|新年|新春|周年|纪念日|七夕|[\\u4e00-\\u9fff]{2}节|520|1314)\\s?)*快乐|520|1314|我?爱你|辛苦[了啦]?)',
    '的?((这个|本)?月|\\d{1,2}月份?)?的?(生活费|零花钱|家用|红包|差额|转账|汇款)',
    '([转汇](?![账帐入出存取支款])|上交|[发打给塞交寄拿带付])(回?[来家]|过来|给|了)*我?[的了]?',
    ...['收到', '[我你您]', waysBefore.source],
  ].join('|'),
  'gu',
)
/** "A雯雯" stands first among somebody's contacts. */
const toStandFirst = /(?<![A-Z])A{1,4}(?=\p{Script=Han})/giu
/** No name stands further behind. */
const longestWhom = 60
const isHow = (text: string) => text.replace(how, '') === ''
/** "子昂给房租" and "给嘉怡 房租": who pays the rest of it tells that it was paid. */
const partOfCosts =
  /(?<=^[转发]?给\S{1,4}\s?|^\S{1,4}[转给][了来我的]{0,2})(\d{1,2}月)?(房租|水电费?|菜钱|饭钱|伙食费)(的?一半)?$/
/** Also as people keep them among their contacts: "亲爱的老婆" and "老公大人". */
const isPartner = new RegExp(`(我的?|亲爱的)?(${partnerWords}|^[他她](?=[转给]))(大人)?`, 'u')

/** "生日快乐宝贝" is written to "表妹思琪" and "闺蜜小雨", too. */
const isKinOrFriend = /[爸妈爷奶舅姨姑叔伯婶哥姐弟妹侄甥]|闺蜜|同[学事]|朋友|[儿孙][子女]/
const saidToKin = /宝贝|亲爱的(?!老[婆公])/g

/** "沈嘉树(135***@qq.com)" */
const account = /[(（][^()（）]*[\d*@][^()（）]*[)）]$/

/** "来自牧歌的转账" of "滑雪票-来自牧歌的转账" */
const waysIn = (text: string) => text.split(/[-－—]/).filter((part) => /^来自|^收到|给|转账/.test(part))

/** Behind it stands whoever has got it, as an app calls them. */
const isSentTo = /转给|^云闪付转账/
const relative = '爸|妈|爹|爷爷|奶奶|公公|婆婆|哥|姐|弟|妹|嫂|叔|伯|婶|姨|舅|姑(?!娘)'
/** "小满妈妈" and "老周家大嫂" */
const ofFamily = new RegExp(`^(家?的?|[他她])[大二三四小老]?(${relative})`)
/** "老周家族群-大哥": behind the group stands who has sent it. */
const group = /^\S*群[-－—]/u
/** Buses have numbers: "5路" is nobody called so. */
const isLine = /\d路/
const ofRelative = new RegExp(relative)

/** What stands behind one of somebody's names, where a text has nothing before that but how money went. */
const behind = (names: string[], text: string) =>
  names.flatMap((name) => {
    const place = text.indexOf(name)
    const end = place + name.length
    const isFirst = [place, place - 1, place - 2].some(
      (from) =>
        from >= 0 &&
        // "和小本" was with them, whoever else has it for a surname.
        (from === place || text[from] !== '和') &&
        isCalled(names, text.slice(from, end)) &&
        isHow(text.slice(0, from)),
    )
    return isFirst ? text.slice(end) : []
  })

/** "陆志峰" of "收到陆志峰的转账" and "陆志峰 饭钱" may be 阿峰. A wallet may hide his surname, as "*志峰". */
const mayName = (person: string, text: string) =>
  person !== '' &&
  text
    .slice(0, longestWhom)
    .replace(toStandFirst, '')
    .split(/[\s:：·/()（）-]+/)
    .some((whom) => mayBeSame(person, whom) || mayBeSame(person, whom.replace(how, '')))

const isShortFor = (nickname: string, text: string) =>
  /^\p{Script=Han}{2,}$/u.test(text) &&
  nickname.length >= text.length + 2 &&
  nickname.startsWith(text) &&
  !ofRelative.test(text)

/** Which of the two may be called as the head of a list tells: "微信昵称：[峰哥]" or "姓名：陆志峰". */
export function whoseIs(owner: string, [finder, partner]: [string, string]): Sent['whose'] {
  const isOf = (name: string) =>
    name !== '' &&
    owner !== '' &&
    (owner.includes(name) || isCalled([owner], name) || mayBeSame(name, owner) || mayBeSame(owner, name))
  return isOf(finder) === isOf(partner) ? null : isOf(finder) ? 'finder' : 'partner'
}

/** Who has paid or got it, and how. */
export interface Sent {
  /** Where a note names the bill. */
  party?: string
  /** Whose account it came from or went to, unless it was earned or spent whoever that is. */
  holder?: string
  /** The list is of somebody else, who has left out what only went to another account of theirs. */
  isOfOther?: boolean
  /** Whose list it is, where its head names one of the two. */
  whose?: 'finder' | 'partner' | null
  /** From one person to another, or between accounts. */
  isTransfer?: boolean
  /** Whoever is named, a shop has got it. */
  isSpent?: boolean
  /** All that a picture shows beside it. */
  words?: string
  /** A bank or the like lists it, and whoever else has paid or got it under their whole name. */
  isOfAccount?: boolean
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
  const isWholeName = givenNameOf(finder) !== ''
  // "小本→安娜 12月差额" in a list that both keep: one of the two is whoever reads it.
  const withMe = (text: string) =>
    finders.reduce((told, name) => told.replace(name, '我'), text.replace(toStandFirst, ''))
  /** A note of "老婆" alone may tell for whom something was bought. */
  function namesPartner(text: string, isNote = false): boolean {
    const told = withMe(text.replace(partOfCosts, '').replace(account, ''))
    const beside = told.replace(isPartner, '')
    const whom = told.replace(how, '')
    return (
      behind(partners, told).some(isHow) ||
      (beside !== told && isHow(beside) && !(isNote && !/\p{L}/u.test(beside))) ||
      (whom !== told &&
        !isLine.test(told) &&
        isPetNameOf(partner ?? '', whom) &&
        !mayBeOfFamily(partner ?? '', whom))
    )
  }
  /** "小满不吃辣" is how 小满 calls herself elsewhere. */
  const isNamedFirst = (names: string[], text: string) =>
    behind(names, text).some((rest) => !ofFamily.test(rest))
  return ({ sent = {}, ownership, flow_type, ...told }) => {
    const { isOfOther, whose, isTransfer, isSpent, words = '', isOfAccount } = sent
    if (ownership || isSpent) return ''
    const [remark = '', name = '', party = '', holder = ''] = [
      told.remark,
      told.name,
      sent.party,
      sent.holder,
    ].map((text) => text?.replace(group, ''))
    const said = name || remark
    const hasCome = flow_type === 'income'
    // In a picture a wallet may stand where its owner would, who may stand below what it was for.
    const below = isTransfer || isOfAccount ? words.split(' ') : []
    const named = name ? [name, ...below] : isTransfer ? [remark] : []
    const own = [
      ...(isSentByOneOf(finders, holder, '', hasCome) ? [holder] : []),
      ...named.filter((whom) => isSentByOneOf(finders, whom, `${said} ${words}`, hasCome)),
    ]
    if (own.length > 0 && isOfOther) return betweenTheTwo
    // Of an app's picture nobody knows whose it is, but "跨行转入" is what a bank says.
    const isOfBank = !name || isOfAccount || /行/.test(words)
    const isSure = isTransfer && isWholeName && isOfBank
    if (own.length > 0) return isSure && own.some((whom) => whom.includes(finder)) ? toSelf : maybeToSelf
    if (partner === null) return ''
    const isBetween =
      namesPartner(
        remark
          .replace(party, '')
          .replace(isKinOrFriend.test(party) ? saidToKin : '', '')
          .trim(),
        true,
      ) ||
      [name, party, holder, ...below, ...below.flatMap(waysIn)].some((text) => namesPartner(text)) ||
      ((isTransfer || isSentTo.test(said)) &&
        [said, party].some(
          (text) =>
            isNamedFirst(partners, withMe(text)) ||
            // Nobody sends anything to themselves in an app: it is the partner's.
            ((isOfOther || name) &&
              whose !== 'finder' &&
              isNamedFirst(finders, text.replace(toStandFirst, ''))),
        ))
    if (isBetween) return betweenTheTwo
    // "给你们买水果" is for both.
    if (!isTransfer || /[你您]们/.test(said)) return ''
    // "老杨" and "森森" may be 杨树森, and he may be listed so where the other knows him as one of them.
    const whom = [name, party, holder, ...below]
    const other = whose === 'partner' ? finder : partner
    // "爸爸体检费" beside "杨建国", who has his name in common with all of 老杨's family.
    if (isFamilyName(other) && ofRelative.test(remark.replace(party, ''))) return ''
    if (whom.some((text) => mayName(other, text))) return maybeBetween
    // In a picture of the partner's "来自梅子" may be whoever calls herself "梅子黄时雨".
    if (name && whose !== 'finder' && isShortFor(finder, said.replace(how, ''))) return maybeBetween
    // "陆志峰" in the list of a bank that doesn't tell whose account it is.
    const isOwn = !isOfOther && !isFamilyName(finder) && whose !== 'partner'
    if (isOwn && mayName(finder, holder)) return maybeToSelf
    return isOfAccount && whose !== 'finder' && whom.some((text) => mayName(finder, text)) ? maybeBetween : ''
  }
}

export const isFromPartner = ({ doubt, flow_type }: { doubt: string; flow_type: string }) =>
  doubt === betweenTheTwo && flow_type === 'income'

/** What went from one account of somebody to another one is no bill. */
export function withoutOwn<Bill extends { doubt: string; in_book: boolean; remark?: string; name?: string }>({
  bills,
  leftOut,
}: {
  bills: Bill[]
  leftOut: LeftOut[]
}): { bills: Bill[]; leftOut: LeftOut[] } {
  const isOwn = ({ doubt, in_book }: Bill) => doubt === toSelf && !in_book
  const own = bills.filter(isOwn)
  return {
    bills: bills.filter((bill) => !isOwn(bill)),
    leftOut: [
      ...leftOut,
      ...own.map(({ remark = '', name = remark }) => ({ reason: 'moved' as const, name })),
    ],
  }
}
