import { Columns } from './columns'

const textOf = (row: string[]) => row.join('').replace(/\s/g, '')
const isPageNumber = /第\d+页|^\d+\/\d+$/
const fewestCells = 3

/** A printed list has its head on each page. What stands above it there, as on the first one, tells nothing new. */
export function withoutPageHeads(rows: string[][]): string[][] {
  const head = rows.findIndex((row) => Columns.of(row))
  if (head < 0) return rows
  const texts = rows.map(textOf)
  const known = new Set(texts.slice(0, head + 1))
  const isOfPage = (text = '') => known.has(text) || !text || isPageNumber.test(text)
  const ends = texts.flatMap((text, index) => (index > head && text === texts[head] ? [index] : []))
  const heads = ends.flatMap((end) => {
    const last = texts.slice(0, end).findLastIndex((text) => !isOfPage(text))
    // A list of its own has a title.
    const goesOn = (rows[last] ?? []).filter(Boolean).length >= fewestCells
    return goesOn ? Array.from({ length: end - last }, (_, place) => last + 1 + place) : []
  })
  const left = new Set(heads)
  return left.size > 0 ? rows.map((row, index) => (left.has(index) ? [] : row)) : rows
}
