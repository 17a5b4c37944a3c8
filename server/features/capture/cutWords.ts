import { unread } from './listLines'
import { orderState } from './payments'
import { hasAmount, heightOf, linesOf, median, middle, sizeOf, type Word, widthOf } from './screenWords'

/* Words that the picture's edge, or a bar above that, has cut through. */

/** "00-0000:00" of "12-16 14:11 微信支付" */
const momentShape = ({ text }: Word) =>
  /(\d[\d年月日/.-]*)?\d(:\d\d){1,2}|(20\d\d年)?\d{1,2}月\d{1,2}日|^\d\d[-/]\d\d/
    .exec(text.replace(/\s/g, ''))?.[0]
    .replace(/\d/g, '0')

/**
 * What the edge has cut through reads as something else, unless it is a name or a moment that shows almost whole, or an
 * amount at the top that is as high as others.
 */
export function withoutCut(word: Word, _: number, words: Word[]): Word {
  if (!word.isCut) return word
  const whole = words.filter((other) => !other.isCut)
  const isName =
    /^\p{Script=Han}\D+$/u.test(word.text) &&
    heightOf(word) > Math.max(sizeOf(word) * 1.8, median(words.map(heightOf)) * 0.6)
  const shape = momentShape(word)
  const isMoment =
    shape !== undefined &&
    whole.some((other) => momentShape(other) === shape && heightOf(word) > heightOf(other) * 0.75)
  const amounts = whole.filter(({ text }) => hasAmount(text)).map(heightOf)
  const isTop = word.top < heightOf(word)
  const isHigh = (other: Word, part: number) => heightOf(other) > median(amounts) * part
  // Its name begins at the same height.
  const isBesideHalf = words.some((other) => other.isCut && other.right < word.left && !isHigh(other, 0.8))
  const isAmount = isTop && hasAmount(word.text) && isHigh(word, 0.95) && !isBesideHalf
  // The box of its letters may reach an edge that they don't.
  const letters = whole.flatMap((other) => (hasAmount(other.text) ? (other.letters ?? []) : []))
  const usual = hasAmount(word.text)
    ? median(letters)
    : /\p{Script=Han}{2}/u.test(word.text)
      ? sizeOf(word) * widthOf('名') * 0.9
      : Infinity
  const isWhole = (word.letters ?? 0) > usual * leastShown.whole
  return isName || isMoment || isAmount || isWhole ? word : { ...word, text: unread }
}

/**
 * Of the width of a letter, and of the height of other names, where the amount beside it shows whole, and of other amounts:
 * of which less shows, that is read as another.
 */
const leastShown = { name: 0.74, beside: 0.87, both: 0.97, amount: 0.8, whole: 0.93 }

/** Of the size of its letters: less is half a line, which reads as anything. Behind a colour none are found. */
const leastHigh = { letters: 0.9, digits: 0.75, small: 0.6, none: 0.15 }

const isLow = (word: Word) => {
  const high = (word.letters ?? Infinity) / sizeOf(word)
  // "momo" has only low ones.
  const least = /^[acemnorsuvwxz\s]+$/.test(word.text)
    ? leastHigh.small
    : /\p{L}/u.test(word.text)
      ? leastHigh.letters
      : leastHigh.digits
  // How wide "21" alone is tells little.
  return (
    /\p{L}.*[\p{L}\d]|[\p{L}\d].*\p{L}|\d.{2,}\d/u.test(word.text) && high < least && high > leastHigh.none
  )
}

