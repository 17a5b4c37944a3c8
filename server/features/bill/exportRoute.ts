import { FlowType } from '../../../shared/records/bill'
import { type Api, FileReply } from '../../core/Api'
import { type Book, billsOf, bookOf, enteredKinds, isWithin, newestFirst, requirePair } from '../../core/book'
import { datesQuery, periodOf } from '../../core/dateQueries'
import type { Bill } from '../../core/schema'
import { exportColumns, peopleCell, type Side } from './exportFormat'
import { memoryForList, stretchesOf } from './stretches'

/** Without it spreadsheets take the Chinese for another encoding. */
const byteOrderMark = '\ufeff'

/** The bills of a period as a spreadsheet. */
export function exportRoute(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/export', { query: datesQuery }, async ({ caller, query }) => {
    const book = await bookOf(db, caller.id)
    requirePair(book, '导出账单')
    const entered = billsOf(db, book).where('flow_type', 'in', enteredKinds)
    const pieces = [Buffer.from(byteOrderMark + lineOf(exportColumns))]
    const people = cellOf(peopleCell(book.partner ? [caller, book.partner] : [caller]))
    const own = await db.selectFrom('asset').select('id').where('user_id', '=', caller.id).execute()
    const ownAccounts = new Set(own.map(({ id }) => id))
    const room = memoryForList()
    try {
      for await (const stretch of stretchesOf(entered, periodOf(query))) {
        const bills = await entered.where(isWithin(stretch)).selectAll().$call(newestFirst).execute()
        const lines = bills.map((bill) => lineOf([...cellsOf(bill, book, ownAccounts), people]))
        const piece = Buffer.from(lines.join(''))
        pieces.push(piece)
        // Once more as a whole.
        room.take(2 * piece.length)
      }
      const content = Buffer.concat(pieces)
      return new FileReply(`bills_${query.begin}_${query.end}.csv`, 'text/csv; charset=utf-8', content)
    } finally {
      room.end()
    }
  })
}

const lineOf = (cells: string[]) => `${cells.join(',')}\r\n`

function cellsOf(bill: Bill, { userId }: Book, ownAccounts: Set<number>): string[] {
  const owner: Side = bill.owner_id === null ? '共同' : bill.owner_id === userId ? '自己' : '对方'
  const accountOwner: Side = ownAccounts.has(bill.asset_id ?? 0) ? '自己' : '对方'
  return [
    `${bill.day} ${bill.flow_time.slice(11, 16) || '00:00'}`,
    bill.flow_type === FlowType.income.value ? FlowType.income.label : FlowType.expense.label,
    cellOf(bill.category_name),
    (bill.amount / 100).toFixed(2),
    owner,
    cellOf(bill.asset_name),
    cellOf(bill.remark),
    bill.asset_id ? accountOwner : '',
  ]
}

/**
 * On one line, and with a tab in front where a spreadsheet would run it as a formula. In quotes whatever might pass for
 * the sign between cells.
 */
function cellOf(text: string): string {
  const line = text.replace(/\r\n|[\0\n\v\f\r\x85\u2028\u2029]/g, ' ')
  const harmless = /^\s*[=+\-@＝＋－＠]|^\t/.test(line) ? `\t${line}` : line
  return /[",;|\t]/.test(harmless) ? `"${harmless.replaceAll('"', '""')}"` : harmless
}
