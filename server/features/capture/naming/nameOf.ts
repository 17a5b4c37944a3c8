import { categoryWords } from '../../../core/words'
import { knowsThing } from '../../category/categoryByWords'
import { appOf, namesKind, namesNothing, tells } from '../names'
import { withoutCarrier } from '../payments'
import type { Told, ToldRow } from './clues'
import { namesAmong } from './namesAmong'
import { fits, shortened } from './shortened'

export const textsIn = (columns: Record<string, string>): Told[] =>
  Object.entries(columns)
    .map(([column, text]) => ({ column, text: appOf(withoutCarrier(text)) || withoutCarrier(text) }))
    .filter(
      ({ text }, place, all) =>
        text && text !== '合计' && all.findIndex((other) => other.text === text) === place,
    )

/** They tell what many payments have in common. */
const general = ['way', 'subcategory']

/** "密室逃脱" beside "部门小伙伴": the book has no such category. */
const isThing = (text: string) => tells(text) && knowsThing(text) && !(text in categoryWords)

/** What a payment's bill is called. Its category shows beside it anyway. */
export function nameOf(row: ToldRow): string {
  const all = namesAmong(row)
  const names = all.filter(({ column }) => column !== 'category')
  const category = row.texts.find(({ column }) => column === 'category')?.text ?? ''
  const isTold = names.some(({ text }) => tells(text))
  const telling = names.filter(
    ({ text }) => tells(text) || (!namesNothing(text) && (namesKind(text) || !isTold)),
  )
  // "路边" beside "补胎" tells nothing.
  const vague = names.filter(({ text }) => namesKind(category) || knowsThing(text))
  const [one, ...others] = telling.length > 0 ? telling : vague
  const other =
    others.find(({ column, text }) => !general.includes(column) && !namesNothing(text)) ??
    (one && !knowsThing(one.text) ? all.find((told) => told !== one && isThing(told.text)) : undefined)
  const both = row.texts.filter((told) => told === one || told === other).map(({ text }) => shortened(text))
  const isMore = !both.some((text, place) => both[1 - place]?.includes(text))
  // Of two that are as good it has both, where there is room.
  if (isMore && fits(both.join(' '))) return both.join(' ')
  return one ? shortened(one.text) : ''
}
