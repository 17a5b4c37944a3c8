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
  const heads = rows.flatMap((row, index) => {
    const columns = Columns.of(row)
    return columns ? [{ columns, index }] : []
  })
  const sheetTitle = `${name} ${rows.slice(0, heads[0]?.index).flat().join(' ')}`
  let title = sheetTitle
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