/** A bar above the list may hide the upper part of the first name, and of what stands beside it. */
export function withoutHalfName(words: Word[]): Word[] {
  const names = words.filter(({ text, isCut }) => !isCut && /^\P{L}?\p{Script=Han}{2}\D*$/u.test(text))
  const shownOf = (word: Word) => (word.letters ?? Infinity) / (sizeOf(word) * widthOf('名'))
  const isAlike = (one: Word, other: Word) =>
    Math.abs(one.left - other.left) < heightOf(other) / 4 && Math.abs(sizeOf(one) / sizeOf(other) - 1) < 0.2
  const [status = []] = linesOf(words)
  const lowest = Math.max(...words.map(({ bottom }) => bottom))
  const isAbove = (word: Word) => middle(word) < lowest / 2 && !status.includes(word)
  const amounts = words.filter(({ text }) => hasAmount(text))
  // A picture before a name, such as "🚇", makes its letters seem wide: payments stand above it that show whole.
  const isBeside = (word: Word, name: Word) =>
    word.left > name.right && Math.abs(middle(word) - middle(name)) < heightOf(name)
  /** Of an order, whose amount stands lower. Ways to filter a list are more words. */
  const isBesideState = (name: Word) => {
    const [state, other] = words.filter((word) => isBeside(word, name))
    return state?.text.replace(orderState, '') === '' && !other
  }
  const isBelowPaid = (name: Word) =>
    names.some(
      (other) =>
        other.bottom < name.top &&
        Math.abs(other.left - name.left) < heightOf(name) / 4 &&
        (amounts.some((amount) => isBeside(amount, other)) || isBesideState(other)),
    )
  const usualAmount = median(amounts.flatMap(({ letters }) => letters ?? []))
  const isHalf = (name: Word) => {
    const below = names.filter((other) => other.top > name.bottom && isAlike(name, other))
    const paid = amounts.filter(({ top, bottom }) => top < name.bottom && bottom > name.top)
    const isPaid = paid.length > 0
    // What has cut the amount, too, has cut more of the name.
    const isCutBeside = paid.some(({ letters = Infinity }) => letters < usualAmount * leastShown.both)
    const least = isCutBeside ? leastShown.whole : leastShown.beside
    const isLower = (measure: (word: Word) => number) => measure(name) < median(below.map(measure)) * least
    // A dot makes the letters around it seem wide, and those of another size are lower.
    const isLowBeside = isPaid && isLower(shownOf) && isLower(({ letters = Infinity }) => letters)
    // An arrow makes the letters of all names seem wide.
    const isLow = shownOf(name) < leastShown.name && isLower(shownOf)
    return below.length > 1 && (isLow || isLowBeside) && !isBelowPaid(name)
  }
  const besideAmounts = names.filter((name) => amounts.some((amount) => isBeside(amount, name)))
  const usualName = median(besideAmounts.map(({ letters = 0 }) => letters))
  // A picture that was found in one with "加油" makes its letters seem wide: they are as high as others.
  const isHighName = (word: Word) =>
    besideAmounts.length > 2 &&
    besideAmounts.includes(word) &&
    (word.letters ?? 0) > usualName * leastShown.whole
  const half =
    names.find(isHalf) ??
    words.find((word) => !word.isCut && isLow(word) && isAbove(word) && !isHighName(word))
  if (!half) return words
  const line = words.filter(({ top, bottom }) => top < middle(half) && bottom > middle(half))
  // An amount stands a little lower.
  const isHidden = amounts.some(
    (word) => line.includes(word) && (word.letters ?? 0) < usualAmount * leastShown.amount,
  )
  // The picture before a name, or what became of an order, would pass for it.
  const isOther = (word: Word) => line.includes(word) && (isHidden || isLow(word) || !/\d/.test(word.text))
  return words.flatMap((word) =>
    word === half && !isHidden ? { ...word, text: unread } : isOther(word) ? [] : word,
  )
}

/** A bar below the list may hide the point of "88.00", and the lower half of its digits. */
export function withoutHalfAmount(words: Word[]): Word[] {
  const amounts = words.filter(({ text }) => hasAmount(text))
  const lowest = Math.max(...amounts.map(middle))
  const half = amounts.find((word) => middle(word) === lowest)
  // Small letters are as narrow as they are low.
  const lettersOf = ({ letters = 0 }: Word) => letters
  const isHalf = [heightOf, (word: Word) => heightOf(word) / sizeOf(word)].every(
    (measure) => half && measure(half) < median(amounts.map(measure)) * 0.83,
  )
  // Names that were read in one with theirs reach higher.
  const alone = amounts.filter(({ text }) => !/\p{L}/u.test(text))
  const usual = median((alone.length > 1 ? alone : amounts).map(lettersOf))
  const isWhole = half && lettersOf(half) > usual * leastShown.whole
  return isHalf && !isWhole
    ? words.map((word) => (word === half ? { ...word, text: unread, isCut: true } : word))
    : words
}

/** Letters reach lower than digits: at the lower edge only an amount may show whole. */
export function withoutNameless(words: Word[]): Word[] {
  const last = linesOf(words).at(-1) ?? []
  const isOther = ({ text }: Word) => text !== unread && !hasAmount(text) && !/^\d{1,2}$/.test(text)
  if (!last.some(({ text }) => text === unread) || last.some(isOther)) return words
  return words.map((word) => (last.includes(word) ? { ...word, text: unread, isCut: true } : word))
}
