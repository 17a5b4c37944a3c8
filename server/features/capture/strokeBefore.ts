import type { Picture } from './cutThrough'
import { median, type Word } from './screenWords'

/** How much letters differ from what they stand on. */
const contrast = 60
/** Of the height of letters. */
const stroke = { thickest: 0.2, shortest: 0.75, longest: 1.2 }
const gap = { before: 0.15, behind: 0.6 }

/**
 * Where a line begins with "一", which may lie outside of the box that was found, or be read as a dash: no dash and no part
 * of another sign is as wide as that.
 */
export function strokeBefore(
  { data, info }: Picture,
  { left, top, bottom }: Pick<Word, 'left' | 'top' | 'bottom'>,
  letters: number,
): number | undefined {
  const [first, last] = [Math.max(Math.floor(top), 0), Math.min(Math.ceil(bottom), info.height)]
  const partAt = (x: number, y: number, part: number) =>
    data[(y * info.width + x) * info.channels + part] ?? 0
  const rows = Array.from({ length: last - first }, (_, row) => first + row)
  const begin = Math.max(Math.floor(left), 0)
  const ground = [0, 1, 2].map((part) => median(rows.map((y) => partAt(begin, y, part))))
  const kindOf = (x: number) => {
    const inked = rows.filter((y) =>
      ground.some((colour, part) => Math.abs(partAt(x, y, part) - colour) > contrast),
    )
    const [highest, lowest] = [inked[0], inked.at(-1)]
    if (highest === undefined || lowest === undefined) return ' '
    const isInMiddle = Math.abs((highest + lowest) / 2 - (first + last) / 2) < letters / 5
    return isInMiddle && lowest - highest < letters * stroke.thickest ? '-' : '#'
  }
  const from = Math.max(Math.floor(left - letters * 1.5), 0)
  const kinds = Array.from({ length: Math.ceil(letters * 3) }, (_, x) => kindOf(from + x)).join('')
  const [before, shortest, longest, behind] = [gap.before, stroke.shortest, stroke.longest, gap.behind].map(
    (part) => Math.round(part * letters),
  )
  const found = new RegExp(`(?<= {${before}})-{${shortest},${longest}} [ -]{0,${behind}}#`).exec(kinds)
  return found && found.index + from < left + letters / 2 ? found.index + from : undefined
}
