import { knowsThing } from '../category/categoryByWords'
import {
  areLabelled,
  hasSign,
  inYuan,
  isNamed,
  smaller,
  withLabels,
  withoutLabels,
  withoutLefts,
  withoutWays,
} from './besideAmounts'
import { hiddenAmounts, withHidden } from './hiddenAmounts'
import { anyDay, toldIn } from './moments'
import { foreignCodes } from './money'
import {
  centre,
  hasAmount,
  heightOf,
  median,
  middle,
  perhapsDay,
  sizeOf,
  type Word,
  widthOf,
} from './screenWords'

/** Among amounts "12" and "12.50" are some too. */
const whole = /^\d{1,6}(\.\d)?$/
/** What stands above a column of amounts that are no payments. */
const otherAmounts = /^(?!金额)\D{0,4}(余额|结[余存]|余款|资金|基数|单位|统筹|总费用|积分|日期|月日)\D{0,4}$/
/** Somebody's own table may have whole amounts only. */
const paidAmounts = /^(金额|花费|花了|价格|多少钱|钱)([(（]元[)）])?$/
const unit = '(金额|发生额|[(（]元[)）])?$'
const isHead = (text: string) =>
  [otherAmounts, paidAmounts, heads.income, heads.expense].some((form) => form.test(text))
const month = '([本当]月|\\d{1,2}月)?'
const heads = {
  income: RegExp(`^${month}(收入?|存入|进账?|贷方?)${unit}`),
  expense: RegExp(`^${month}(支出?|支取|出账?|借方?)${unit}`),
}

/**
 * The payments of a list have their amounts below each other: they move to the end of their lines. Others beside or above
 * them, or in smaller letters, such as what is left in the account, are taken out.
 */
export function amountsLast(all: Word[][]): Word[][] {
  const found = withoutLefts(withLabels(withoutWays(all)))
  const columns = columnsIn(found)
  const amounts = new Set(columns.flatMap(({ words }) => words))
  const signs = withColours(paymentsIn(columns))
  const paid = [...signs.keys()]
  if (paid.length < 2) return areLabelled(found) ? amountsLast(withoutLabels(found)) : withOnlyAmount(found)
  const unseen = hiddenAmounts(found, paid)
  const lines = withHidden(found, unseen)
  for (const word of unseen) signs.set(word, '')
  const highest = Math.min(...paid.map(({ top }) => top))
  const usual = median(paid.map(sizeOf))
  const reduced = lines.flat().filter(({ text }) => paidInstead.test(text) || inYuan.test(text))
  const worthOf = (text: string) =>
    /^\p{Script=Han}{2}|充值\d+元$/u.test(text) && (paid.every(isPaid) || knowsThing(text))
      ? text.replace(tellsWorth, '$1')
      : ''
  return lines.map((line) => {
    const own = line.filter((word) => signs.has(word))
    const isOther = (word: Word) =>
      amounts.has(word) &&
      (own.length > 0 ||
        paid.every(isPaid) ||
        word.top < highest ||
        sizeOf(word) < usual * smallerOf(word) ||
        paid.some((other) => isClose(word, other)))
    const others = line
      .filter((word) => !signs.has(word))
      .map((word) => (isOther(word) ? { ...word, text: worthOf(word.text) || momentOf(word.text) } : word))
    const told = others.filter(({ text }) => text)
    return [
      // Its place tells how far others are apart.
      ...(told.length + own.length > 0 ? told : others.slice(0, 1)),
      ...own.map((word) => ({
        ...word,
        text: withSign(
          reducedBelow(word, reduced).replace(perhapsDay, '$&元').replace(whole, '$&元'),
          signs.get(word),
        ),
      })),
    ]
  })
}

/** "12.30" or "2028.01" beside the only name of a list, which has no other amount. */
const withOnlyAmount = (lines: Word[][]) =>
  lines.flat().some(({ text }) => hasAmount(text))
    ? lines
    : lines.map((line) =>
        line.map((word, place) =>
          place > 0 && place === line.length - 1 && isNamed(line) && perhapsDay.test(word.text)
            ? { ...word, text: `${word.text}元` }
            : word,
        ),
      )

/** "优惠10.00 实付75.30" in smaller letters. */
const paidInstead = /实付(款|金额)?[:：\s]*[¥￥]?\s?(\d[\d,，]*(\.\d+)?)元?$/

/** "MOP 420.00", and "入账 ¥372.96" right below. */
const abroad = new RegExp(`(HK\\$|${foreignCodes})\\s?[\\d,，.]+$`)

/** What a payment has cost in the end may stand right below its amount. */
function reducedBelow(word: Word, others: Word[]): string {
  const below = others.find(
    (other) =>
      other !== word &&
      Math.abs(other.right - word.right) < heightOf(word) / 2 &&
      other.top > middle(word) &&
      other.top - word.bottom < heightOf(word),
  )
  const [, , amount] = paidInstead.exec(below?.text ?? '') ?? []
  const [yuan] = (!amount && inYuan.exec(below?.text ?? '')) || []
  if (yuan) return word.text.replace(abroad, yuan)
  return amount ? word.text.replace(/\d[\d,，]*(\.\d+)?(?=元?$)/, amount) : word.text
}

