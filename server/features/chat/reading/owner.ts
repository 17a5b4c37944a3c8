import { companyWords } from '../../../core/words'
import { cut, markedText, type Token } from './cut'
import type { Figure } from './figures'
import { isBetween } from './isBetween'
import { phrasesOf } from './phrases'

export type Owner = 'self' | 'partner' | 'both'

/** What else is said of a bill than what it was for. */
export interface Whose {
  owner: Owner
  /** The two share what was named: all of it is theirs. */
  isShared: boolean
  /** One of the two has given it to the other. */
  isBetween: boolean
}

/** Whoever stands before something that is done has done it: "老婆打车", not "给老婆打车" or "老婆的". */
const subject =
  /(?<![给和跟转替帮送还借为找陪问管带向同叫让请])(?:Ｐ|我(?![妈爸姐哥弟妹爷姑舅姨叔家]|奶奶))|Ｗ|(?<![他她])自己/gu
const withPartner = /[和跟与同带陪]Ｐ/u
const byPartner =
  /是Ｐ[^，,\s]{0,4}[付买出交请给]|Ｐ[付买出交请]的|Ｐ(?:请|送了?我)|花了?[他她]¤|Ｐ(?:刷|掏|结)的?|¤[^¤]*(?:Ｐ(?:自己)?[付出掏刷结]|[记算]在?Ｐ)/u
/** "老周体检 单位报了一半 自己掏了260" */
const ofPartnerThemselves = /(^Ｐ(?!的)[^我Ｗ]*)自己(?=[掏付出交])/u
/** "老公爱吃的鱼" */
const likedByPartner = /Ｐ最?(?:爱|喜欢|想)[吃喝]的/gu
const paidBack = /(?:单位|公司)[^，,\s¤]{0,2}报[^，,\s¤]*/gu
/** Said behind the amount: "算共同的", "记我俩的", "家里的". */
const ofBoth =
  /¤[^¤]*(?:Ｗ|共同|(?<=¤)共$|一家(?:.口|人|子)$|公用|公共(?:的|支出|$)|[俩两]个?人(?:的|头上)|(?<![^，,\s¤算])(?<!不算)家里的$)/u
/** Nothing more is said behind it. */
const ofThisAlone = /¤\s*[，,]?\s*(?:是|算)?(?:Ｗ|共同?|公[用共]|[俩两]个?人|家里)的?$/u
/** "两个人的晚饭46", "两口子吃饭88" */
const forBoth = /(?:^|[，,\s])(?:[俩两]个?人的|[俩两]口子(?!¤))[^，,\s¤]*¤/u
const forPartner = /[给为帮替送请]Ｐ/u
const toMe = /Ｐ.{0,4}(?:[转发打还]来|[转发还]我|给我[转发打还¤])|收[到了]?Ｐ/u
/** Nobody else has been named yet, so it is the other one of the two. */
const pronoun = /(?<![^，,。、\s¤])[他她](?=[^们的])/gu

const shares = /平[摊分]|[均分]摊|对半(?!砍)|[一各每]人?[付出]?一半|AA|(?:各|每人)[付出]/iu
const halves = /对半|一半/u
/** "我那份110", "各付45": what is named is no more than one of them has paid. */
const ownShare =
  /各[付出]各的|我(?:[那这的]?[份半]|[付出交转掏]|¤)|(?:每人|人均|下来|一[人位]|各[付出])[^，,\s¤\d]{0,2}¤|¤[每一][人位](?![付出\d]|一半)/u
const manyShare = /(?:[三四五六七八九十\d]|几)[个人家]|两家|仨|大家|合伙|[他她]们/u
const twoShare = /Ｗ(?=平|[均分]摊|对半|AA|[一各每])/iu
const withSomeone = /[和跟与同](?![^，,\s¤]{0,4}Ｐ)/u
const ofTwo = /Ｗ|[俩两]个?人|Ｐ/u

