import { categoryWords } from '../../core/words'
import { knowsThing } from '../category/categoryByWords'
import { moneyAtEnd } from './money'
import { namesKind } from './names'
import { withoutNotes } from './payments'

/*
 * In a book of one's own a payment has a category, a note and an account, in whatever order and on however many lines.
 * Where two of them stand on one, the gap between them may be lost.
 */

/** Categories that only books have. */
const ofBook =
  /^(衣服饰品|居家物业|行车交通|交流通讯|学习进修|医疗保健|金融保险|其他杂项|打车租车|私家车费用|运动健身|腐败聚会|休闲玩乐|宠物宝贝|旅游度假|培训进修|数码装备|送礼请客|孝敬家长|还人钱物|慈善捐助|住房物业|互助保障|化妆护肤|职业收入|副业|兴趣|育儿|通勤|长辈|办公|孝敬|人情|居住|买菜|奶茶咖啡|咖啡奶茶|美妆|水电燃气|水电煤网?|交通出行|旅行住宿|其他收入|会员订阅|日常用品|学习用品|聚会|追星)$/

export const isOfBook = (text: string) => ofBook.test(text)
export const isKindOfBook = (text: string) => text in categoryWords || ofBook.test(text)

/** "汽车-保养" */
export function isPairOfKinds(text: string): boolean {
  const [, kind = '', part = ''] = /^(\p{Script=Han}{2,4})[-－—](\p{Script=Han}{2,3})$/u.exec(text) ?? []
  return kind in categoryWords && (namesKind(part) || knowsThing(part) || /^(老人|父母)$/.test(part))
}