/** Behind its name, where both were read as one. */
const withSign = (text: string, sign = '') =>
  sign ? text.replace(/[-+]?(?=[¥￥]?\d[\d,，.]*元?$)/, sign) : text

/** Beside an amount that is taken out may stand when it was paid. */
const momentOf = (text: string) => {
  const { day, time, rest } = toldIn(text, anyDay)
  if (!day && !time) return ''
  return text.endsWith(rest) ? text.slice(0, text.length - rest.length) : text.replace(/[\d.,，]+$/, '')
}

/** Of "-4" a pixel more or less changes much. */
const smallerOf = ({ text }: Word) => (/^[-+−–]\d$/.test(text) ? 0.65 : smaller)
const edges = [({ right }: Word) => right, ({ left }: Word) => left, centre]
const isBelow = (one: Word, other: Word) =>
  edges.some((edge) => Math.abs(edge(one) - edge(other)) < heightOf(one) / 2)
const isClose = (one: Word, other: Word) =>
  Math.max(one.top, other.top) - Math.min(one.bottom, other.bottom) < heightOf(other) / 3

interface Column {
  words: Word[]
  /** What stands above it. */
  head: string
}

/** Where there is one below both "收入" and "支出", they are those of a month: no payment is both. */
function withoutSums(columns: Column[]): Column[] {
  const [income = [], expense = []] = [heads.income, heads.expense].map((form) =>
    columns.flatMap(({ head, words }) => (form.test(head) ? words : [])),
  )
  const isBeside = (word: Word, others: Word[]) => others.some((other) => isClose(word, other))
  const sums = [
    ...income.filter((word) => isBeside(word, expense)),
    ...expense.filter((word) => isBeside(word, income)),
  ]
  if (sums.length === 0) return columns
  const lowest = Math.max(...sums.map(({ bottom }) => bottom))
  return columns
    .map(({ words, head }) => ({ head, words: words.filter((word) => !isBeside(word, sums)) }))
    .filter(({ words }) => words.length > 0)
    .map(({ words, head }) => ({ words, head: words.every(({ top }) => top > lowest) ? '' : head }))
}

const isPaid = ({ text }: Word) => text.startsWith('实付')

/** Each with the sign that its column gives it. */
function paymentsIn(all: Column[]): Map<Word, string> {
  const columns = withoutSums(all.filter(({ head }) => !otherAmounts.test(head)))
  const most = Math.max(...columns.map(({ words }) => words.length))
  const [income = [], expense = []] = [heads.income, heads.expense].map(
    (form) => columns.find(({ head }) => form.test(head))?.words,
  )
  if (income.length > 0 && expense.length > 0 && income.length + expense.length > most)
    return new Map([
      ...income.map((word) => [word, '+'] as const),
      ...expense.map((word) => [word, '-'] as const),
    ])
  // Beside it may stand what it is worth.
  const paid = columns.find(({ words }) => words.every(isPaid))
  const sized = (paid ? [paid] : columns)
    .filter(({ words }) => words.length > most * 0.6)
    .map(({ words }) => ({
      words,
      areNames: words.every(({ text }) => tellsWorth.test(text) && knowsThing(text)),
      size: median(words.map(sizeOf)),
      left: Math.min(...words.map(({ left }) => left)),
    }))
  const largest = Math.max(...sized.map(({ size }) => size))
  const [main] = sized
    .filter(({ size }) => size > largest * smaller)
    .sort((one, other) => Number(one.areNames) - Number(other.areNames) || one.left - other.left)
  return new Map(main?.words.map((word) => [word, '']))
}

/** Below "-¥12.00" in black, "¥12.00" in a colour has come. */
function withColours(signs: Map<Word, string>): Map<Word, string> {
  const signed = [...signs.keys()].filter(hasSign)
  const coloured = [...signs.keys()].filter((word) => !hasSign(word) && word.isColoured)
  const isSpent = ({ text, isColoured }: Word) => !isColoured && !text.startsWith('+')
  const isTold = coloured.length < signed.length && signed.every(isSpent)
  return isTold ? new Map([...signs, ...coloured.map((word) => [word, '+'] as const)]) : signs
}

/** "话费充值100元" tells what was bought. */
const tellsWorth = /^(\p{Script=Han}{2}.*?|.*充值)\d+元$/u

/** Pixels between the ends of amounts below each other. */
const closest = 4

const isMonth = /^20\d\d\.\d\d$/

