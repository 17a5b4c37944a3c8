import { moneyAtEnd } from './money'
import { tells } from './names'
import { hasAmount, linesOf, type Word } from './screenWords'

/* Numbers beside the amounts of a list that pay for nothing: they stay without what would make one of them. */

const numbered = /(?<=\p{L}{2})\s+(?=\d{1,3}$)/u

/** "Nintendo Switch 2" is a name where all amounts have a sign or two decimals. */
export function withNumberedNames(words: Word[]): Word[] {
  const isNumbered = ({ text }: Word) => {
    const { before = '', money } = moneyAtEnd(text) ?? {}
    return numbered.test(text) && money?.mark === '' && tells(before)
  }
  // Above them the phone may tell "5G 68".
  const others = linesOf(words)
    .slice(1)
    .flat()
    .filter((word) => hasAmount(word.text) && !isNumbered(word))
  const isExact = ({ text }: Word) => /^[-+−–]|[¥￥]|\.\d\d$/.test(text)
  return others.every(isExact)
    ? words.map((word) => (isNumbered(word) ? { ...word, text: word.text.replace(numbered, '') } : word))
    : words
}

const part = '(本金|利息|罚息|(手续|服务|分期)费)[:：\\s]*[¥￥]?\\s?[\\d,]+(\\.\\d+)?元?'
const inParts = new RegExp(`^(其中|[包内]?含)?[:：\\s]*${part}([\\s+＋,，、|·]*${part})+$`)

/** "本金980.00 利息63.27" below what was paid back of a loan tells how much of that was owed, and what it has cost. */
export function withoutPartsOfLoan(words: Word[]): Word[] {
  const areParts = (some: Word[]) => inParts.test(some.map(({ text }) => text).join(' '))
  const lines = linesOf(words).filter(areParts).flat()
  return words.filter((word) => !lines.includes(word) && !areParts([word]))
}
