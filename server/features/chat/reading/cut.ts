import { bothWords, partnerWords, properNames } from '../../../core/words'
import { dayAt } from './days'
import { type Figure, figuresIn } from './figures'
import { isPause, narrow } from './Message'

export type Token =
  | { kind: 'amount'; text: string; cents: number }
  | { kind: 'day'; text: string; day: string }
  | { kind: 'partner' | 'both' | 'pause' | 'word'; text: string }

const name = new RegExp(properNames, 'iy')
const both = new RegExp(bothWords, 'uy')

const marks: Partial<Record<Token['kind'], string>> = { day: '', partner: 'Ｐ', both: 'Ｗ' }

/** What was said, with a mark for the partner and one for the two together. When it was is left out. */
export const markedText = (tokens: Token[]) => tokens.map(({ kind, text }) => marks[kind] ?? text).join('')

const lengthAt = (pattern: RegExp, text: string, place: number) => {
  pattern.lastIndex = place
  return pattern.exec(text)?.[0].length ?? 0
}

/** "昨天老婆打车30" as a day, the partner, a word and an amount. Without `amounts` each figure is one. */
export function cut(
  sentence: string,
  today: string,
  partnerNames: string[],
  amounts: Figure[] = figuresIn(narrow(sentence), () => true),
): Token[] {
  const text = narrow(sentence)
  const partner = new RegExp(
    [...partnerNames.map((name) => narrow(name).replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')), partnerWords].join(
      '|',
    ),
    'uy',
  )
  const tokens: Token[] = []
  for (let place = 0; place < text.length; ) {
    const token = tokenAt(text, place, today, partner, amounts)
    const last = tokens.at(-1)
    if (token.kind === 'word' && last?.kind === 'word') last.text += token.text
    else tokens.push(token)
    place += token.text.length
  }
  return tokens
}

/** What is asked for first wins: "小本子" is no 小本. */
function tokenAt(text: string, place: number, today: string, partner: RegExp, amounts: Figure[]): Token {
  const piece = (length: number) => text.slice(place, place + length)
  const proper = lengthAt(name, text, place)
  if (proper) return { kind: 'word', text: piece(proper) }
  const someone = lengthAt(partner, text, place)
  if (someone) return { kind: 'partner', text: piece(someone) }
  const together = lengthAt(both, text, place)
  if (together) return { kind: 'both', text: piece(together) }
  const amount = amounts.find(({ from }) => from === place)
  const named = dayAt(text, place, today)
  if (named && !amount) return { kind: 'day', text: piece(named.length), day: named.day }
  if (amount)
    return { kind: 'amount', text: text.slice(place, amount.to), cents: Math.round(amount.value * 100) }
  return { kind: isPause(text[place]) ? 'pause' : 'word', text: piece(1) }
}
