import { inflateRawSync } from 'node:zlib'
import { CFB, type ParsingOptions, parse_zip, read, SSF, type WorkBook, type WorkSheet } from '@e965/xlsx'
import { formatDate, secondPattern } from '../../../../shared/dates'
import { rowsOfAligned } from './alignedColumns'
import { isMarkup, sheetsOfMarkup } from './markup'
import { rowsOfNotes } from './notes'
import { withPlainDigits } from './plainDigits'

declare module '@e965/xlsx' {
  /** What `read` does with the parts of a packed file. */
  function parse_zip(parts: unknown, options: ParsingOptions): WorkBook
}

/** What somebody reads there, row by row: all cells are texts. */
export interface Sheet {
  name: string
  rows: string[][]
}

/** No cell of a payment is longer, and to look for words in a long one takes long. */
const longestCell = 300
const shortened = ({ name, rows }: Sheet): Sheet => ({
  name: name.slice(0, longestCell),
  rows: rows.map((row) => row.map((cell) => withPlainDigits(cell.slice(0, longestCell)))),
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
  if (isZip) return excelSheets(parse_zip(partsOf(file, mostUnpacked), { ...options })).map(shortened)
  if (isOldExcel) return excelSheets(openedBook(file)).map(shortened)
  const text = textOf(file)
  if (text === null) return null
  return (isMarkup(text) ? sheetsOfMarkup(text) : [{ name: '', rows: rowsOfCsv(text) }]).map(shortened)
}

/** What a spreadsheet is written in. Pictures tell nothing, and no other archive in it is opened. */
const isPart = /\.(xml|rels|bin|iwa)$/i

/**
 * The parts of a packed one. The library would believe whatever the file tells of them: where one is shorter than that,
 * the rest would be what others' files have left in the memory.
 */
function partsOf(file: Buffer, most: number) {
  const parts = CFB.utils.cfb_new()
  const end = file.lastIndexOf('PK\x05\x06')
  let [left, at] = [most, file.readUInt32LE(end + 16)]
  for (let count = file.readUInt16LE(end + 10); count > 0; count--) {
    const [size, header] = [file.readUInt32LE(at + 20), file.readUInt32LE(at + 42)]
    const name = file.toString('latin1', at + 46, at + 46 + file.readUInt16LE(at + 28))
    if (left <= 0) throw new LargeFile()
    if (isPart.test(name)) {
      const begin = header + 30 + file.readUInt16LE(header + 26) + file.readUInt16LE(header + 28)
      const packed = file.subarray(begin, begin + size)
      const content = file.readUInt16LE(at + 10) === 0 ? packed : inflated(packed, left)
      left -= content.length
      CFB.utils.cfb_add(parts, name, withPictograms(content), { unsafe: true })
    }
    at += 46 + file.readUInt16LE(at + 28) + file.readUInt16LE(at + 30) + file.readUInt16LE(at + 32)
  }
  return parts
}

/** The library takes "&#128176;" for another sign than "💰". */
function withPictograms(content: Buffer): Buffer {
  if (!content.includes('&#12')) return content
  const signOf = (code: string) => Buffer.from(String.fromCodePoint(Number(code))).toString('latin1')
  const text = content.toString('latin1').replace(/&#(12\d{4});/g, (_, code) => signOf(code))
  return Buffer.from(text, 'latin1')
}

function inflated(content: Buffer, most: number): Buffer {
  try {
    return inflateRawSync(content, { maxOutputLength: most })
  } catch (error) {
    throw (error as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE' ? new LargeFile() : error
  }
}

const options: ParsingOptions = { dense: true, cellNF: true, cellText: false, cellFormula: false }

function excelSheets(book: WorkBook): Sheet[] {
  const date1904 = book.Workbook?.WBProps?.date1904 ?? false
  return book.SheetNames.map((name) => {
    const rows = (book.Sheets[name] as WorkSheet)['!data'] ?? []
    return {
      name,
      rows: withinOneColumn(
        Array.from(rows, (row) => Array.from(row ?? [], (cell) => textOfCell(cell, date1904))),
      ),
    }
  })
}

/** A text may be pasted there: notes of a phone, or lines with commas. */
function withinOneColumn(rows: string[][]): string[][] {
  if (rows.some((row) => row.filter(Boolean).length > 1)) return rows
  return rowsOfCsv(rows.map((row) => row.join('').replace(midnight, '')).join('\n'))
}
/** Behind a day that stands alone. */
const midnight = / 00:00:00$/

function openedBook(file: Buffer): WorkBook {
  try {
    return read(file, { ...options, type: 'buffer' })
  } catch (error) {
    const isLocked = error instanceof Error && /password|encrypted/i.test(error.message)
    throw isLocked ? new UnreadableFile('文件有密码，请取消密码后重试') : error
  }
}

const secondsOfDay = 86_400

function textOfCell(cell: WorkSheet['A1'], date1904: boolean): string {
  if (!cell || cell.t === 'e') return ''
  if (typeof cell.v !== 'number') return String(cell.v ?? '').trim()
  if (!SSF.is_date(String(cell.z ?? '')))
    return String(Number.isInteger(cell.v) ? cell.v : Number(cell.v.toPrecision(12)))
  // By its parts: a `Date` would bring the time zone of this machine into it.
  // Some programs write so few digits that 17:00 is a little less.
  const nearest = Math.round(cell.v * secondsOfDay) / secondsOfDay
  const { y, m, d, H, M, S } = SSF.parse_date_code(nearest, { date1904 })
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

/** "日期,类型,金额" stands above no notes. */
const isHead = (line: string) => /^[^\d,]+(,[^\d,]+){2,}$/.test(line)

/**
 * Between commas, or whatever there is more of outside of quotes. A cell in quotes may hold both, and line breaks. Banks
 * write a tab behind each cell, before its comma, so that spreadsheets take it for a text, or ="1", or '1.
 */
function rowsOfCsv(text: string): string[][] {
  const plain = text.replace(/"[^"\n]*"/g, '')
  const count = (sign: string) => plain.split(sign === '\t' ? /\t(?!"?[,;\r\n])/ : sign).length
  const sign = [',', '\t', ';', '|'].reduce((most, other) => (count(other) > count(most) ? other : most))
  const lines = withPlainDigits(text).split(/\r\n?|\n/)
  const others = sign === ',' && !lines.some(isHead) ? (rowsOfAligned(lines) ?? rowsOfNotes(lines)) : null
  if (others) return others
  const blanks = sign === '\t' ? ' *' : '[ \\t]*'
  const cell = new RegExp(
    `(?:${blanks}=?"([^"]*(?:""[^"]*)*)"${blanks}(?=[${sign}\\r\\n]|$)|([^${sign}\\r\\n]*))([${sign}]|\\r\\n?|\\n|$)`,
    'y',
  )
  const rows: string[][] = [[]]
  while (cell.lastIndex < text.length) {
    const [, quoted, plain = '', after] = cell.exec(text) ?? []
    const whole = quoted?.replaceAll('""', '"').replace(/^="([^"]*)"$/, '$1') ?? plain
    rows.at(-1)?.push(whole.trim().replace(/^'(?=[-+]?\d)/, ''))
    if (after !== sign) rows.push([])
  }
  return rows
}
