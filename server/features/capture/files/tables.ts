import { Columns } from './columns'
import type { Sheet } from './sheets'

/** A list of payments in a sheet, which may have several of them. */
export interface Table {
  columns: Columns
  /** What stands above it, or the last title before that. */
  title: string
  /** The sheet's name, and what stands above all. */
  sheetTitle: string
  /** The number of its first row in the sheet. */
  first: number
  rows: string[][]
}

export function tablesOf({ name, rows }: Sheet): Table[] {
  const head = rows.findIndex((row) => Columns.of(row))
  const sheetTitle = `${name} ${rows.slice(0, Math.max(head, 0)).flat().join(' ')}`
  const starts = startsOf(rows[head] ?? [])
  return starts.flatMap((start, place) => {
    const side = starts.length > 1 ? rows.map((row) => row.slice(start, starts[place + 1])) : rows
    return tablesBelow(side, name, sheetTitle)
  })
}

/** Where lists begin that stand side by side: each has a day and an amount. */
function startsOf(head: string[]): number[] {
  const day = head.findIndex((cell) => /日|时间|date/i.test(cell))
  const again = head.flatMap((cell, index) => (index > day && cell && cell === head[day] ? [index] : []))
  const starts = [0, ...again]
  const areLists = starts.every((start, place) => Columns.of(head.slice(start, starts[place + 1])))
  return areLists ? starts : [0]
}

function tablesBelow(rows: string[][], name: string, sheetTitle: string): Table[] {
  const heads = rows.flatMap((row, index) => {
    const columns = Columns.of(row)
    return columns ? [{ columns, index }] : []
  })
  let title = `${name} ${rows.slice(0, heads[0]?.index).flat().join(' ')}`
  return heads.map(({ columns, index }, place) => {
    const above = rows.slice(place > 0 ? (heads[place - 1]?.index ?? 0) + 1 : 0, index)
    // A title has a row for itself; below a list only the last ones are no payments.
    const last = place > 0 ? above.findLastIndex((row) => row.filter(Boolean).length > 1) : -1
    const own = above
      .slice(last + 1)
      .flat()
      .join(' ')
      .trim()
    if (own) title = own
    return {
      columns,
      title,
      sheetTitle,
      first: index + 2,
      rows: rows.slice(index + 1, heads[place + 1]?.index),
    }
  })
}