/** The longest first; no amount is in two. */
function columnsIn(lines: Word[][]): Column[] {
  const sure = lines
    .flat()
    .filter(({ text }) => hasAmount(text) || (perhapsDay.test(text) && !isMonth.test(text)))
  const start = Math.min(...lines.flat().map(({ left }) => left))
  const isBelowSure = (word: Word) =>
    word.left > start + heightOf(word) &&
    sure.some(
      (other) => Math.abs(other.right - word.right) < closest && (other.top < word.top || !hasSign(other)),
    )
  // "06.17" is no amount, and "2026.12" only below one, or where others have no sign either.
  const isAmount = (word: Word) =>
    hasAmount(word.text) ||
    ((perhapsDay.test(word.text) || whole.test(word.text)) &&
      !/^0\d/.test(word.text) &&
      (!isMonth.test(word.text) || isBelowSure(word)))
  const amounts = lines.flat().filter(isAmount)
  const heading = headingOf(lines, new Set(amounts))
  // Where a long name ends right before an amount, its box begins there, and may reach a little farther.
  const words = lines.flat()
  const isNarrowed = (word: Word) =>
    words.some(
      (other) =>
        other.right > word.left - heightOf(word) / 3 &&
        other.right < word.left + heightOf(word) * 0.6 &&
        other.top < middle(word) &&
        other.bottom > middle(word),
    )
  const narrowed = new Set(amounts.filter(isNarrowed))
  const free = amounts.filter((word) => !narrowed.has(word))
  const sizeAmongOthers = (word: Word) => {
    const reach = narrowed.has(word) ? heightOf(word) : closest
    const below = free.filter((other) => Math.abs(other.right - word.right) <= reach)
    // What is left in the account has no sign, and smaller digits.
    const signed = below.filter((other) => hasSign(other) === hasSign(word))
    const alike = signed.length > 2 ? signed : below
    if (narrowed.has(word) && alike.length > 0) return median(alike.map(sizeOf))
    // Many phones write "1" and "+" narrower than other digits.
    const heights = alike.map(heightOf).sort((one, other) => one - other)
    const isTall = (other: Word) => heightOf(other) > (heights[(heights.length * 3) >> 2] ?? 0) * 0.77
    const usual = median(alike.filter(isTall).map(sizeOf))
    const width = widthOf(word.text)
    const widest = (sizeOf(word) * width) / (width - (word.text.match(/[1+]/g) ?? []).length * 0.4)
    // A box that is no higher than others may be a little too wide.
    const isWide = heightOf(word) <= (heights[heights.length >> 1] ?? 0) && sizeOf(word) < usual * 1.2
    if (isWide && sizeOf(word) > usual) return usual
    return isTall(word) && widest > usual * 0.9 ? Math.max(sizeOf(word), usual) : sizeOf(word)
  }
  const sized = amounts.map((word) => ({
    word,
    size: sizeAmongOthers(word),
    least: smallerOf(word),
    slack: heightOf(word) / (narrowed.has(word) ? 1 : 2),
  }))
  const alike = edges.flatMap((edge) =>
    sized.map(({ word, size, least, slack }) =>
      sized.filter(
        (other) =>
          Math.abs(edge(word) - edge(other.word)) < Math.max(slack, other.slack) &&
          Math.min(size, other.size) > Math.max(size, other.size) * Math.min(least, other.least),
      ),
    ),
  )
  const taken = new Set<Word>()
  return alike
    .sort((one, other) => other.length - one.length)
    .flatMap((column) => {
      const words = column.map(({ word }) => word).filter((word) => !taken.has(word))
      for (const word of words) taken.add(word)
      return words.length > 0 ? [{ words, head: heading(words) }] : []
    })
    .filter(({ words, head }) =>
      words.some(
        ({ text }) =>
          hasAmount(text) ||
          (head !== '' && perhapsDay.test(text)) ||
          [heads.expense, heads.income, otherAmounts, paidAmounts].some((form) => form.test(head)),
      ),
    )
}

/** Tells what stands above a column, in a line that has no amounts. */
function headingOf(lines: Word[][], amounts: Set<Word>): (column: Word[]) => string {
  const places = new Map(lines.flatMap((line, place) => line.map((word) => [word, place])))
  const plain = lines.flatMap((line, place) => (line.some((word) => amounts.has(word)) ? [] : [place]))
  return (column) => {
    const first = column.reduce((one, other) => (other.top < one.top ? other : one))
    const [left, right] = [
      Math.min(...column.map((word) => word.left)),
      Math.max(...column.map((word) => word.right)),
    ]
    // One letter may stand above the beginning or the middle of numbers that end below each other.
    const isWithin = (word: Word) => /^[进出]$/.test(word.text) && centre(word) > left && centre(word) < right
    const heads = plain
      .filter((place) => place < (places.get(first) ?? 0))
      .map((place) => lines[place] ?? [])
      .map((line) => (line.find((word) => isBelow(first, word)) ?? line.find(isWithin))?.text ?? '')
    return heads.findLast(isHead) ?? heads.at(-1) ?? ''
  }
}