/** Behind a note that tells more than the category above it. Before its number a sign or two may be lost. */
export const account =
  /(^[-－—]?|\s*[·•|｜\s]\s*)(微信(零钱|支付)?|支付宝|花呗|现金|零钱通?|余额宝?|(红包\s?)?账户余额|(\S{2,4}银行|(\S{2,4}银行\s)?[^\s·•|｜]{0,8}([行用蓄资]卡|钱包(余额)?|白条))([(（[]\d{4}[)）\]])?|一卡通|[^\s·•|｜\-－—]{0,10}([卡通户号位]|行(?=[(（[]))[\s(（[*]{0,5}\d{4}[)）\]]?|$)(\s?(\d{1,2}期|(网上)?快捷支付))?[\s·•|｜]*$/

/** The gap behind it may be lost. */
const accountFirst =
  /^((微信(钱包|零钱)|现金|\S{2}行卡|(工资|储蓄|信用)卡)\s?|(微信|支付宝|花呗|\S{2,4}银行|[^\s·•|｜]{0,8}([行用蓄资保]卡|钱包|零钱|现金))\s?[·•|｜]\s?)(?=\p{Script=Han}{2}|[a-z]{2})(?![红转支充提还取存收贷券流分奖返利])/iu
export const withoutAccount = (text: string) => text.replace(account, '').replace(accountFirst, '')

const bank =
  '(中国)?([工农中建交招]|工商银|农业银|建设银|交通银|招商银|邮储银|浦发银?|中信银?|民生银?|兴业银?|光大银?|平安银?|华夏银?|广发银?)'
const anyAccount = `((微信|支付宝)(支付|钱包|零钱|余额)?|花呗|零钱通?|余额宝|现金|(京东)?白条|${bank}行?(信用|储蓄|借记|工资)?卡?(?<=[行卡])|(信用|储蓄|借记|银行|工资|公交|饭)卡)(\\s?[(（]\\d{4}[)）]|\\s?\\d{4})?`
export const isAnyAccount = new RegExp(`^${anyAccount}$`, 'u')
const accountBehind = new RegExp(
  `(?<=[\\p{L}\\d)）]{2})(?<![到还入从用转给至])\\s*[·•|｜]?\\s*${anyAccount}$`,
  'u',
)
const accountBefore = new RegExp(
  `^${anyAccount}\\s*[·•|｜]?\\s*(?=\\p{L}{2})(?![红转支充提还取存收贷券流分奖返利主自])`,
  'u',
)

const time = '\\d{1,2}[:：]\\d{2}'
const timeAround = new RegExp(`^(\\d[\\d\\s:：./月日-]*[\\s·|]|${time})\\s*|[\\s·|]*${time}$`, 'gu')
/** What a line tells beside its amount and its time. */
const textIn = (line: string) =>
  withoutNotes(line) === line ? (moneyAtEnd(line)?.before ?? line).replace(timeAround, '').trim() : ''

const ofApp =
  /^(餐饮美食|日用百货|交通出行|充值缴费|医疗健康|教育培训|生活服务|爱车养车|运动户外|文化休闲|母婴亲子|酒店旅游|服饰装扮|美容美发|数码电器|家居家装)$/
/** "退款-羊毛围巾" and "红包-来自妈妈" aren't told by categories. */
const isOwn = (text: string) => isKindOfBook(text) && !/^(退款|红包)$/.test(text)
const isCategory = (text: string) => isOwn(text) || ofApp.test(text)
const longestCategory = 6
const gapFirst = /^(\s*[·•|｜:：/\-－—]\s*|\s?[(（]|\s+)/
const gapLast = /(\s*[·•|｜]\s*|\s+)$/

interface CategoryAndNote {
  category: string
  note: string
  isFirst: boolean
  /** Between them; nothing where it was lost. */
  mark: string
}

/** "餐饮·咖啡", "餐饮(咖啡)", "餐饮咖啡" and "咖啡 餐饮" */
function categoryAndNote(text: string): CategoryAndNote | null {
  for (const isFirst of [true, false])
    for (let length = longestCategory; length > 1; length--) {
      const category = isFirst ? text.slice(0, length) : text.slice(-length)
      const rest = isFirst ? text.slice(length) : text.slice(0, -length)
      const [gap = ''] = (isFirst ? gapFirst : gapLast).exec(rest) ?? []
      const note = (isFirst ? rest.slice(gap.length) : rest.slice(0, rest.length - gap.length)).trim()
      if (note.length > 1 && isCategory(category))
        return { category, note: withoutBracket(note, gap), isFirst, mark: gap.trim() || gap.slice(0, 1) }
    }
  return null
}

const withoutBracket = (note: string, gap: string) => (/[(（]/.test(gap) ? note.replace(/[)）]$/, '') : note)

/** "年糕·罐头" of somebody's own category, among others. */
function likeOthers(text: string, { isFirst, mark }: CategoryAndNote): CategoryAndNote | null {
  const place = isFirst ? text.indexOf(mark) : text.lastIndexOf(mark)
  const [before, behind] = [text.slice(0, Math.max(place, 0)).trim(), text.slice(place + 1).trim()]
  const [category, note] = isFirst ? [before, withoutBracket(behind, mark)] : [behind, before]
  return /^\p{L}{1,6}$/u.test(category) && note ? { category, note, isFirst, mark } : null
}

const fewest = 2

function partsIn(block: string[]) {
  const lines = block.map((line) => {
    const text = textIn(line)
    const note = text.replace(accountBehind, '').replace(accountBefore, '')
    return { line, text, note: isAnyAccount.test(text) ? '' : note }
  })
  const notes = lines.map(({ note }) => note).filter((note) => /\p{L}/u.test(note))
  const [alone = '', ...others] = notes
  const both = others.length === 0 && !isKindOfBook(alone) ? categoryAndNote(alone) : null
  return {
    lines,
    both,
    alone: others.length === 0 ? alone : '',
    isOfBook: Boolean(both) || notes.some(isOwn),
    isApart: others.length > 0,
  }
}

/** Each of them on a line of its own, and no accounts. */
export function withOwnParts(blocks: string[][]): string[][] {
  const paid = blocks.filter((block) => block.some((line) => moneyAtEnd(withoutNotes(line))))
  const told = new Map(paid.map((block) => [block, partsIn(block)]))
  const own = [...told.values()].filter(({ isOfBook }) => isOfBook)
  if (own.length < Math.max(fewest, paid.length / 2)) return blocks
  const together = own.flatMap(({ both }) => both ?? [])
  // "服饰鞋包" is a category.
  const glued = together.filter(({ mark, category, note }) => !mark && (category + note).length > 4)
  const apart = together.find(({ mark }) => mark)
  const areTogether = apart || (glued.length >= fewest && !own.some(({ isApart }) => isApart))
  return blocks.map((block) => {
    const { lines = [], both = null, alone = '' } = told.get(block) ?? {}
    const whole = both ?? (apart && likeOthers(alone, apart))
    // "还款" from or to an account moves own money.
    const isMoved = lines.some(({ note }) => /[还转提存取充]/.test(note))
    return lines.length === 0
      ? block
      : lines.flatMap(({ line, text, note }) => {
          if (!text || (!note && isMoved)) return [line]
          const parts = areTogether && note ? whole : null
          // "咖啡" tells its category by itself.
          const [first, second] =
            parts && !isKindOfBook(parts.note) ? [parts.category, parts.note] : [parts?.note ?? note, '']
          return [line.replace(text, first).trim(), second].filter(Boolean)
        })
  })
}
