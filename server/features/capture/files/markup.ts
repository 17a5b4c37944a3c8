import type { Sheet } from './sheets'

/* Banks name a web page "xls", or what older spreadsheets write as XML. Anybody may have made one: nothing is looked for twice. */

export const isMarkup = (text: string) => /^\s{0,9}<(!doctype html|html|table|\?xml)/i.test(text)

/** A title may stand above all columns. */
const mostColumns = 40
const entities: Record<string, string> = {
  nbsp: ' ',
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  yen: '¥',
  eacute: 'é',
}

export function sheetsOfMarkup(text: string): Sheet[] {
  const [first = '', ...named] = text.split(/<(?:ss:)?worksheet(?=\s)/i)
  return (named.length > 0 ? named : [first]).map((part) => ({
    name: /^[^>]{0,99}ss:name="([^">]{0,99})"/i.exec(part)?.[1] ?? '',
    rows: rowsOf(part),
  }))
}

function rowsOf(table: string): string[][] {
  /** For each column, the first row below a cell that goes on there. */
  const free: number[] = []
  return table
    .split(/<(?:tr|(?:ss:)?row)(?=[\s>])/i)
    .slice(1)
    .map((row, number) => cellsOf(row, number, free))
}

function cellsOf(row: string, number: number, free: number[]): string[] {
  const cells: string[] = []
  for (const cell of row.split(/<(?:t[dh]|(?:ss:)?cell)(?=[\s>/])/i).slice(1)) {
    const end = cell.indexOf('>')
    const about = cell.slice(0, Math.min(end, 500))
    const numberOf = (name: string) =>
      Math.min(Number(new RegExp(`${name}\\s?=\\s?["']?(\\d{1,5})`, 'i').exec(about)?.[1] ?? 0), mostColumns)
    // Empty cells before it may be left out.
    while (cells.length < numberOf('ss:index') - 1) cells.push('')
    while ((free[cells.length] ?? 0) > number) cells.push('')
    const place = cells.length
    const [content = ''] = cell.slice(end + 1).split(/<\/(?:t[dhr]|table|(?:ss:)?cell)/i, 1)
    cells.push(wordsIn(content))
    for (let more = Math.max(numberOf('colspan') - 1, numberOf('mergeacross')); more > 0; more--)
      cells.push('')
    const below = number + numberOf('rowspan')
    for (let column = place; below > number + 1 && column < cells.length; column++) free[column] = below
  }
  return cells
}

const wordsIn = (content: string) =>
  content
    .split('<')
    .map((part, index) => (index === 0 ? part : part.slice(part.indexOf('>') + 1)))
    .join('')
    .replace(/&(\w{2,6});/g, (whole, name) => entities[name] ?? whole)
    .replace(/&#(?:x([\da-f]{1,5})|(\d{1,6}));/gi, (_, hex, code) =>
      String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(code)),
    )
    .trim()
