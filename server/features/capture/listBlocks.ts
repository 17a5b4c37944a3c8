import { amountsLast } from './amountColumn'
import { noticesIn } from './bankNotices'
import { transfersIn } from './chatTransfers'
import { withoutCut, withoutHalfAmount, withoutHalfName, withoutNameless } from './cutWords'
import { inParts } from './inParts'
import { textOf, unread, written } from './listLines'
import { rowsIn } from './listRows'
import { toldIn, weekday } from './moments'
import { moneyAtEnd } from './money'
import { namesNothing, tells } from './names'
import { withNumberedNames, withoutPartsOfLoan } from './noAmounts'
import { orderIn, withoutNumbers, withoutParts } from './onePayment'
import { cardsIn } from './orderCards'
import { withOwnShares } from './ownShares'
import { button, isRefund, neverPaid, paidInAll } from './payments'
import {
  cellsOf,
  titleAmong,
  withoutPayers,
  withoutPictures,
  withPlainDays,
  withWholeDays,
  withWholeNames,
} from './screenParts'
import {
  centre,
  hasAmount,
  heightOf,
  linesOf,
  median,
  middle,
  sizeOf,
  type Word,
  widthOf,
} from './screenWords'

/** What stands together in a list, such as the lines of one payment: from top to bottom, column after column. */
export function blocksOf(words: Word[]): string[][] {
  const notices = noticesIn(linesOf(words).map(textOf))
  if (notices.length > 0) return notices
  const read = withNumberedNames(withoutPartsOfLoan(words.map(plain)))
  const all = withoutNameless(
    withRefunds(
      withOtherSigns(
        withoutHalfAmount(withoutHalfName(withHiddenDots(withoutFloating(read))).map(withoutCut)),
      ),
    ),
  )
  const title = titleAmong(all)
  const transfers = transfersIn(withoutStatus(all))
  if (transfers.length > 0) return transfers
  const page = withPaidPrices(title ? all.filter((word) => middle(word) > title.bottom) : withoutStatus(all))
  const own = withoutParts(
    withoutButtons(withoutNumbers(withoutTabs(withoutLinks(withToday(page))))).flatMap(cellsOf),
  )
  const order = orderIn(own, title?.text) ?? inParts([...(title ? [title] : []), ...own])
  if (order) return [order]
  const lists = columnsOf(
    withWholeNames(
      withPlainDays(withWholeDays(withoutCalendar(withoutPictures(withoutPayers(withOwnShares(own)))))),
    ),
  )
  return [...(title ? [[title.text]] : []), ...lists.flatMap((list) => columnBlocks(list, title?.text))]
}

/** In a conversation "11:58" stands in the middle, below no name: it is a time of today. */
function withToday(words: Word[]): Word[] {
  const alone = linesOf(words).flatMap((line) => (line.length === 1 ? line : []))
  const others = words.filter(({ text }) => !timeAlone.test(text))
  const isAlike = (one: number, other: number) => Math.abs(one - other) < 4
  const [start, end] = [
    Math.min(...words.map(({ left }) => left)),
    Math.max(...words.map(({ right }) => right)),
  ]
  const isToday = (word: Word) =>
    timeAlone.test(word.text) &&
    Math.abs(centre(word) - (start + end) / 2) < end / 5 &&
    others.some((other) => alone.includes(other) && isAlike(centre(other), centre(word))) &&
    !others.some((other) => isAlike(other.left, word.left))
  return words.map((word) =>
    alone.includes(word) && isToday(word) ? { ...word, text: `今天 ${word.text}` } : word,
  )
}

/** Above all amounts it is the title of a page, below each message a way to that. */
function withoutLinks(words: Word[]): Word[] {
  const highest = Math.min(...words.filter(({ text }) => hasAmount(text)).map(({ top }) => top))
  return words.filter(({ text, top }) => top < highest || !/^(账单|交易|订单|支付)详情\W?$/.test(text))
}

/** "更多 查看物流·去评价" are three, but "交易关闭" and "已退款" tell what has become of an order. */
const areShort = (text: string) =>
  /^(\p{Script=Han}{2,6}([\s·•|]+|$))+$/u.test(text) && ![neverPaid, isRefund].some((form) => form.test(text))

