import { inflateRawSync } from 'node:zlib'
import { read, SSF, type WorkSheet } from '@e965/xlsx'
import { formatDate, secondPattern } from '../../../../shared/dates'
import { isMarkup, sheetsOfMarkup } from './markup'

/** What somebody reads there, row by row: all cells are texts. */
export interface Sheet {
  name: string
  rows: string[][]
}

/** No cell of a payment is longer, and to look for words in a long one takes long. */
const longestCell = 300
const shortened = ({ name, rows }: Sheet): Sheet => ({
  name: name.slice(0, longestCell),
  rows: rows.map((row) => row.map((cell) => cell.slice(0, longestCell))),
})

/** It unpacks to more than was allowed. */
export class LargeFile extends Error {}

/** Why a file gives no bills, for the person. */
export class UnreadableFile extends Error {}

/** Nothing when it is neither a spreadsheet nor a text. Throws when it can't be read or unpacks to more bytes. */
export function sheetsOf(file: Buffer, mostUnpacked: number): Sheet[] | null {
  const isZip = file.indexOf('504b0304', 0, 'hex') === 0
  const isOldExcel = file.indexOf('d0cf11e0', 0, 'hex') === 0
  // Payment apps send their statements packed, and with a password.
  if (isZip && !file.includes('workbook') && /\.(csv|xlsx?|pdf)/i.test(file.toString('latin1')))
    throw new UnreadableFile('请先解压文件，再选择里面的账单')
  if (isZip) checkUnpacked(file, mostUnpacked)
  if (isZip || isOldExcel) return excelSheets(file).map(shortened)
  const text = textOf(file)
  if (text === null) return null
  return (isMarkup(text) ? sheetsOfMarkup(text) : [{ name: '', rows: rowsOfCsv(text) }]).map(shortened)
}

/** The library unpacks whatever the list at the end of the file names, and the sizes there may be invented. */
function checkUnpacked(file: Buffer, most: number): void {
  const end = file.lastIndexOf('PK\x05\x06')
  let [left, at] = [most, file.readUInt32LE(end + 16)]
  for (let count = file.readUInt16LE(end + 10); count > 0; count--) {
    const [size, header] = [file.readUInt32LE(at + 20), file.readUInt32LE(at + 42)]
    const content = header + 30 + file.readUInt16LE(header + 26) + file.readUInt16LE(header + 28)
    if (file.readUInt16LE(at + 10) !== 0) left -= unpackedSize(file.subarray(content, content + size), left)
    at += 46 + file.readUInt16LE(at + 28) + file.readUInt16LE(at + 30) + file.readUInt16LE(at + 32)
  }
}

function unpackedSize(content: Buffer, most: number): number {
  if (most <= 0) throw new LargeFile()
  try {
    return inflateRawSync(content, { maxOutputLength: most }).length
  } catch (error) {
    throw (error as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE' ? new LargeFile() : error
  }
}

function excelSheets(file: Buffer): Sheet[] {
  const book = openedBook(file)
  const date1904 = book.Workbook?.WBProps?.date1904 ?? false
  return book.SheetNames.map((name) => {
    const rows = (book.Sheets[name] as WorkSheet)['!data'] ?? []
    return {
      name,
      rows: Array.from(rows, (row) => Array.from(row ?? [], (cell) => textOfCell(cell, date1904))),
    }
  })
}

function openedBook(file: Buffer) {
  try {
    return read(file, { type: 'buffer', dense: true, cellNF: true, cellText: false, cellFormula: false })
  } catch (error) {
    const isLocked = error instanceof Error && /password|encrypted/i.test(error.message)
    throw isLocked ? new UnreadableFile('文件有密码，请取消密码后重试') : error
  }
}

function textOfCell(cell: WorkSheet['A1'], date1904: boolean): string {
  if (!cell || cell.t === 'e') return ''
  if (typeof cell.v !== 'number') return String(cell.v ?? '').trim()
  if (!SSF.is_date(String(cell.z ?? ''))) return String(Number(cell.v.toPrecision(12)))
  // By its parts: a `Date` would bring the time zone of this machine into it.
  const { y, m, d, H, M, S } = SSF.parse_date_code(cell.v, { date1904 })
  // Without a day it is a time of day.
  return formatDate(new Date(y, m - 1, d, H, M, S), cell.v < 1 ? 'HH:mm:ss' : secondPattern)
}

function textOf(file: Buffer): string | null {
  // As spreadsheets write "Unicode text".
  const isWide = file[0] === 0xff && file[1] === 0xfe
  for (const encoding of isWide ? ['utf-16le'] : ['utf-8', 'gb18030']) {
    try {
      const text = new TextDecoder(encoding, { fatal: true }).decode(file)
      return text.includes('\0') || text.startsWith('%PDF') ? null : text
    } catch {}
  }
  return null
}

/**
 * Between commas, or whatever there is more of. A cell in quotes may hold both, and line breaks. Banks write a tab behind
 * each cell, before its comma, so that spreadsheets take it for a text, or ="1".
 */
function rowsOfCsv(text: string): string[][] {
  const count = (sign: string) => text.split(sign === '\t' ? /\t(?!"?[,;\r\n])/ : sign).length
  const sign = [',', '\t', ';', '|'].reduce((most, other) => (count(other) > count(most) ? other : most))
  const blanks = sign === '\t' ? ' *' : '[ \\t]*'
  const cell = new RegExp(
    `(?:${blanks}=?"([^"]*(?:""[^"]*)*)"${blanks}(?=[${sign}\\r\\n]|$)|([^${sign}\\r\\n]*))([${sign}]|\\r\\n?|\\n|$)`,
    'y',
  )
  const rows: string[][] = [[]]
  while (cell.lastIndex < text.length) {
    const [, quoted, plain = '', after] = cell.exec(text) ?? []
    rows.at(-1)?.push((quoted?.replaceAll('""', '"') ?? plain).trim())
    if (after !== sign) rows.push([])
  }
  return rows
}
