import { endings, openings } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import type { Token } from './cut'

const around = new RegExp(`^(?:${openings})+|(?:${endings})+$`, 'giu')

/** What a bill is for, in the person's words: what was said right before its amount, or else right behind it. */
export function thingOf(before: Token[], after: Token[]): string {
  const told = segmentsOf(before)
  const behind = segmentsOf(after)
  // "买了30块钱的奶茶"
  if (behind[0]?.[0]?.text.startsWith('的') && told.at(-1)?.some(isWord))
    return `${clean(told.at(-1) ?? [])}${clean(behind[0])}`
  const name = told.findLastIndex((segment) => segment.some(isWord) && clean(segment))
  if (name < 0) return behind.map(clean).find(Boolean) ?? ''
  const thing = told.slice(name).map(clean).filter(Boolean).join(' ')
  // "给小明充了50话费"
  const rest = clean(behind[0] ?? [])
  return !knowsThing(thing) && knowsThing(rest) ? `${thing}${rest}` : thing
}

const isWord = ({ kind }: Token) => kind === 'word'

function segmentsOf(tokens: Token[]): Token[][] {
  const segments: Token[][] = [[]]
  for (const token of tokens) {
    if (token.kind === 'pause') segments.push([])
    else segments.at(-1)?.push(token)
  }
  return segments
}

/** Neither who has paid nor when is part of it. */
const clean = (segment: Token[]) =>
  segment
    .map(({ kind, text }) => (kind === 'partner' ? 'Ｐ' : kind === 'day' || kind === 'both' ? '' : text))
    .join('')
    .replace(/^(?:我?[和跟与同])?Ｐ/, '')
    .replace('Ｐ', segment.find(({ kind }) => kind === 'partner')?.text ?? '')
    .replace(/(?<=\d) /, '')
    .replace(around, '')
    .trim()
