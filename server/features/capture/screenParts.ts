import { endsInDots } from './bareName'
import { anyDay, monthOf, toldIn } from './moments'
import { namesKind } from './names'
import { isAnyAccount } from './ownBook'
import { paidInAll, refundNote, wayOfPaying } from './payments'
import { ride } from './screenPayment'
import {
  centre,
  hasAmount,
  heightOf,
  linesOf,
  median,
  middle,
  perhapsDay,
  rim,
  sizeOf,
  type Word,
  widthOf,
} from './screenWords'

/* Text that belongs together was found in pieces, or in one with what stands beside it. */

/** In a narrow table "2026-12-28", an amount and a name may be read as one. */
const cells = /^(20\d{2}\D\d{2}\D\d{2})\s*(\p{Script=Han}?[\d,]+\.\d{2})(\p{Script=Han}{2}\D*)?$/u

/** A long name may reach its amount, which has a sign or "元". */
const longWithAmount =
  /^(?=.*\p{Script=Han}{2})(.{8,}?)([-+][¥￥]?\d[\d,]*\.\d{2}|(?<=\p{Script=Han}\s?)\d[\d,]*\.\d{2}元)$/u

/** Behind it may stand which way the money went. */
const amountWithWay = /^([¥￥]?\d[\d,]*\.\d{2})\s*(支出?|收入?)$/

export function cellsOf(word: Word): Word[] {
  const [, amount, way] = amountWithWay.exec(word.text) ?? []
  if (amount && way) {
    const left = word.right - way.length * heightOf(word)
    return [
      { ...word, text: amount, right: left - heightOf(word) / 3 },
      { ...word, text: way, left },
    ]
  }
  const found = cells.exec(word.text) ?? longWithAmount.exec(word.text)
  const texts = found?.slice(1).flatMap((text) => text?.trim() || []) ?? [word.text]
  const all = widthOf(texts.join(''))
  const edges = texts.map((_, index) => {
    const before = widthOf(texts.slice(0, index).join(''))
    return word.left + ((word.right - word.left) * before) / all
  })
  return texts.map((text, index) => ({
    ...{ ...word, text, left: edges[index] ?? word.left, right: edges[index + 1] ?? word.right },
  }))
}

/** What lies between it and the name beside it may be read as a "1". */
const number = /^\d{1,2}[日1]?$/
const besideNumber = /^(\d{1,2}月|周.?|星期.?)$/

/**
 * "12月活期利息" in a column of months was read in one with what stands beside it, or only with its first stroke. In very
 * large letters all of them may be, as "周二转账" below "29超市".
 */
function monthsApart(words: Word[]): Word[] {
  const alone = words.filter(({ text }) => besideNumber.test(text))
  const isBelowNumber = (word: Word) =>
    words.some(
      ({ text, left, top, bottom }) =>
        /^\d{1,2}(?!\d|月)/.test(text) &&
        Math.abs(left - word.left) < heightOf(word) / 4 &&
        top < word.top &&
        bottom > word.top - heightOf(word) / 2,
    )
  const joined = words.filter((word) => /^周[一二三四五六日]\s?\p{L}/u.test(word.text) && isBelowNumber(word))
  return words.flatMap((word) => {
    const [, month = '', rest = ''] = /^(\d{1,2}月|周.|星期.)\s?(\p{L}.*)$/u.exec(word.text) ?? []
    const isInColumn = ({ left }: Word) => Math.abs(left - word.left) < heightOf(word) / 4
    const [above, ...others] = alone.filter(isInColumn)
    const isJoined = joined.includes(word) && joined.filter(isInColumn).length > 2
    if (!rest || !((above && others.length > 0) || isJoined)) return word
    const right = above?.right ?? word.left + sizeOf(word) * widthOf(month)
    const day = { ...word, text: month, right }
    return rest.length > 1 ? [day, { ...word, text: rest, left: right + heightOf(word) / 2 }] : day
  })
}

