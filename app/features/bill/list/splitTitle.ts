const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })
/** Widths of single characters don't add up exactly. */
const tolerance = 1

/** What fits on the first line, and the rest; the rest is empty when all of it fits. */
export function splitTitle(
  title: string,
  width: number,
  widthOf: (text: string) => number,
): [first: string, rest: string] {
  if (widthOf(title) <= width) return [title, '']
  let used = 0
  for (const { segment, index } of graphemes.segment(title)) {
    used += widthOf(segment)
    // A first character that is too wide by itself stays nevertheless.
    if (used > width + tolerance && index > 0) return [title.slice(0, index), title.slice(index)]
  }
  return [title, '']
}
