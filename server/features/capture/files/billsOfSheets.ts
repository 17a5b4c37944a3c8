import { groupBy } from '../../../../shared/groupBy'
import { isSum, type LeftOut, type Reason } from '../payments'
import { FileRows, type Problem } from './FileRows'
import { withFactsTogether } from './factsAbove'
import type { FileBill, Importer, Payment } from './filePayment'
import { withWeekdays } from './headings'
import { lastDayBefore } from './ListDays'
import { listedOnce, settled, withRefundsOfOrders, withReturned } from './refunds'
import { withoutReplaced } from './replaced'
import { type Sheet, UnreadableFile } from './sheets'
import { guessedTablesOf, type Table, tablesOf, undatedTablesOf } from './tables'

export interface BillsOfFile {
  bills: FileBill[]
  /** Why each of the others makes no bill. */
  leftOut: LeftOut[]
  /** Those without a list of payments. */
  otherSheets: string[]
}

/** Of one kind, before only their number is told. */
const mostRows = 5
/** Of all lists together: one sheet may have thousands, each with faults of its own. */
const mostProblems = 50
export const mostBills = 10_000
/** With those that make no bill. */
const mostPayments = 2 * mostBills
const tooMany = new UnreadableFile(`一次最多导入${mostBills}笔账单，请拆分文件`)
/** Several years of days. What is wrong with them, or was left out, is told by their names. */
const mostSheets = 1000

/** They tell enough of the others. */
const mostAlike = 12
const paidIn = ({ table }: { table: Table }) =>
  table.rows.slice(0, mostAlike).filter((row) => !row.some((cell) => isSum.test(cell)))

/** The bills of all sheets. One that can't be read refuses the file: nobody would miss it in a long list. */
export function billsOfSheets(written: Sheet[], writer: Importer): BillsOfFile {
  if (written.length > mostSheets) throw new UnreadableFile(`一次最多读取${mostSheets}个工作表，请拆分文件`)
  const sheets = written.map(({ name, rows }) => ({
    name,
    rows: withWeekdays(withFactsTogether(rows), `${name} ${writer.fileName}`, writer.today),
  }))
  const months = sheets.flatMap(({ name }) => /^(\d{1,2})月?$/.exec(name)?.[1] ?? [])
  // "1月" of a whole year isn't that of the new one.
  const isOfLastYear =
    months[0] === '1' && months.some((month) => Number(month) > Number(writer.today.slice(5, 7)))
  const importer = isOfLastYear ? { ...writer, today: lastDayBefore(writer.today) } : writer
  const listsBy = (tablesOf: (sheet: Sheet) => Table[]) => {
    const all = sheets.flatMap((sheet) => tablesOf(sheet).map((table) => ({ sheet, table })))
    const alike = groupBy(all, ({ table }) => table.columns.head)
    return all.map(({ sheet, table }) => {
      const others = (alike.get(table.columns.head) ?? []).slice(0, mostAlike)
      const rowsAlike = others.filter((other) => other.table !== table).flatMap(paidIn)
      return { sheet, ...new FileRows({ ...table, rowsAlike }, importer) }
    })
  }
  let lists = listsBy(tablesOf)
  if (lists.length === 0) lists = listsBy((sheet) => guessedTablesOf(sheet, writer.fileName))
  if (lists.length === 0) lists = listsBy(undatedTablesOf).filter(({ payments }) => payments.length > 0)
  if (lists.length === 0)
    throw new UnreadableFile('没有找到账单：表格里要有“日期”和“金额”两列，最好还有“类型”（收入或支出）')
  const problems = lists.flatMap(({ sheet, problems }) =>
    namesOf(problems).map((name) => (sheets.length > 1 ? `“${sheet.name}”${name}` : name)),
  )
  if (problems.length > 0) {
    const more = problems.length > mostProblems ? '等' : ''
    throw new UnreadableFile(`${problems.slice(0, mostProblems).join('、')}${more}无法识别，请修改后重试`)
  }

  const payments = withOrdersOnce(
    withReturned(withRefundsOfOrders(listedOnce(withoutReplaced(lists.flatMap(({ payments }) => payments))))),
  )
  if (payments.length > mostPayments) throw tooMany
  const file: BillsOfFile = { bills: [], leftOut: [], otherSheets: [] }
  for (const { what, bill } of settled(payments)) {
    if (what === 'bill') file.bills.push(bill)
    else file.leftOut.push({ reason: what, name: nameOf(bill, what) })
  }
  if (file.bills.length > mostBills) throw tooMany
  const others = sheets.filter((sheet) => !lists.some((list) => list.sheet === sheet))
  const isFilled = ({ rows }: Sheet) => rows.some((row) => row.some(Boolean))
  return { ...file, otherSheets: others.filter(isFilled).map(({ name }) => name) }
}

/** Of several things some shops write beside each what was paid for all. */
function withOrdersOnce(payments: Payment[]): Payment[] {
  const orders = new Map<string, string>()
  return payments.map((payment) => {
    const { what, order, goods, bill } = payment
    if (what !== 'bill' || !order || !goods) return payment
    const key = [order, bill.datetime, bill.flow_type, bill.amount].join(' ')
    const first = orders.get(key) ?? goods
    orders.set(key, first)
    return first === goods ? payment : { ...payment, bill: { ...bill, doubt: '同一订单同额' } }
  })
}

/** Beside a sum may stand how many it counts. What a card has a minus before is no refund there. */
const nameOf = ({ remark, categories: [category = ''] }: FileBill, what: Reason) =>
  /^\d*$/.test(remark) ? (what === 'sum' && category === '退款' ? '' : category) : remark

/** "第3、7行的日期" */
function namesOf(problems: Problem[]): string[] {
  return Array.from(
    groupBy(problems, ({ what }) => what),
    ([what, some]) => {
      const rows = [...new Set(some.map(({ row }) => row))]
      return `第${rows.slice(0, mostRows).join('、')}${rows.length > mostRows ? `等${rows.length}` : ''}行的${what}`
    },
  )
}
