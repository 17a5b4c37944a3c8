/* Texts whose columns are parted by blanks, as passbooks are printed, and as people type them. */

interface Cell {
  text: string
  from: number
  to: number
}

/** Chinese signs take twice the room. */
const widthOf = (text: string) => text.length + (text.match(/[\u1100-\u115f\u2e80-\uffe6]/g)?.length ?? 0)

const cellsOf = (line: string): Cell[] =>
  [...line.matchAll(/\S+(?:\s\S+)*/g)].map(({ 0: text, index }) => {
    const from = widthOf(line.slice(0, index))
    return { text, from, to: from + widthOf(text) }
  })

const fewestColumns = 3

/** Where a row has fewer cells than its head, each stands below its own. */
function rowBelow(head: Cell[], cells: Cell[]): string[] {
  const row = head.map(() => '')
  if (cells.length === head.length) return cells.map(({ text }) => text)
  const gapTo = (cell: Cell, { from, to }: Cell) => Math.max(cell.from, from) - Math.min(cell.to, to)
  for (const cell of cells) {
    const gaps = head.map((other) => gapTo(cell, other))
    const place = gaps.indexOf(Math.min(...gaps))
    row[place] = `${row[place]} ${cell.text}`.trim()
  }
  return row
}

/** Nothing where other signs part them, or no head stands above. */
export function rowsOfAligned(written: string[]): string[][] | null {
  const lines = written.map((line) =>
    line
      .replace(/^"([^"]*)"$/, '$1')
      .replaceAll('\u3000', '  ')
      .trimEnd(),
  )
  const all = lines.map(cellsOf)
  const start = all.findIndex(
    (cells, index) => cells.length >= fewestColumns && !/[\d,，;|\t]/.test(lines[index] ?? ''),
  )
  const [head = [], ...rows] = start < 0 ? [] : all.slice(start).filter((cells) => cells.length > 0)
  const whole = rows.filter((cells) => cells.length >= fewestColumns)
  if (whole.length < 2 || whole.length < rows.length / 2) return null
  return all.map((cells, index) =>
    index > start && cells.length > 1 ? rowBelow(head, cells) : cells.map(({ text }) => text),
  )
}
