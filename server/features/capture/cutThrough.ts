import type { Word } from './screenWords'

interface Picture {
  data: Uint8Array
  info: { width: number; height: number; channels: number }
}

/** Of a letter's stroke, and of what lies between two letters, for a width of 1152. */
const widest = 44
/** Of a name or an amount. */
const fewestStrokes = 4
/** How much letters differ from what they stand on. What is written in grey names no amount. */
const contrast = { letter: 60, amount: 140 }

/** The amount of a last row of which the lower edge has left so little that nobody finds text in it. */
export function cutThrough({ data, info }: Picture): Pick<Word, 'left' | 'right' | 'top'> | undefined {
  const { width, height, channels } = info
  const last = height - 2
  const colourAt = (x: number, y: number) => {
    const from = (y * width + x) * channels
    return data.subarray(from, from + 3)
  }
  const colours = Array.from({ length: width }, (_, x) => colourAt(x, last))
  const ground = [0, 1, 2].map(
    (part) => colours.map((colour) => colour[part] ?? 0).sort((one, other) => one - other)[width >> 1] ?? 0,
  )
  const inkAt = (x: number, y: number) =>
    Math.max(...colourAt(x, y).map((part, index) => Math.abs(part - (ground[index] ?? 0))))
  const texts: { left: number; right: number; strokes: number; ink: number }[] = []
  for (let x = 0; x < width; x += 1) {
    const left = x
    let ink = 0
    for (let here = inkAt(x, last); x < width && here > contrast.letter; here = inkAt(x, last)) {
      ink = Math.max(ink, here)
      x += 1
    }
    // Beside a name stands its picture.
    if (x === left || x - left > widest) continue
    const text = texts.at(-1)
    if (!text || left - text.right > widest) texts.push({ left, right: x, strokes: 1, ink })
    else Object.assign(text, { right: x, strokes: text.strokes + 1, ink: Math.max(text.ink, ink) })
  }
  const written = texts.filter(({ strokes }) => strokes >= fewestStrokes)
  const [name, amount] = [written[0], written.at(-1)]
  if (!name || !amount || name === amount || name.left > width / 2 || amount.right < width * 0.75)
    return undefined
  if (amount.ink < contrast.amount) return undefined
  const { left, right } = amount
  const isBlank = (y: number) =>
    colours.slice(left, right).every((_, index) => inkAt(left + index, y) <= contrast.letter)
  for (let top = last; top > last - widest; top -= 1) if (isBlank(top)) return { left, right, top }
  return undefined
}
