import { anyDay, toldIn } from './moments'
import { moneyAtEnd } from './money'
import { period } from './payments'
import { hasAmount, heightOf, perhapsDay, rim, sizeOf, type Word, widthOf } from './screenWords'

/* What stands beside the amounts of a list: which way the money went, and what that has left in the account. */

export const inYuan = /(?:[¥￥]|CNY|RMB|人民币)\s?\d[\d,，]*(?:\.\d+)?(?=元?$)/
/** Of digits beside larger ones. */
export const smaller = 0.88
export const hasSign = ({ text }: Word) => /^[-+−–]/.test(text)

/** Below the day and the name of each payment its amount may stand alone with which way the money went. */
export function withoutWays(lines: Word[][]): Word[][] {
  const [paid, others] = [true, false].map((isPaid) =>
    lines.filter((line) => line.some(({ text }) => hasAmount(text)) === isPaid),
  ) as [Word[][], Word[][]]
  const areAlone = paid.every((line) => line.length === 2 && /^(支出?|收入?)$/.test(line[0]?.text ?? ''))
  const days = others.filter((line) => line.some(({ text }) => toldIn(text, anyDay).day))
  const names = others.filter((line) => !days.includes(line))
  if (!areAlone || paid.length < 2 || Math.min(days.length, names.length) < paid.length) return lines
  return lines.map((line) => {
    const [way, amount] = line
    if (!way || !amount || !paid.includes(line)) return line
    return [{ ...amount, text: `${way.text.startsWith('收') ? '+' : '-'}${amount.text}` }]
  })
}

/** "12月" of "12月 支出 1,022" */
const beforeAmount = (text: string) =>
  moneyAtEnd(text)?.before.replace(/(?<=^\d{1,2}月\s?)(支出|收入)$/, '') ?? text

/** Beside "支出" stands no name. */
export const isNamed = (line: Word[] = []) =>
  line.some(({ text }) => !labelled.test(text) && /\p{L}{2}/u.test(toldIn(beforeAmount(text), anyDay).rest))

/** Below "支出 35.50" beside each name or time may stand what that has left in the account. */
export function withLabels(lines: Word[][]): Word[][] {
  const isPaid = (line: Word[]) =>
    line.filter(({ text }) => labelled.test(text)).length === 1 &&
    !line.some(({ text }) => period.test(text)) &&
    (isNamed(line) || line.some(({ text }) => toldIn(text, anyDay).time !== ''))
  const others = lines.filter((line) => line.some(({ text }) => hasAmount(text)))
  const paid = lines.filter(isPaid)
  return paid.length > 1 && others.length > 1 && paid.length > others.length * 0.6
    ? lines.map((line) => (isPaid(line) ? withSigns(line) : line))
    : lines
}

/** Right below most amounts beside a name, one without any is what that has left in the account. */
export function withoutLefts(lines: Word[][]): Word[][] {
  const amountIn = (line: Word[] = []) =>
    line.findLast(
      ({ text }, place) => hasAmount(text) || (place > 0 && perhapsDay.test(text)) || labelled.test(text),
    )
  // Its name may stand above it.
  const isBesideName = (place: number) =>
    isNamed(lines[place]) || (isNamed(lines[place - 1]) && !amountIn(lines[place - 1]))
  const lefts = lines.flatMap((line, place) => {
    const own = line.findLast(({ text }) => hasAmount(text))
    // A picture may stand between them.
    const before = [place - 1, place - 2].find((one) => amountIn(lines[one])) ?? -1
    const above = isSumOfDay(lines[before]) ? undefined : amountIn(lines[before])
    if (!own || !above || inYuan.test(own.text)) return []
    // In smaller letters it may stand lower, and beside the name or a note.
    const isSmaller = !hasSign(own) && sizeOf(own) < sizeOf(above) * smaller
    const isRightBelow =
      Math.abs(own.right - above.right) < heightOf(own) / 2 &&
      own.top - above.bottom < heightOf(own) / (isSmaller ? 1 : 2)
    if (!isRightBelow) return []
    const isLeft = isSmaller ? isBesideName(before) || isNamed(line) : isBesideName(before) && !isNamed(line)
    return isLeft ? [own] : []
  })
  const paid = lines.filter(
    (line, place) =>
      amountIn(line) &&
      !isSumOfDay(line) &&
      isBesideName(place) &&
      !line.some((word) => lefts.includes(word)),
  )
  return lefts.length > Math.min(paid.length - 1, 1) && lefts.length > paid.length * 0.4
    ? lines.map((line) => line.map((word) => (lefts.includes(word) ? { ...word, text: '' } : word)))
    : lines
}

const isDay = ({ text }: Word) => toldIn(text, anyDay).day !== ''
const isSumOfDay = (line: Word[] = []) => {
  const moments = line.map(({ text }) => toldIn(text, anyDay))
  return line.length === 2 && moments.some(({ day, time }) => day && !time)
}

/** "支出 35.50" may be the sum of a day; where a list has no other amounts it is paid. */
const labelled = /^(支出?|收入?|[借贷]|[合共总]计)[:：\s]*(?=[¥￥]?[\d,，]+(\.\d{1,2})?元?$)/
export function areLabelled(lines: Word[][]): boolean {
  const own = lines.filter((line) => line.some(({ text }) => labelled.test(text)))
  const areAlone = lines.flat().every(({ text }) => !hasAmount(text) || labelled.test(text))
  const moments = lines.flat().map(({ text }) => toldIn(text, anyDay))
  // One alone may be the sum of a month, above no payment at all.
  const fewest = areAlone && moments.some(({ day, time }) => day && time) ? 1 : 2
  return own.length >= fewest && (areAlone || !own.some(isSumOfDay)) && lines.flat().some(isDay)
}
/** Of a day alone, unless all others stand beside one, too. */
export function withoutLabels(lines: Word[][]): Word[][] {
  const isSum = (line: Word[]) => isSumOfDay(line) && line.some(({ text }) => labelled.test(text))
  const areSums = lines.some((line) => !isSum(line) && line.some(({ text }) => labelled.test(text)))
  return lines.map((line) => (areSums && isSum(line) ? line : withSigns(line)))
}
const withSigns = (line: Word[]) =>
  line.map((word) => {
    const text = word.text.replace(labelled, (label) =>
      /^[收贷]/.test(label) ? '+' : /计/.test(label) ? '' : '-',
    )
    return text === word.text
      ? word
      : { ...word, text, left: word.right - rim - sizeOf(word) * widthOf(text) }
  })
