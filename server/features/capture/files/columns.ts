/** The columns by the names that they have in one file or another, the surest first. */
const names = {
  kind: ['收/支', '收支类型', '交易类型', '类型', '收支'],
  time: ['交易时间', '交易创建时间', '日期', '时间'],
  /** Beside the day. */
  clock: ['时间'],
  amount: ['金额', '花费'],
  // In place of a kind.
  expense: ['支出', '支出金额'],
  income: ['收入', '收入金额'],
  currency: ['币种', '货币'],
  category: ['交易分类', '类别', '分类'],
  subcategory: ['子类别', '子分类', '二级分类'],
  remark: ['备注'],
  goods: ['商品说明', '商品名称', '商品', '摘要', '项目', '说明'],
  party: ['交易对方'],
  way: ['交易类型'],
  state: ['交易状态', '当前状态'],
  refunded: ['成功退款'],
  order: ['交易订单号', '交易单号', '交易号'],
  shopOrder: ['商家订单号', '商户单号', '商户订单号'],
  // Of the app's own files.
  side: ['归属'],
  account: ['账户'],
  accountSide: ['账户归属'],
  people: ['自己、对方'],
}
export type Column = keyof typeof names
type Places = Record<Column, number>

/** Where the columns of a sheet are. */
export class Columns {
  /** Only the app's own files tell whose a bill is. */
  readonly isOwnFile: boolean
  /** Only payment apps call it so, and they count in yuan. */
  readonly isPaymentApp: boolean

  private constructor(
    heads: string[],
    private readonly places: Places,
  ) {
    this.isOwnFile = this.has('side')
    this.isPaymentApp = heads.includes('收/支')
  }

  /** Nothing for a row that isn't the head of the bills: other lines stand before it. */
  static of(row: string[]): Columns | null {
    const heads = row.map((cell) => cell.replace(/\s|[(（].*/g, ''))
    const placeOf = (column: Column) =>
      heads.indexOf(names[column].find((name) => heads.includes(name)) ?? '?')
    const places = Object.fromEntries(
      Object.keys(names).map((column) => [column, placeOf(column as Column)]),
    ) as Places
    const columns = new Columns(heads, places)
    const tellsKind = columns.has('kind', 'amount') || columns.has('expense', 'income')
    return columns.has('time') && tellsKind ? columns : null
  }

  has(...columns: Column[]): boolean {
    return columns.every((column) => this.places[column] >= 0)
  }

  /** A "/" stands for nothing in files of payment apps. */
  cell(row: string[], column: Column): string {
    const text = row[this.places[column]] ?? ''
    return text === '/' && !this.isOwnFile ? '' : text
  }
}