/** "15 超市" above "周日" are a day and a name. */
function daysApart(words: Word[]): Word[] {
  const others = words.filter(({ text }) => besideNumber.test(text))
  return words.flatMap((word) => {
    const [, day = '', name = ''] = /^(\d{1,2})[日1]? ?(\p{L}{2}.*)$/u.exec(word.text) ?? []
    const height = heightOf(word)
    const below = others.find(
      ({ left, top }) =>
        Math.abs(left - word.left) < height && top > middle(word) && top - word.bottom < height / 2,
    )
    if (!day || !below) return word
    const { left, right } = below
    return [
      { ...word, text: day, left, right },
      { ...word, text: name, left: right + heightOf(below) / 2 },
    ]
  })
}

/** "2026" right above "12-20" is its year. */
function yearsApart(words: Word[]): Word[] {
  const years = words.filter(({ text }) => /^20\d{2}$/.test(text))
  const yearOf = (day: Word) =>
    /^\d{2}[-/]\d{2}$/.test(day.text) &&
    years.find(
      ({ left, bottom }) =>
        Math.abs(left - day.left) < heightOf(day) / 2 &&
        Math.abs(day.top - bottom) < heightOf(day) / 2 + rim * 2,
    )
  const whole = new Map(
    words.flatMap((day) => {
      const year = yearOf(day)
      return year ? [[day, year]] : []
    }),
  )
  const taken = new Set(whole.values())
  return words.flatMap((word) => {
    const year = whole.get(word)
    return taken.has(word) ? [] : year ? { ...word, text: `${year.text}-${word.text}` } : word
  })
}

/** "29" above or below "12月" or "周二" is one day. */
export function withWholeDays(all: Word[]): Word[] {
  const words = daysApart(monthsApart(yearsApart(all)))
  const others = words.filter(({ text }) => besideNumber.test(text))
  const pairs = words
    .filter(({ text }) => number.test(text))
    .flatMap((day) => {
      const away = (one: Word) => Math.abs(middle(one) - middle(day))
      const [other] = others
        .filter(
          (one) =>
            Math.abs(centre(one) - centre(day)) < heightOf(day) && away(one) < heightOf(day) + heightOf(one),
        )
        .sort((one, two) => away(one) - away(two))
      return other ? [{ day, other }] : []
    })
  const taken = new Set(pairs.map(({ other }) => other))
  // In large letters it may reach from the first line, to which it belongs, to the second one.
  const besideLine = (day: Word): Word => {
    const away = (one: Word) => Math.abs(middle(one) - middle(day))
    const [name] = words
      .filter((one) => one.left > day.right && !hasAmount(one.text) && away(one) < heightOf(day) / 2)
      .sort((one, other) => away(one) - away(other))
    return name && away(name) >= heightOf(name) / 2 ? { ...day, top: name.top, bottom: name.bottom } : day
  }
  const whole = new Map(
    pairs.map(({ day, other }) => [
      day,
      { ...besideLine(day), text: `${day.text.replace(/(?<=\d\d)1$|日$/, '')} ${other.text}` },
    ]),
  )
  return words.filter((word) => !taken.has(word)).map((word) => whole.get(word) ?? word)
}

/** On the list of a card "人民币" may stand behind it. */
const plainDay = (text: string) => text.replace(/\s?人民币元?$/, '')

/** "12.3" below the head of a column of days is one. */
function withDaysOfColumn(words: Word[]): Word[] {
  const head = words.find(({ text }) => /^(日期|月日|日子)$/.test(text))
  const isDay = (word: Word) =>
    head !== undefined &&
    word.top > head.bottom &&
    Math.abs(word.left - head.left) < heightOf(word) &&
    /^(0?[1-9]|1[0-2])\.\d{1,2}$/.test(word.text)
  return words.map((word) => (isDay(word) ? { ...word, text: word.text.replace('.', '/') } : word))
}

