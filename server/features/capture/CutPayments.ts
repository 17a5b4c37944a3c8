import { type Line, nameSize, slack } from './listLines'
import { toldIn } from './moments'
import { tells } from './names'
import { isSum } from './payments'
import { hasAmount, median, type Word } from './screenWords'

/** What the lower half of "-500.00" or "¥12.20" is read as. */
const halfAmount = /^(?=.*[-+¥￥.])(?!.*\d\.\d\d$)[-+]?\s?[¥￥]?\s?[\dA-Zα][\dA-Zα.,\s]{2,}$/

/**
 * Tells by the payments that show whole whether the picture's edge or a bar has cut one more, above or below them: its words
 * begin and end where theirs do.
 */
export class CutPayments {
  private readonly words: Word[]
  private readonly amounts: Word[]
  private readonly count: number
  private readonly widest: number
  private readonly usualName: number

  constructor(whole: Line[]) {
    const paid = whole.filter(({ isPaid }) => isPaid)
    this.words = whole.flatMap(({ isHead, words }) => (isHead ? [] : words))
    this.amounts = paid.flatMap(({ words }) => words.filter(({ text }) => hasAmount(text)))
    this.count = paid.length
    this.widest = Math.max(...this.amounts.map(({ left, right }) => right - left))
    this.usualName = median(whole.map(nameSize).filter(Boolean))
  }

  /** The next day, and what an app has at the bottom of the screen, begin elsewhere. */
  isBelow(lines: Line[]): boolean {
    const words = lines.flatMap((line) => line.words)
    return (
      lines.slice(0, 1).some((line) => this.isWholeName(line)) ||
      words.some((word) => this.isCutAmount(word) || this.isCutName(word)) ||
      (words.some(({ isCut }) => isCut) && words.some((word) => this.isInColumn(word, 'left')))
    )
  }

  /** Between the lower part of its amount and the first whole payment at most a day stands. */
  isAbove(lines: Line[]): boolean {
    const half = lines.findLastIndex(({ words }) =>
      words.some((word) => halfAmount.test(word.text) && this.endsAsAmounts(word)),
    )
    const isCut = half >= 0 || lines[0]?.words.some((word) => this.isCutAmount(word))
    return isCut === true && lines.slice(half + 1).every((line) => this.isDayOrRest(line))
  }

  private isInColumn(word: Word, edge: 'left' | 'right'): boolean {
    return this.words.filter((other) => Math.abs(other[edge] - word[edge]) < slack).length > this.count / 2
  }

  private endsAsAmounts(word: Word): boolean {
    return this.amounts.some(({ right }) => Math.abs(right - word.right) < slack)
  }

  /** Of a payment only the amount may show. */
  private isCutAmount(word: Word): boolean {
    return word.isCut === true && this.isInColumn(word, 'right') && word.right - word.left < this.widest * 1.6
  }

  /** Of its name the first letters may show least. */
  private isCutName({ isCut, left }: Word): boolean {
    const near = this.words.filter((other) => other.left < left + slack && other.left > left - 6 * slack)
    return isCut === true && near.length > this.count / 2
  }

  /** A bar may hide its amount, and show its name as it is. */
  private isWholeName(line: Line): boolean {
    if (this.count < 2 || isSum.test(line.text)) return false
    const isAsLarge = Math.abs(nameSize(line) / this.usualName - 1) < 0.07
    return line.words.some(
      (word) =>
        (isAsLarge || (!line.isHead && this.isAsHigh(word))) &&
        this.isInColumn(word, 'left') &&
        tells(word.text) &&
        this.amounts.every((amount) => amount.left > word.left + slack),
    )
  }

  /** Brackets are as wide as they like. */
  private isAsHigh({ left, letters }: Word): boolean {
    const above = this.words.flatMap((word) =>
      Math.abs(word.left - left) < slack ? (word.letters ?? []) : [],
    )
    return letters !== undefined && Math.abs(letters / median(above) - 1) < 0.07
  }

  private isDayOrRest({ text, words }: Line): boolean {
    return (
      toldIn(text, { today: '2024-12-31' }).day !== '' ||
      words.every((word) => word.isCut || this.isInColumn(word, 'left') || this.endsAsAmounts(word))
    )
  }
}
