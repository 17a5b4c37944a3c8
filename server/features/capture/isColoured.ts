import type { Picture } from './cutThrough'
import type { Word } from './screenWords'

/** Pixels: the strokes of letters are wider. */
const step = 2
/** How far the parts of a colour are from each other. */
const leastColour = 70

/** Whether a text is written in a colour, and not in black, grey or white. */
export function isColoured(
  { data, info }: Picture,
  { left, right, top, bottom }: Pick<Word, 'left' | 'right' | 'top' | 'bottom'>,
): boolean {
  const colourAt = (x: number, y: number) => {
    const from = (Math.floor(y) * info.width + Math.floor(x)) * info.channels
    return data.subarray(from, from + 3)
  }
  const ground = colourAt(left, top)
  let [ink, most] = [ground, 0]
  for (let y = top; y < Math.min(bottom, info.height); y += step)
    for (let x = left; x < Math.min(right, info.width); x += step) {
      const colour = colourAt(x, y)
      const contrast = colour.reduce((all, part, place) => all + Math.abs(part - (ground[place] ?? 0)), 0)
      if (contrast > most) [ink, most] = [colour, contrast]
    }
  return Math.max(...ink) - Math.min(...ink) > leastColour
}
