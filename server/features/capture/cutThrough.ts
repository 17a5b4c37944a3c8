import type { Word } from './screenWords'

export interface Picture {
  data: Uint8Array
  info: { width: number; height: number; channels: number }
}

/** For a width of 1152: of a letter's stroke, between two strokes of a text, below a list, and above what an edge has cut. */
const widest = { stroke: 44, gap: 60, bar: 110, rim: 5 }
/** Of a name or an amount. "9.90" beside a name has as few as three. */
const fewestStrokes = { line: 4, amount: 3 }
/** How much letters differ from what they stand on. What is written in grey names no amount. */
const contrast = { letter: 60, amount: 140 }

/**
 * The amount of a last row of which the lower edge, or a bar above that, has left so little that nobody finds text in it,
 * or its name, which reaches higher; or the amount of a first one, which only the upper edge itself may have cut.
 */
export function cutThrough(
  { data, info }: Picture,
  isFirst = false,
): Pick<Word, 'left' | 'right' | 'top' | 'bottom'> | undefined {
  const { width, height, channels } = info
  const rowAt = (y: number) => (isFirst ? height - 1 - y : y)
  const colourAt = (x: number, y: number) => {
    const from = (rowAt(y) * width + x) * channels
    return data.subarray(from, from + 3)
  }
  const inkIn = (y: number) => {
    const colours = Array.from({ length: width }, (_, x) => colourAt(x, y))
    const ground = [0, 1, 2].map(
      (part) => colours.map((colour) => colour[part] ?? 0).sort((one, other) => one - other)[width >> 1] ?? 0,
    )
    return colours.map((colour) =>
      Math.max(...colour.map((part, index) => Math.abs(part - (ground[index] ?? 0)))),
    )
  }
  const textsIn = (inks: number[]) => {
    const texts: { left: number; right: number; strokes: number; ink: number }[] = []
    for (let x = 0; x < width; x += 1) {
      const left = x
      let ink = 0
      for (let here = inks[x] ?? 0; x < width && here > contrast.letter; here = inks[x] ?? 0) {
        ink = Math.max(ink, here)
        x += 1
      }
      // Beside a name stands its picture.
      if (x === left || x - left > widest.stroke) continue
      const text = texts.at(-1)
      if (!text || left - text.right > widest.gap) texts.push({ left, right: x, strokes: 1, ink })
      else Object.assign(text, { right: x, strokes: text.strokes + 1, ink: Math.max(text.ink, ink) })
    }
    return texts.some(({ strokes }) => strokes >= fewestStrokes.line)
      ? texts.filter(({ strokes }) => strokes >= fewestStrokes.amount)
      : []
  }
  for (let last = height - 2; last > height - (isFirst ? widest.rim : widest.bar); last -= 1) {
    const texts = textsIn(inkIn(last))
    const text = texts.at(-1)
    if (!text) continue
    const { left, right, ink } = text
    const isAmount = left >= width / 2 && right >= width * 0.75
    // Names reach higher than amounts.
    const isName = !isFirst && texts.length === 1 && left < width / 3
    if (!(isAmount || isName) || ink < contrast.amount) return undefined
    let end = right
    for (let top = last; top > last - widest.stroke; top -= 1) {
      const inks = inkIn(top)
      if (inks.slice(left, right).every((here) => here <= contrast.letter))
        return isFirst
          ? { left, right: end, top: rowAt(last), bottom: rowAt(top) }
          : { left, right: end, top, bottom: last }
      // The bar of a last "5" reaches farther than what is left below it.
      while ((inks[end] ?? 0) > contrast.letter) end += 1
    }
    return undefined
  }
  return undefined
}