/** Below what was paid for an order whatever stands beside one can be tapped too, as "退款详情" beside "再来一单". */
function withoutButtons(words: Word[]): Word[] {
  const lines = linesOf(words)
  const [start, end] = [
    Math.min(...words.map(({ left }) => left)),
    Math.max(...words.map(({ right }) => right)),
  ]
  // Whatever they are called, they end where the amount does.
  const areAtEnd = (line: Word[]) =>
    line.every(({ text, left }) => areShort(text) && left > start + (end - start) / 4) &&
    end - (line.at(-1)?.right ?? 0) < heightOf(line[0] as Word) * 2
  const others = lines.filter((line, place) => {
    const [areButtons, areLast] = [line.some(({ text }) => button.test(text)), areAtEnd(line)]
    const isBelowSum = paidInAll.test(textOf(lines[place - 1] ?? []))
    return isBelowSum ? areButtons || areLast : areButtons && areLast
  })
  return words.filter(
    (word) => word.text && !button.test(word.text) && !others.some((line) => line.includes(word)),
  )
}

/** A round button may lie on a list: its arrow is read as "个", and has no like below or above. */
function withoutFloating(words: Word[]): Word[] {
  const [start, end] = [
    Math.min(...words.map(({ left }) => left)),
    Math.max(...words.map(({ right }) => right)),
  ]
  const signs = words.filter(
    (word) =>
      /^(?![收支进出入付退借贷])\p{L}$/u.test(word.text) && centre(word) > start + (end - start) * 0.8,
  )
  return signs.length === 1 ? words.filter((word) => !signs.includes(word)) : words
}

const timeAlone = /^\d{1,2}[:：]\d{2}$/

/** The phone's own time, its signal, and what is left of its battery, whose pictures may be read as "三口". */
function withoutStatus(words: Word[]): Word[] {
  const [first = []] = linesOf(words)
  const isStatus =
    /^(?![今昨前]天)\D{0,2}\d{1,2}[:：]\d{2}(?!.*((?![三川口日目回一]{2})\p{Script=Han}{2}|[¥￥]|\.\d\d))/u.test(
      textOf(first),
    )
  return isStatus ? words.filter((word) => !first.includes(word)) : words
}

const fewestTabs = 3

/** "首页 账单 统计 我的" at the lower edge, with a picture above each that may be read as "11". */
function withoutTabs(words: Word[]): Word[] {
  const last = linesOf(words).at(-1) ?? []
  const areTabs =
    last.length >= fewestTabs &&
    last.some(({ text }) => /^(我的?|首页|账单|明细|订单)$/.test(text)) &&
    last.every(({ text }) => /^\p{Script=Han}{1,4}$/u.test(text))
  const isPicture = (word: Word) =>
    word.text.length <= 3 &&
    last.some((tab) => Math.abs(centre(tab) - centre(word)) < 8 && tab.top - word.bottom < heightOf(tab) * 2)
  return areTabs ? words.filter((word) => !last.includes(word) && !isPicture(word)) : words
}

/** Rare signs are read as others that look alike, and so are those whose upper half is hidden. */
const meant = {
  哗哩: '哔哩',
  凯厘: '凯俚',
  耗牛: '牦牛',
  糟粑: '糌粑',
  穆糟: '醪糟',
  颗条: '粿条',
  颗汁: '粿汁',
  损蛋: '掼蛋',
  荒荽: '芫荽',
  忙果: '杧果',
  般子: '骰子',
  筒蒿: '茼蒿',
  鹤鹑: '鹌鹑',
  驼鸟: '鸵鸟',
  塘瓷: '搪瓷',
  唐心蛋: '溏心蛋',
  唐心卤蛋: '溏心卤蛋',
  攒蛋: '掼蛋',
  笔笔赞: '笔笔攒',
  灿米: '籼米',
  味噜: '味噌',
  臭鳅鱼: '臭鳜鱼',
  烤佬佬: '栲栳栳',
  花饶饶: '花饽饽',
  苡蓉: '苁蓉',
  片仔廣: '片仔癀',
  黄疽: '黄疸',
  强裸: '襁褓',
  辩子: '辫子',
  繡裙: '襦裙',
  儒裙: '襦裙',
  丝双约: '丝双绉',
  素约缎: '素绉缎',
  阿嘛: '阿嫲',
  坤面: '抻面',
  人民巾: '人民币',
  超币: '超市',
  商尸: '商户',
  余额玉: '余额宝',
  自动赞: '自动攒',
}
const misread = new RegExp(Object.keys(meant).join('|'), 'g')

