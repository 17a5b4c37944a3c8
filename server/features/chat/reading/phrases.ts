import type { Token } from './cut'

type Amount = Extract<Token, { kind: 'amount' }>

/** An amount with what is said about it. */
export interface Phrase {
  before: Token[]
  amount: Amount
  after: Token[]
}

const onlyShares = /^.{0,4}(?:平[摊分]|[均分]摊|对半|一半|AA)[分劈的制]?$/iu

const hasWords = (tokens: Token[]) => tokens.some(({ kind }) => kind === 'word')

/** Shares what is said in a line among its amounts: "午饭25 晚饭30" has it before them, "20块奶茶 30块蛋糕" behind. */
export function phrasesOf(line: Token[]): Phrase[] {
  const amounts = line.flatMap((token, place) => (token.kind === 'amount' ? [{ amount: token, place }] : []))
  let before = line.slice(0, amounts[0]?.place)
  return amounts.map(({ amount, place }, index) => {
    const next = amounts[index + 1]?.place
    const between = line.slice(place + 1, next)
    const [after, others] = next === undefined ? [between, []] : share(between, !hasWords(before))
    const phrase = { before, amount, after }
    before = others
    return phrase
  })
}

/** What lies between two amounts: up to a pause it belongs to the first one, without one to that which has no words. */
function share(between: Token[], isFirstBare: boolean): [Token[], Token[]] {
  const words = isFirstBare ? between.findIndex(({ kind }) => kind === 'word') : 0
  const pauseFrom = (first: number) =>
    between.findIndex(({ kind }, place) => place >= first && kind === 'pause')
  const pause = pauseFrom(words)
  if (pause < 0) return isFirstBare ? [between, []] : [[], between]
  // "火锅86，一人一半，打车20" tells in a clause of its own how the first one is shared.
  const next = pauseFrom(pause + 1)
  const clause = between.slice(pause + 1, next).map(({ text }) => text)
  const end = next > 0 && onlyShares.test(clause.join('')) ? next : pause
  return [between.slice(0, end), between.slice(end)]
}
