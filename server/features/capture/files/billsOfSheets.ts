import { isMoment } from '../../../core/dateQueries'
import { largestAmount } from '../../../core/largestAmount'
import { idsOfPeople } from '../../bill/exportFormat'
import type { Sheet } from './sheets'

export interface FileBill {
  flow_type: 'income' | 'expense'
  /** cents */
  amount: number
  /** "2026-12-05 09:07:30" */
  datetime: string
  /** As the file calls it. */
  category: string
  remark: string
  /** All that the file tells of what it was for. */
  words: string
  /** Only the app's own files tell it. */
  ownership: Ownership | null
}

interface Ownership {
  /** None for a shared bill. */
  owner_id: number | null
  account: string
  isOwnAccount: boolean
}

/** Whoever imports a file, and the partner. */
export interface Importer {
  userId: number
  partnerId: number | null
}

/** Why a file gives no bills, for the person. */
export class UnreadableFile extends Error {}

/** The columns by the names that they have in one file or another, the surest first. */
const names = {
  kind: ['收/支', '收支类型', '交易类型', '类型'],
  time: ['交易时间', '交易创建时间', '日期', '时间'],
  amount: ['金额'],
  category: ['交易分类', '类别', '分类'],
  remark: ['备注'],
  goods: ['商品说明', '商品名称', '商品'],
  party: ['交易对方'],
  way: ['交易类型'],
  state: ['交易状态'],
  // Of the app's own files.
  side: ['归属'],
  account: ['账户'],
  accountSide: ['账户归属'],
  people: ['自己、对方'],
}
type Column = keyof typeof names
type Columns = Record<Column, number>

const kinds: Record<string, FileBill['flow_type']> = { 收入: 'income', 支出: 'expense' }
const neverPaid = ['交易关闭', '等待付款']
/** Nobody's words, or the number of an order: the payee tells more. */
const filler = /^(二维码收款|收钱码收款|微信转账)?$|\d{10}/
const longestRemark = 200
/** As much as a row shows well: what other apps write about a payment is rarely worth more. */
const longestName = 10
const longestWords = 1000
export const mostBills = 10_000

/** The bills of all sheets. One that can't be read refuses the file: nobody would miss it in a long list. */
export function billsOfSheets(sheets: Sheet[], importer: Importer): FileBill[] {
  const bills = sheets.flatMap((sheet) =>
    billsOfSheet(sheet, importer, sheets.length > 1 ? `“${sheet.name}”` : ''),
  )
  if (bills.length === 0) throw new UnreadableFile('文件里没有找到账单，请检查文件')
  if (bills.length > mostBills) throw new UnreadableFile(`一次最多导入${mostBills}笔账单，请拆分文件`)
  return bills
}

function billsOfSheet({ rows }: Sheet, importer: Importer, place: string): FileBill[] {
  const head = rows.findIndex((row) => columnsOf(row) !== null)
  const columns = columnsOf(rows[head] ?? [])
  if (!columns) return []
  const isOwnFile = columns.side >= 0
  return rows.flatMap((row, index) => {
    if (index <= head) return []
    const cell = (column: Column) => (row[columns[column]] ?? '').replace(/^\/$/, '')
    const flow_type = kinds[cell('kind')]
    const isNote = !cell('time') && !cell('amount')
    if (!flow_type || isNote || neverPaid.includes(cell('state'))) return []
    const [datetime, amount] = [momentOf(cell('time')), centsOf(cell('amount'))]
    if (datetime === null || amount === null) {
      const what = datetime === null ? '日期' : '金额'
      throw new UnreadableFile(`${place}第${index + 1}行的${what}无法识别，请修改后重试`)
    }
    const goods = cell('goods').replace(/^(收款方|转账)备注[:：]/, '')
    const [remark, party] = [cell('remark'), cell('party')]
    const told = filler.test(goods) ? [remark, party, goods] : [remark, goods, party]
    const name = told.find(Boolean) ?? ''
    return {
      ownership: isOwnFile ? ownershipOf(cell, importer) : null,
      flow_type,
      amount,
      datetime,
      category: cell('category'),
      remark: isOwnFile ? name.slice(0, longestRemark) : [...name].slice(0, longestName).join(''),
      words: [...told, cell('way')].join(' ').slice(0, longestWords),
    }
  })
}

/**
 * What somebody who isn't in the book has owned comes as the importer's. A file that names nobody is their own export,
 * and its accounts are those of whoever owns the bill.
 */
function ownershipOf(cell: (column: Column) => string, { userId, partnerId }: Importer): Ownership {
  const named = idsOfPeople(cell('people'))
  const [self, other] = named.length > 0 ? named : [userId, partnerId]
  const accountSide = cell(named.length > 0 ? 'accountSide' : 'side')
  const idOf = (side: string) => (side === '对方' ? other : self)
  const isPartners = partnerId !== null && idOf(cell('side')) === partnerId
  return {
    owner_id: cell('side') === '共同' ? null : isPartners ? partnerId : userId,
    account: cell('account'),
    isOwnAccount: accountSide !== '' && idOf(accountSide) === userId,
  }
}

/** Nothing for a row that isn't the head of the bills: other lines stand before it. */
function columnsOf(row: string[]): Columns | null {
  const heads = row.map((cell) => cell.replace(/\s|[(（].*/g, ''))
  const placeOf = (column: Column) => heads.indexOf(names[column].find((name) => heads.includes(name)) ?? '?')
  const columns = Object.fromEntries(
    Object.keys(names).map((column) => [column, placeOf(column as Column)]),
  ) as Columns
  return Math.min(columns.kind, columns.time, columns.amount) < 0 ? null : columns
}

function momentOf(text: string): string | null {
  const match =
    /^(\d{4})[-/.年](\d{1,2})[-/.月](\d{1,2})日?(?:[\sT]+(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?$/.exec(
      text,
    )
  if (!match) return null
  const [year, month, day, ...time] = match.slice(1).map((part) => (part ?? '0').padStart(2, '0'))
  const moment = `${year}-${month}-${day} ${time.join(':')}`
  return isMoment(moment) ? moment : null
}

/** Its sign tells nothing that the kind doesn't. */
function centsOf(text: string): number | null {
  const match = /^[+-]?[¥￥]?[+-]?(\d+|\d{1,3}(?:,\d{3})+)(\.\d+)?元?$/.exec(text.replace(/\s/g, ''))
  const cents = match
    ? Math.round(Number(match[1]?.replaceAll(',', '') + (match[2] ?? '')) * 100)
    : Number.NaN
  return cents <= largestAmount ? cents : null
}