/**
 * What no letters were found in, or a long gap, tells nothing and takes long. A small "¥" may be read as "?" or "*",
 * "12,680.45" with two dots, and a wide dash as "一"; the gap between two days may be lost.
 * Before an amount the dash of a name that goes on below would pass for a minus, and the end of “iCloud+” for a plus.
 */
const plainText = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/[‧∙]/g, '·')
    .replace(/(?<=\d)：(?=\d\d)/g, ':')
    .replace(/^[●•·○〇◎)）:：]\s*(?=\S)|^[<‹〈]($|(?=\p{Script=Han}{2,}$))/u, '')
    // Behind the card that paid the rest.
    .replace(/(?<=\d[\])）])\s?(红包|[一-龥]{0,4}券)?(优惠|立减|抵扣)[¥￥]?\d+(\.\d+)?元?$/, '')
    // The frame around "工资".
    .replace(/^[「『](?!.*[」』])\s*(?=\S)/, '')
    .replace(/^([^「『【]{2,4})[」』】]$/, '$1')
    // An arrow leads on; behind "已完成 13.90元" it may be read as half a bracket.
    .replace(/(?<=\S)\s*([>›〉]|(?<!《.*)》|(?<=(\d元|\.\d\d))(?<![(（].*)[)）])+$/, '')
    .replace(/^([^()（）]*[(（][^()（）]*[)）])[)）]+$/, '$1')
    .replace(/(?<=\([^()（）]*)）/g, ')')
    .replace(/^己(?=\p{Script=Han}{2}$)/u, '已')
    // Where a name had no room.
    .replace(/(?<=\p{L}\s?)[.．·•。，：]{2,}(?=$|\s?[-+][¥￥]?\d)/u, '···')
    // The first stroke of "旧" or "川" may be read alone, too.
    .replace(/(?<=\p{Script=Han})[Il](?=\p{Script=Han})/gu, '')
    .replace(misread, (word) => meant[word as keyof typeof meant])
    // A "跤" is often not seen at all.
    .replace(/(?<![防耐抗])摔(?=[服馆鞋垫])/, '摔跤')
    .replace(/[丨│]/g, '|')
    // Behind what has become of an order, before a bin.
    .replace(/(?<=^\p{Script=Han}{2,6})\s?[|｜]$/u, '')
    .replace(/(?<=^[支收出入]\s?)O$/, '0')
    .replace(/(?<=^|[\d,./\s])q+(?=[\d,.]|$)/g, (nines) => '9'.repeat(nines.length))
    .replace(
      /(?<=(^|[\s\d])(财付通|支付宝|云闪付|美团|(京东|美团|微信|抖音)支付|[退还][货款]))一(?=\p{Script=Han}{2})/u,
      '-',
    )
    // "支付宝-—树药店", "—点点" and "快捷支付|—卡通6621"
    .replace(/(?<=^|[|]\s?|[^-－—][-－])—(?=\p{Script=Han}{2})/gu, '一')
    .replace(/(?<=\p{Script=Han}{2})(?<!星期)\s?[-－—，,]$|(?<=[a-z])\+$/u, '')
    // "快车已完成" has lost its gap, too.
    .replace(/(?<=^\p{Script=Han}{0,4}([快专拼风租约惠]车|代驾|骑行))(?=(已|待)\p{Script=Han}{2}$)/u, ' ')
    // The gap before whom it went to may be lost.
    .replace(/^((手机|网上|掌上)银行转账|[跨他]行[汇转]入)(?=\p{Script=Han}{2,3}$)/u, '$1 ')
    .replace(/(?<=\p{Script=Han})[x×](?=\d{1,2}$)/u, ' x')
    .replace(/^(\d{2}[-/]\d{2})\s?(\d{2}[-/]\d{2})(?!\d)\s?/, '$1 $2 ')
    // "11/05 6615"
    .replace(/^(\d{2}[-/]\d{2})(?=\d{4}$)/, '$1 ')
    .replace(/^工资(?=\p{Script=Han}{3,}(公司|集团)$)/u, '工资 ')
    // Of whoever has paid there by code, too little has had room.
    .replace(/(?<=^\S*二维码[收付]款)[-－—](来自|给)?(\p{L}?\s*[.．·•:：…]+)?(?=$|[-+]\d[\d,]*\.\d\d$)/u, '')
    // "周四 12.31" is no amount.
    .replace(/^((?:周|星期)[一二三四五六日天])\s?(1[0-2]|0?[1-9])[./](3[01]|[12]\d|0?[1-9])$/, '$2月$3日 $1')
    // "信用卡还款-8830" beside an amount is none.
    .replace(/(?<=(信用|储蓄)卡\p{Script=Han}{0,4})[-－—]\d{4}$/u, '')
    // "一卡通5512 12-15"
    .replace(/(?<=(卡通?|尾号)\d{4})(?=\d{1,2}([-/]\d{2}|月))/, ' ')
    .replace(/(?<=\d)[.，](?=\d{3}\.\d{2}(?!\d))/g, ',')
    .replace(/^([-+−–]?)\s?([¥￥])\s?(?=\d)/, '$1$2')
    .replace(/^(?=[\d,]+\.\d{2}\s?CR$)(\S+?)\s?CR$/, '+$1')
    .replace(/^([-+−–]?)(?:[?？]|(?<=[-+−–])\*)(?=\d[\d,]*(\.\d+)?$)/, '$1¥')

function plain(word: Word): Word {
  const text = plainText(word.text)
  const isShorter = text !== word.text && word.text.startsWith(text) && /\p{Script=Han}\W*$/u.test(text)
  const part = isShorter ? widthOf(text) / widthOf(word.text) : 1
  return {
    ...{ ...word, text, left: beginOf(word), right: word.left + (word.right - word.left) * part },
    ...(/^[●•·○〇◎]\s*\S/.test(word.text) && { hasDot: true }),
  }
}

/** Behind the dot before a place where a ride has led. */
const beginOf = (word: Word) => (/^[●○]\s*\S/.test(word.text) ? word.left + heightOf(word) * 0.8 : word.left)

/** Pixels between the ends of two amounts in a column. */
const edge = 5

/** The reader knows no "£" and no "€": among amounts with "¥" one without it is as wide as if it had a sign. */
function withOtherSigns(words: Word[]): Word[] {
  const marked = words.filter(({ text }) => /^[-+−–]?[¥￥]\d/.test(text))
  return words.map((word) => {
    const text = word.text.replace(/^([-+−–]?)(?=\d[\d,]*\.\d{2}$)/, '$1¤')
    const sizes = marked.filter(({ right }) => Math.abs(right - word.right) < edge).map(sizeOf)
    const isWide = sizeOf(word) + sizeOf({ ...word, text }) > 2 * Math.max(...sizes)
    // Beside a Chinese name a thin "¥" was lost.
    const isNamed = (other: Word) =>
      other.right < word.left &&
      Math.abs(middle(other) - middle(word)) < heightOf(word) &&
      /\p{Script=Han}{2}/u.test(other.text)
    return text !== word.text && sizes.length > 1 && isWide && !words.some(isNamed) ? { ...word, text } : word
  })
}

/**
 * What lies on the dot of "-600.00" or "¥31.5" leaves a gap: with the dot the others below each other are as wide, else more is
 * hidden.
 */
function withHiddenDots(words: Word[]): Word[] {
  const decimalsOf = (text: string) => /^[-+−–]?[¥￥]?\d[\d,]*\.(\d\d?)$/.exec(text)?.[1]?.length
  const whole = words.filter(({ text }) => decimalsOf(text))
  return words.map((word) => {
    const [, before = '', behind = ''] = /^([-+−–]?[¥￥]?\d[\d,]*) (\d{1,2})$/.exec(word.text) ?? []
    const others = whole.filter(({ right }) => Math.abs(right - word.right) < edge)
    if (!before || others.length < 2) return word
    const text = `${before}.${behind}`
    const isAsWide = Math.abs(sizeOf({ ...word, text }) / median(others.map(sizeOf)) - 1) < 0.08
    const isAlike = others.some((other) => decimalsOf(other.text) === behind.length)
    return { ...word, text: isAsWide && isAlike ? text : before + behind }
  })
}

/** "已完成 18.20" */
const stateAndPrice =
  /^(已|待|交易|订单)(?!\p{Script=Han}{0,2}退)\p{Script=Han}{2,4}\s?[¥￥]?\d[\d,]*(\.\d+)?元?$/u

/** "已退20.00", "部分退款：¥20" */
const hasComeBack =
  /^[(（]?已?(?:部分)?退(?:[款货还回]|(?=[:：\s\d¥￥]))(?:成功|完成)?[:：\s]*[¥￥]?(\d[\d,]*(?:\.\d+)?)元?[)）]?$/

/** "退款10.00" right below a larger amount tells how much of that has come back. */
function withRefunds(words: Word[]): Word[] {
  // Where prices stand beside what became of each order, all of it has.
  if (words.filter(({ text }) => stateAndPrice.test(text)).length > 1)
    return words.map((word) => ({
      ...word,
      text: word.text.replace(/^已(全额)?退款(?=\s?[¥￥]?\d)/, '已取消'),
    }))
  const isBelow = (word: Word, other: Word) =>
    hasAmount(other.text) &&
    sizeOf(other) > sizeOf(word) * 1.1 &&
    Math.abs(other.right - word.right) < heightOf(word) / 2 &&
    middle(word) > other.bottom - edge &&
    word.top - other.bottom < heightOf(word)
  return words.map((word) =>
    hasComeBack.test(word.text) && words.some((other) => isBelow(word, other))
      ? { ...word, text: word.text.replace(hasComeBack, '已退款¥$1') }
      : word,
  )
}

const total = /^(总价|订单(金额|总[价额]))[:：\s]*(?=[¥￥]|$)/
/** Where nothing else tells what was paid for each order, its price does. */
function withPaidPrices(words: Word[]): Word[] {
  const isTold = linesOf(words).some((line) => paidInAll.test(textOf(line)))
  if (isTold || words.filter(({ text }) => total.test(text)).length < 2) return words
  return words.map((word) => ({ ...word, text: word.text.replace(total, '实付') }))
}

const fewestWeeks = 3
const fewestDays = 5

/** The days of a month, each above what it has cost: the payments of one of them stand below. */
function withoutCalendar(words: Word[]): Word[] {
  const lines = linesOf(words)
  // One of them may be misread.
  const isWeek = (line: Word[]) =>
    line.length >= fewestDays && line.filter(({ text }) => !/^\d{1,2}$/.test(text)).length <= 1
  if (lines.filter(isWeek).length < fewestWeeks) return words
  const below = lines.slice(lines.findLastIndex(isWeek) + 1)
  const list = below.findIndex((line) => line.some(({ text }) => !/^[-+]?[\d.]+$/.test(text)))
  const first = lines.findIndex(isWeek)
  const names = lines
    .slice(0, first)
    .findLastIndex((line) => line.length >= fewestDays && line.every(({ text }) => text.length === 1))
  return [...lines.slice(0, names < 0 ? first : names), ...(list < 0 ? [] : below.slice(list))].flat()
}

/** A wide screen shows two lists side by side, each with its amounts at the right. */
function columnsOf(words: Word[]): Word[][] {
  const amounts = words.filter(({ text }) => hasAmount(text))
  const edge = Math.min(...amounts.map(({ right }) => right))
  const behind = amounts.filter(({ left }) => left > edge)
  const before = amounts.filter(({ left }) => left <= edge)
  if (behind.length < 2 || before.length < 2) return [words]
  const end = Math.max(...before.map(({ right }) => right))
  const isBefore = ({ left, right }: Word) => (left + right) / 2 < end
  const [first, others] = [words.filter(isBefore), words.filter((word) => !isBefore(word))]
  // Each with its name before it or above: elsewhere they are what was left in the account each time.
  const start = Math.min(...behind.map(({ left }) => left))
  const names = others.filter(
    ({ text, left, right }) =>
      /\p{L}{2}/u.test(text) &&
      !namesNothing(moneyAtEnd(text)?.before ?? text) &&
      (right <= start || Math.abs(left - start) < 6),
  )
  return names.length >= behind.length ? [first, ...columnsOf(others)] : [words]
}

/** Below "收入" and "支出" a line may go down the middle of the screen, with incomes on one side of it. */
function withSides(lines: Word[][]): Word[][] {
  const at = (line: Word[], form: RegExp) => line.find(({ text }) => form.test(text))
  const place = lines.findIndex((line) => at(line, /收入$/) && at(line, /支出$/))
  const [income, expense] = [/收入$/, /支出$/].map((form) => at(lines[place] ?? [], form))
  // Right below stand their sums.
  const below = lines.slice(place + 2)
  const amounts = below.flat().filter(({ text }) => /\p{L}.*\d$/u.test(text) && hasAmount(text))
  if (!income || !expense || amounts.some(({ text }) => moneyAtEnd(text)?.money.sign !== 0)) return lines
  const middle = (centre(income) + centre(expense)) / 2
  const isEarned = (word: Word) => centre(word) < middle === centre(income) < middle
  const earned = amounts.filter(isEarned)
  if (earned.length === 0 || earned.length === amounts.length) return lines
  const signed = (word: Word) => ({
    ...word,
    text: word.text.replace(/[\d,，.]+$/, (sum) => ` ${isEarned(word) ? '+' : '-'}${sum}`),
  })
  return lines.map((line) => line.map((word) => (amounts.includes(word) ? signed(word) : word)))
}

/** Of the first line below a bar only the lower half may show, and of the last one the upper: it reads as something else. */
function withoutHalf(lines: Word[][]): Word[][] {
  const amounts = lines.flat().filter(({ text }) => hasAmount(text))
  // Sums above the list stand elsewhere.
  const below = amounts.filter(
    (word) => amounts.filter(({ right }) => Math.abs(right - word.right) < edge).length > amounts.length / 3,
  )
  const paid = below.length > 0 ? below : amounts
  const isPaid = (line: Word[]) => line.some((word) => paid.includes(word)) || written.test(textOf(line))
  const [first, last] = [lines.findIndex(isPaid), lines.findLastIndex(isPaid)]
  if (first < 0) return lines
  const whole = lines
    .slice(first)
    .flatMap((line) => line.flatMap((word) => (word.isCut ? [] : heightOf(word))))
  const lowest = Math.min(...whole)
  const days = lines.flat().filter(({ text }) => /^\d{1,2}( \D+)?$/.test(text))
  /** Its box may be low or wide, as where it reaches an amount: its letters are as high as those below or above. */
  const showsWhole = (word: Word) => {
    const alike = lines.flat().filter((other) => other !== word && Math.abs(other.left - word.left) < edge)
    return (word.letters ?? 0) > Math.max(...alike.map(({ letters = 0 }) => letters)) * 0.85
  }
  const isAmongDays = (word: Word) => days.filter(({ left }) => Math.abs(left - word.left) < edge).length > 1
  // A bar below the list may hide the lower half of a last moment, and of what stands beside that.
  const isMoment = ({ text }: Word) => /^\d\S*\s?\d\d:\d\d/.test(text)
  const hasLetters = ({ text }: Word) => /\p{L}/u.test(text)
  const isLower = (word: Word) => {
    const alike = lines.flat().filter((other) => isMoment(other) && hasLetters(other) === hasLetters(word))
    const usual = median(alike.map(({ letters = 0 }) => letters))
    return isMoment(word) && alike.length > 2 && (word.letters ?? Infinity) < usual * 0.8
  }
  const lower = lines.slice(last + 1).find((line) => line.some(isLower)) ?? []
  const isHalf = (word: Word) =>
    lower.includes(word) ||
    (word.text !== unread && heightOf(word) < Math.min(lowest * 0.7, sizeOf(word) * 1.8)) ||
    (/^[a-z]\w$/i.test(word.text) && isAmongDays(word)) ||
    (/^[^\s\p{Script=Han}]*(\p{Script=Han}[^\s\p{Script=Han}]*){3,}$/u.test(word.text) &&
      heightOf(word) < sizeOf(word) * 1.5 &&
      !showsWhole(word)) ||
    // Capitals, as some signs read then, are almost as wide as they are high.
    (/\p{Script=Han}.*[A-Z]|[A-Z].*\p{Script=Han}/u.test(word.text) && heightOf(word) < sizeOf(word) * 1.2)
  return lines
    .map((line, place) => {
      if ((place > first && place < last) || !line.some(isHalf)) return line
      const rest = line.filter((word) => !isHalf(word))
      // Of a name it tells at least that there was one: a day beside the amount is no sum, a title above no name.
      const [name] = line.filter((word) => isHalf(word) && /\p{L}{2}/u.test(word.text))
      // Below a list it is the next one of its payments.
      if (name && place > last && paid.length > 1) return [...rest, { ...name, text: unread, isCut: true }]
      return name && place >= first - 1 && place <= first ? [...rest, { ...name, text: unread }] : rest
    })
    .filter((line) => line.length > 0)
}

/** The lines of one list, payment after payment. */
function columnBlocks(words: Word[], title = ''): string[][] {
  const own = withSides(withoutHalf(linesOf(words)).map(withoutLogo))
  const cards = cardsIn(own, title)
  if (cards) return cards
  // Beside a name "实付" belongs to it alone.
  const isAlone = (text: string) => !tells(toldIn(text.replace(paidInAll, ''), { today: '2024-12-31' }).rest)
  const sums = own.map(textOf).filter((text) => paidInAll.test(text) && isAlone(text))
  // "共4件" may also stand beside the amount of one order only.
  const areOrders = sums.length > 1 || sums.some((text) => /付/.test(text))
  return rowsIn(areOrders ? own : amountsLast(withoutSums(own)), areOrders)
}

/** Above a list "支出 收入 结余" stand over, or below, as many sums: no payment has several amounts and nothing else. */
function withoutSums(lines: Word[][]): Word[][] {
  const isAmount = ({ text }: Word) => hasAmount(text)
  const areSums = (line: Word[]) => line.length > 1 && line.every(isAmount)
  const first = lines.findIndex((line) => line.some(isAmount) && !areSums(line))
  const areLabels = (line: Word[] = [], sums: Word[]) =>
    line.length === sums.length &&
    line.every(
      ({ text, left }, place) => /^\p{Script=Han}{2}/u.test(text) && left < (sums[place]?.right ?? 0),
    )
  return lines.filter(
    (line, place) =>
      !(
        place < first &&
        areSums(line) &&
        [lines[place - 1], lines[place + 1]].some((labels) => areLabels(labels, line))
      ),
  )
}

/** "29" may be a day, and "收" tells which way the money went; "49" and "中9" are what a picture was read as. */
const noDay = /^((?![支收][出入]?$)\D*|\p{Script=Han}\d|3[2-9]|[4-9]\d)$/u

/** "全部 支出 转账 退款", above a list. */
const areFilters = (line: Word[]) =>
  line.length > fewestTabs && line.every(({ text }) => /^\p{Script=Han}{2,5}\W?$/u.test(text))

/** The picture of a shop may have letters: it stands left of the name, and of what is below or above that. */
function withoutLogo(line: Word[], place: number, lines: Word[][]): Word[] {
  const [logo, name] = line
  if (!logo || !name || !noDay.test(logo.text) || areFilters(line)) return line
  // Of a name that a bar hides it is all that is left.
  const isAmongLogos = ([first]: Word[]) =>
    first !== logo && first?.text.length === 1 && Math.abs(centre(first) - centre(logo)) < edge
  // "妈" begins where they do.
  const isAmongNames = ([first]: Word[]) =>
    first && /^\p{Script=Han}{2}/u.test(first.text) && Math.abs(first.left - logo.left) < edge
  if (moneyAtEnd(name.text))
    return /^\p{Script=Han}$/u.test(logo.text) &&
      lines.filter(isAmongLogos).length > 1 &&
      lines.filter(isAmongNames).length < 2
      ? line.slice(1)
      : line
  // What became of a payment stands at the other side.
  if (name.left - logo.right > heightOf(name) * 2) return line
  // The amount may stand on a line between them: where that begins tells nothing.
  const isBesideName = lines
    .slice(Math.max(place - 2, 0), place + 3)
    .some(
      ([first]) =>
        first &&
        first !== logo &&
        !hasAmount(first.text) &&
        Math.abs(first.left - name.left) < heightOf(name) / 4,
    )
  // Beside "其" of "其他" stands "妈", as names do beside other logos.
  const isBeside = ([first, second]: Word[]) =>
    first?.text.length === 1 && Math.abs((second?.left ?? 0) - name.left) < heightOf(name) / 4
  if (logo.text.length === 1 && lines.filter((other) => isAmongLogos(other) && isBeside(other)).length > 1)
    return line.slice(1)
  const isDay = weekday.test(logo.text) || toldIn(logo.text, { today: '2024-12-31' }).day !== ''
  return isBesideName && !isDay ? line.slice(1) : line
}