/** "12.18" below each name is no amount, where amounts stand elsewhere and nothing else tells days. */
export function withPlainDays(all: Word[]): Word[] {
  const words = withDaysOfColumn(all)
  const names = words.filter(({ text }) => /\p{Script=Han}{2}/u.test(text) && !hasAmount(text))
  const isBelowName = (word: Word) =>
    names.some(({ left }) => Math.abs(left - word.left) < heightOf(word) / 2)
  // Or before them, at the edge.
  const edge = Math.min(...words.map(({ left }) => left))
  const isAtEdge = (word: Word) => word.left - edge < heightOf(word) / 2
  const days = new Set(
    words.filter((word) => perhapsDay.test(plainDay(word.text)) && (isAtEdge(word) || isBelowName(word))),
  )
  const others = words.filter((word) => !days.has(word))
  const amounts = others.filter(({ text }) => hasAmount(text) || perhapsDay.test(text))
  // "周一" below each is the same day.
  const told = others.filter(
    ({ text }) => !perhapsDay.test(text) && !besideNumber.test(text) && toldIn(text, anyDay).day,
  )
  if (days.size < 2 || amounts.length < days.size || told.length >= days.size) return words
  return words.map((word) =>
    days.has(word) ? { ...word, text: plainDay(word.text).replace('.', '/') } : word,
  )
}

/** In somebody's own table, whose each payment was. */
export function withoutPayers(words: Word[]): Word[] {
  const isHead = ({ text }: Word) => /^(付款人|支付人|谁付的?|经手人|记账人)$/.test(text)
  // On a page about one payment it is a label.
  const heads = linesOf(words).find((line) => line.length > 2 && line.some(isHead))
  const head = heads?.find(isHead)
  const isBelow = ({ text, left, right, top }: Word) =>
    head && top > head.bottom && right > head.left && left < head.right && /^\p{L}{1,4}$/u.test(text)
  return words.filter((word) => word !== head && !isBelow(word))
}

/**
 * The picture beside a name may be read as one or two signs before it, or found in one with it: without that the name
 * begins as far right as others, in letters as large.
 */
export function withoutPictures(words: Word[]): Word[] {
  // "支出 1,200.00" is longer than others, and begins farther left. A single sign is what a picture was read as.
  const isBehind = (word: Word) =>
    words.some(
      ({ text, top, bottom, right }) =>
        text.length > 1 &&
        Math.abs(word.left - right) < heightOf(word) &&
        top < middle(word) &&
        bottom > middle(word),
    )
  const areNamed = (form: RegExp) =>
    words.filter(({ text }) => form.test(text) && !paidInAll.test(text)).filter((word) => !isBehind(word))
  const names = areNamed(/^\p{Script=Han}{2}(?!\s?[¥￥]?[\d,]+\.\d{2}$)/u)
  // "Y充电"
  const perhapsWithPicture = new Set([...names, ...areNamed(/^[A-Z]\p{Script=Han}+$/u)])
  const page = (Math.min(...words.map(({ left }) => left)) + Math.max(...words.map(({ right }) => right))) / 2
  const first = Math.min(...words.flatMap(({ text, top }) => (hasAmount(text) ? top : [])))
  const withoutFirst = (word: Word): Word => {
    const height = heightOf(word)
    // What stands in the middle of a page begins anywhere, and above a list there are no pictures, but whose it is.
    if (Math.abs(centre(word) - page) < height / 2 || word.bottom < first - height) return word
    if (!perhapsWithPicture.has(word) || refundNote.test(word.text)) return word
    const isBehindLabel = words.some(
      ({ text, right, top, bottom }) =>
        right < word.left && top < middle(word) && bottom > middle(word) && /^\p{Script=Han}{4}$/u.test(text),
    )
    if (isBehindLabel) return word
    const others = names.filter(({ left }) => left > word.left + height && left < word.left + height * 4)
    const left = median(others.map((other) => other.left))
    const beside = others.filter((other) => Math.abs(other.left - left) < height / 4)
    // At the right edge a longer name begins farther left than others.
    const isAtEnd = ({ right }: Word) => right > page && Math.abs(right - word.right) < height / 4
    if (beside.length < 2 || beside.filter(isAtEnd).length > beside.length / 2) return word
    const size = median(beside.map(sizeOf))
    const signs = [...word.text]
    // Only where others stand alone a picture may have two.
    const hasAlone = words.some(
      (other) => other.text.length === 1 && other.right < left && other.left > word.left - height / 4,
    )
    const [name] = (hasAlone ? [0, 1, 2] : [0, 1])
      .filter((from) => from < signs.length)
      .map((from) => ({ ...word, text: signs.slice(from).join(''), left }))
      .sort((one, other) => Math.abs(sizeOf(one) - size) - Math.abs(sizeOf(other) - size))
    // The box of a single sign is less exact.
    const most = name && name.text.length > 1 ? 0.07 : 0.2
    const isName = name && Math.abs(sizeOf(name) / size - 1) < most
    return isName && sizeOf(word) > sizeOf(name) * 1.08 ? name : word
  }
  const rest = new Map(words.map((word) => [word, withoutFirst(word)]))
  // Above others, names may begin farther left without any picture.
  const areNames = (word: Word) => {
    const alike = names.filter(({ left }) => Math.abs(left - word.left) < heightOf(word) / 4)
    return alike.filter((other) => rest.get(other) === other).length > alike.length / 4
  }
  return words.map((word) => (areNames(word) ? word : (rest.get(word) ?? word)))
}

