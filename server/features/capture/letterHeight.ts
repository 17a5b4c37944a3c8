import type { Picture } from './cutThrough'
import { median, type Word } from './screenWords'

/** How much letters differ from what they stand on. */
const contrast = 60
/** Of a line's width: the edge of a bar is no letter. */
const widest = 0.9
/** Pixels: strokes are wider. */
const step = 2
/** Columns in which the colour behind the letters is looked for. */
const samples = 9

/** How high the letters of a line show, in pixels. */
export function letterHeight(
  { data, info }: Picture,
  { left, right, top, bottom }: Pick<Word, 'left' | 'right' | 'top' | 'bottom'>,
): number {
  const [from, to] = [Math.max(Math.floor(left), 0), Math.min(right, info.width)]
  const first = Math.max(Math.floor(top), 0)
  const rows = Array.from(
    { length: Math.min(Math.ceil(bottom), info.height) - first },
    (_, row) => (first + row) * info.width,
  )
  const partAt = (row: number, x: number, part: number) => data[(row + x) * info.channels + part] ?? 0
  // At one of its ends a dot may stand, but letters leave most of a line as it was.
  const across = Array.from(
    { length: samples },
    (_, place) => from + Math.floor(((to - from) * place) / samples),
  )
  const parts = [0, 1, 2].map((part) => ({
    part,
    ground: median(rows.flatMap((row) => across.map((x) => partAt(row, x, part)))),
  }))
  const inked = rows.map((row) => {
    let ink = 0
    for (let x = from; x < to; x += step)
      if (parts.some(({ part, ground }) => Math.abs(partAt(row, x, part) - ground) > contrast)) ink += step
    return ink > 0 && ink < (to - from) * widest
  })
  return inked.lastIndexOf(true) - inked.indexOf(true) + 1
}
