import { anyDay, monthOf } from './moments'
import { neverPaid } from './payments'
import { hasAmount, heightOf, median, middle, sizeOf, type Word, widthOf } from './screenWords'

/* What lies on a list, as a round button does, may hide an amount. */

/** Stands where one can't be seen: none is written with three decimals. */
export const hidden = '¥0.000'

/** How exactly boxes are found. */
const slack = 6
/** Of all payments: others may have a name that is hidden, or more below it. */
const usual = 0.6
/** Of the way between the closest two. */
const apart = 0.8
const fewestPaid = 3
/** Of what stands beside them: more tells no better, and takes long. */
const mostBeside = 20

/** Of something that stands beside or below an amount. */
interface Place {
  left: number
  /** From the middle of the amount. */
  down: number
}

/** Farther from all amounts than the closest two are from each other stands the same as beside those. */
export function hiddenAmounts(lines: Word[][], paid: Word[]): Word[] {
  if (paid.length < fewestPaid) return []
  const heights = paid.map(middle).sort((one, other) => one - other)
  const [first = 0, last = 0] = [heights[0], heights.at(-1)]
  const closest = Math.min(...heights.slice(1).map((height, index) => height - (heights[index] ?? 0)))
  const others = lines.flat().filter((word) => word.text && !paid.includes(word))
  const start = Math.min(...paid.map(({ left }) => left))
  const isAt = (height: number, { left, down }: Place) =>
    others.some(
      (word) => Math.abs(word.left - left) < slack && Math.abs(middle(word) - height - down) < slack,
    )
  const beside = paid
    .slice(0, fewestPaid)
    .flatMap((amount) =>
      // What stands below an amount may be hidden with it.
      others
        .filter(({ left }) => left < start)
        .map((word) => ({ left: word.left, down: middle(word) - middle(amount) }))
        .filter(({ down }) => Math.abs(down) < closest / 2),
    )
    .filter((place) => heights.filter((height) => isAt(height, place)).length > heights.length * usual)
    .slice(0, mostBeside)
  const size = median(paid.map(sizeOf))
  const height = median(paid.map(heightOf))
  const right = median(paid.map((word) => word.right))
  const isFree = (place: number) =>
    place > first && place < last && heights.every((other) => Math.abs(other - place) > closest * apart)
  // Where all end below each other, the last digits of one are hidden.
  const endsEarly = (word: Word) =>
    word.right < right - size && paid.every((other) => Math.abs(other.right - right) < slack)
  // A ride that was cancelled may have none, "免费" is one, and above a month's payments none stands.
  const tellsWhy = (place: number) =>
    others.some(
      (word) =>
        (Math.abs(middle(word) - place) < closest * apart && neverPaid.test(word.text)) ||
        (word.top < place &&
          word.bottom > place &&
          ((hasAmount(word.text) && !endsEarly(word)) ||
            (/^\p{Script=Han}{2}/u.test(word.text) && Math.abs(word.right - right) < slack))) ||
        (Math.abs(middle(word) - place) < closest / 2 && monthOf(word.text, anyDay.today) !== null),
    )
  const besideAt = (place: number) => beside.filter((one) => isAt(place, one)).map(({ down }) => down)
  const isPayment = (place: number) => {
    const shown = besideAt(place)
    return Math.max(...shown) - Math.min(...shown) > slack * 2
  }
  const places = beside
    .flatMap(({ left, down }) =>
      others.flatMap((word) => (Math.abs(word.left - left) < slack ? [middle(word) - down] : [])),
    )
    .filter((place) => isFree(place) && isPayment(place) && !tellsWhy(place))
    .sort((one, other) => besideAt(other).length - besideAt(one).length)
    .filter((place, index, all) => all.findIndex((one) => Math.abs(one - place) < closest * apart) === index)
  return places.map((place) => ({
    text: hidden,
    left: right - size * widthOf(hidden),
    right,
    top: place - height / 2,
    bottom: place + height / 2,
  }))
}

/** In place of what is left of them. */
export function withHidden(lines: Word[][], amounts: Word[]): Word[][] {
  const isRest = (word: Word) =>
    amounts.some(
      (amount) =>
        word.left > amount.left - heightOf(amount) &&
        word.top < middle(amount) &&
        word.bottom > middle(amount),
    )
  const shown = lines.map((line) => line.filter((word) => !isRest(word))).filter((line) => line.length > 0)
  return amounts.reduce((all, amount) => {
    const away = (word: Word) => Math.abs(middle(word) - middle(amount))
    const [beside] = all
      .flat()
      .filter((word) => away(word) < heightOf(word) / 2)
      .sort((one, other) => away(one) - away(other))
    if (beside) return all.map((line) => (line.includes(beside) ? [...line, amount] : line))
    const below = all.findIndex((line) => line.every((word) => middle(word) > middle(amount)))
    return all.toSpliced(below, 0, [amount])
  }, shown)
}