/** "4卷装" may be left for the second line, but "9月" is no part of a name. */
const nameOrRest = /^([(（【]?|\d{1,4}(?![年月日号时点分笔]))\p{Script=Han}[^\d*]*(\d{1,3}\p{L}+)?$/u
/** "衣租赁3天" and "鞋ARHT015": shops fill the titles of what they sell with numbers. */
const titleOrRest = /^(?=.*\p{Script=Han})[(（【\p{L}\d][^*]*$/u
const label =
  /^\p{Script=Han}{0,4}(金额|时间|日期|方式|状态|类型|[单户卡账尾]号|对象|对方|说明|户名|名称|[全简]称|机构|项目|备注|附言|摘要)$/u

/** A name that reaches what stands right of it goes on below, unless dots tell that it had no room. */
export function withWholeNames(words: Word[]): Word[] {
  // Of a ride two places stand below each other, with or without dots.
  const rides = words.filter(({ text }) => ride.test(text) && !text.includes('→')).length
  if (rides > 1 && rides * 2 > words.filter(({ text }) => hasAmount(text)).length) return words
  const short = words.filter(({ text }) => /^\p{Script=Han}{2,4}$/u.test(text))
  /** A small "消费" before it. */
  const frameOf = (name: Word) =>
    short.find(
      (word) =>
        name.left > word.right &&
        name.left - word.right < heightOf(word) &&
        Math.abs(middle(name) - middle(word)) < heightOf(word) / 2 &&
        sizeOf(name) > sizeOf(word) * 1.1,
    )
  const frames = new Map(
    words.filter(({ text }) => /\p{L}{2}/u.test(text)).map((name) => [name, frameOf(name)]),
  )
  const framed = new Set(frames.values())
  const areOrders = words.some(({ text }) => paidInAll.test(text))
  const isOfTitle = ({ text }: Word) =>
    areOrders && titleOrRest.test(text) && !hasAmount(text) && !toldIn(text, anyDay).day
  const names = words.filter(
    (word) =>
      (nameOrRest.test(word.text) || isOfTitle(word)) &&
      !/^([今昨前]天|周.|星期.)$/.test(word.text) &&
      !/([.．·•]{2,}|…)$/.test(word.text) &&
      !label.test(word.text) &&
      !wayOfPaying.test(word.text) &&
      !isAnyAccount.test(word.text) &&
      !framed.has(word),
  )
  // Each is compared with all others.
  const sizes = new Map(names.map((name) => [name, sizeOf(name)]))
  const sizeOfName = (name: Word) => sizes.get(name) ?? 0
  const nextOf = (name: Word) => {
    const letter = 1.8 * sizeOfName(name)
    // The left half of "【" is empty.
    const begin = name.left - (name.text.startsWith('【') ? letter / 2 : 0)
    // The gap before an amount that was read in one with it makes its letters seem larger.
    const slack = words.some(({ left }) => left === name.right) ? 0.14 : 0.08
    return names.find(
      (other) =>
        [begin, frames.get(name)?.left ?? begin].some((left) => Math.abs(other.left - left) < letter / 2) &&
        Math.abs(sizeOfName(other) / sizeOfName(name) - 1) < slack + 0.16 / other.text.length &&
        middle(other) > middle(name) &&
        !other.hasDot &&
        other.top - name.bottom < letter * 0.6 + 1,
    )
  }
  const below = new Map<Word, Word | undefined>(names.map((name) => [name, nextOf(name)]))
  /** In a narrow column long names end below each other. What stands below short ones, too, isn't the rest of them. */
  const isAtEdge = (name: Word, letter: number, next: Word) => {
    if (Math.abs(sizeOfName(next) / sizeOfName(name) - 1) > 0.1) return false
    // "42码黑色" below a title isn't one.
    const others = names.filter(
      (other) =>
        (other === name || nameOrRest.test(other.text)) && Math.abs(other.left - name.left) < letter / 2,
    )
    const widest = Math.max(...others.map(({ right }) => right))
    const atEdge = others.filter(({ right }) => right > widest - letter)
    const isNoted = others.some(
      (other) => other.right < widest - letter * 2 && nameOrRest.test(below.get(other)?.text ?? ''),
    )
    const alike = others.filter((other) => Math.abs(sizeOfName(other) / sizeOfName(name) - 1) < 0.1)
    return (
      name.right - name.left > letter * 7 &&
      atEdge.includes(name) &&
      (atEdge.length > 1 || new Set([...alike, next]).size > 2 || next.text.length === 1) &&
      !namesKind(next.text) &&
      !isNoted
    )
  }
  const rest = new Map<Word, Word>()
  // Of three lines only the first one may have an amount beside it.
  const ends = new Map<Word, number>()
  for (const name of names.toSorted((one, other) => one.top - other.top)) {
    const letter = 1.8 * sizeOfName(name)
    const next = below.get(name)
    // A time that begins below it stands beside another line.
    const lowest = (text: string) => (hasAmount(text) ? next : name)?.bottom ?? 0
    const beside = words
      .filter(
        ({ text, left, top, bottom }) =>
          left > name.right - letter && top < lowest(text) && bottom > name.top,
      )
      .map(({ left }) => left)
    const end = Math.min(ends.get(name) ?? Infinity, ...beside)
    if (!next || namesKind(name.text) || endsInDots.test(name.text)) continue
    if (end - name.right >= letter * 2 && !isAtEdge(name, letter, next)) continue
    rest.set(name, next)
    ends.set(next, end)
  }
  const taken = new Set(rest.values())
  const wholeOf = (name: Word): Word => {
    const next = rest.get(name)
    if (!next) return name
    const { text, bottom } = wholeOf(next)
    return { ...name, text: name.text + text, bottom }
  }
  // Its amount stands beside the middle of the payment, below the first line of the name.
  const besideAmount = (name: Word): Word => {
    const whole = wholeOf(name)
    const amount = words.find(
      (other) =>
        other.left > name.right - heightOf(name) &&
        middle(other) > name.bottom &&
        middle(other) < whole.bottom &&
        hasAmount(other.text),
    )
    const top = amount && Math.min(2 * middle(amount) - whole.bottom, whole.bottom - heightOf(name))
    return top === undefined ? whole : { ...whole, top }
  }
  const whole = new Map([...rest.keys()].map((name) => [name, besideAmount(name)]))
  // Or beside the first line, as a day before the name may: it moves to the middle of all of them.
  const besideFirst = (word: Word): Word => {
    const isBeside = ([name]: [Word, Word]) =>
      !taken.has(name) &&
      (word.right < name.left || (hasAmount(word.text) && word.left > name.right - heightOf(name))) &&
      Math.abs(middle(word) - middle(name)) < heightOf(name) / 2
    const name = [...whole].find(isBeside)?.[1]
    const down = name ? middle(name) - middle(word) : 0
    return down > 0 ? { ...word, top: word.top + down, bottom: word.bottom + down } : word
  }
  return words.filter((word) => !taken.has(word)).map((word) => whole.get(word) ?? besideFirst(word))
}

/** In the middle below the phone's clock stands what a page is called, which may be the month that it shows. */
export function titleAmong(words: Word[]): Word | undefined {
  const clock = linesOf(words)[0]?.find(({ text }) => /^\d{1,2}[:：]\d{2}/.test(text))
  const width = Math.max(...words.map(({ right }) => right)) + Math.min(...words.map(({ left }) => left))
  return words.find(
    (word) =>
      clock &&
      word.top > clock.bottom &&
      word.top - clock.bottom < width / 8 &&
      Math.abs(centre(word) - width / 2) < width / 50 &&
      !monthOf(word.text, anyDay.today) &&
      !toldIn(word.text, anyDay).day,
  )
}