/** Whose it is where people share it: two without anybody else are those who keep the book. */
function ownerOfShare(said: string): Owner | null {
  if (!shares.test(said)) return null
  if (ownShare.test(said) || manyShare.test(said)) return 'self'
  if (twoShare.test(said)) return 'both'
  if (withSomeone.test(said)) return 'self'
  return ofTwo.test(said) || halves.test(said) ? 'both' : null
}

/** Whose a bill is; in what is said "Ｐ" is the partner, "Ｗ" the two together and "¤" the amount. Who has been spoken of last goes on where nobody is named. */
export function ownerOf(told: string, last: Owner): Owner {
  const share = ownerOfShare(told)
  if (share) return share
  const said = told.replace(pronoun, 'Ｐ')
  if ([toMe, forPartner].some((way) => way.test(said))) return 'self'
  if (ofBoth.test(said)) return 'both'
  if (byPartner.test(said)) return 'partner'
  if (companyWords.test(said.replace(paidBack, ''))) return 'self'
  if (withPartner.test(said) || forBoth.test(said)) return 'both'
  const before = said.slice(0, said.indexOf('¤')).replace(ofPartnerThemselves, '$1')
  const subjects = before.replace(likedByPartner, '').match(subject)
  if (!subjects) return last
  return subjects.at(-1) === 'Ｐ' ? 'partner' : subjects.at(-1) === 'Ｗ' ? 'both' : 'self'
}

/** What these figures say of whose their bills are. */
export function whoseAre(
  sentence: string,
  today: string,
  partnerNames: string[],
  amounts: Figure[],
): Whose[] {
  const tokens = cut(sentence, today, partnerNames, amounts)
  const found: Whose[] = []
  let last: Owner = 'self'
  let earlier: Token[] = []
  for (const line of linesOf(tokens)) {
    const phrases = phrasesOf(line)
    for (const { before, after } of phrases) {
      const told = before.some(({ kind }) => kind !== 'pause') ? before : [...earlier, ...before]
      const said = `${markedText(told)}¤${markedText(after)}`.replace(/\s*¤\s*/, '¤').trimStart()
      // Of another day "我们" says nothing.
      const isOtherDay = last === 'both' && before.some(({ kind }) => kind === 'day')
      const owner = ownerOf(said, isOtherDay ? 'self' : last)
      const share = ownerOfShare(said)
      found.push({ owner, isShared: share === 'both', isBetween: isBetween(said) })
      // "水果38我们的，酸奶12" says nothing of the yoghurt, nor does "水果38一人一半".
      if (!share && !ofThisAlone.test(said)) last = owner
      earlier = []
    }
    if (phrases.length === 0) earlier = line
  }
  const owner = ownerOfAll(tokens)
  return owner ? found.map((whose) => ({ ...whose, owner })) : found
}

function linesOf(tokens: Token[]): Token[][] {
  const lines: Token[][] = [[]]
  for (const token of tokens) {
    if (token.kind === 'pause' && token.text.includes('\n')) lines.push([])
    else lines.at(-1)?.push(token)
  }
  return lines
}

const ownerOfMark: Record<string, Owner> = { Ｐ: 'partner', 我: 'self' }

/** "都是我们一起的" or "都算共同的" at the end says it of all that was told before. */
function ownerOfAll(tokens: Token[]): Owner | null {
  const end = markedText(tokens.slice(tokens.findLastIndex(({ kind }) => kind === 'amount') + 1))
  const [, counted] = end.match(/都(?:[算记][在成]?|是(?=家里的))(Ｐ|Ｗ|我|公用|两个?人|家里)/u) ?? []
  const [, paid] = end.match(/(?:都是|[，,\s])(Ｐ|Ｗ|我)(?:一起|Ｗ)?[^，,\s]{0,2}[付买出交请]?的$/u) ?? []
  const who = counted ?? paid
  return who ? (ownerOfMark[who] ?? 'both') : null
}
