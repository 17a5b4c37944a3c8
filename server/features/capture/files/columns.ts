import { knowsThing } from '../../category/categoryByWords'
import { moneyOf } from '../money'
import { tells } from '../names'

/** The columns by the names that they have in one file or another, the surest first. */
const names = {
  kind: [
    ...[
      '收/支',
      '收/支/其他',
      '收支类型',
      '收支',
      '收入/支出',
      '收支方向',
      '收/付',
      '收付',
      '收支标志',
      '借贷标志',
      '借贷状态',
      '借贷方向',
      '借贷类型',
      '借/贷',
      '借贷',
    ],
    ...['income/expense', '交易类型', '类型', 'type', 'transactiontype'],
  ],
  time: [
    ...['交易日期', '日期', '记账日期', '交易日', '消费日期', '交易时间', '交易创建时间', '时间'],
    ...[
      '付款时间',
      '扣款日',
      '付款日',
      '消费日',
      '哪天',
      '年月日',
      '什么时候',
      '日子',
      '几号',
      '日',
      'date',
      'transactiondate',
      'transactiontime',
      'datetime',
      'posteddate',
      'time',
      'day',
    ],
  ],
  /** Of a credit card, where that one is empty. */
  bookedTime: ['记账日期', '记账日', '入账日期', '入账日'],
  /** Beside the day. */
  clock: ['交易时间', '记账时间', '时间', 'time'],
  amount: [
    ...[
      '自费',
      '自付金额',
      '我承担',
      '我分摊',
      '我的份额',
      '我的部分',
      '我那份',
      '我该出',
      '个人承担',
      '实际花费',
      '实际支出',
      '实扣金额',
      '实付金额',
      '实付款',
      '实付',
      '结算金额',
      '到账金额',
      '结算币/金额',
      '结算币种/金额',
      '清算币种/金额',
      '清算金额',
      '记账金额/币种',
      '入账金额/币种',
      '入账币种/金额',
      '入账金额',
      '人民币金额',
      '折合人民币',
      '人民币',
      '金额',
      '交易金额',
      '收入/支出金额',
      '支付金额',
      '实收金额',
      '实收款',
      '买家实际支付金额',
      '实收',
      '应缴金额',
      '应付金额',
      '成交价',
    ],
    ...[
      '交易币种/金额',
      '花费',
      '总价',
      '总额',
      '交易额',
      '消费额',
      '发生额',
      '通行费',
      '钱',
      '已付',
      '礼金',
      'amount',
      'cost',
      'fare',
      'money',
      'price',
      'spent',
      'total',
      'value',
    ],
  ],
  // In place of a kind.
  expense: [
    ...[
      '支出',
      '支取',
      '支出金额',
      '记账金额(支出)',
      '交易金额(支出)',
      '取出金额',
      '支取金额',
      '取出',
      '提取',
      '转出',
      '出账',
      '送出',
      '转出金额',
      '花掉',
      '花了',
    ],
    ...[
      '借方金额',
      '借方发生额',
      '借方',
      'expense',
      'expenseamount',
      'debit',
      'withdrawal',
      'outflow',
      'moneyout',
      'paidout',
    ],
  ],
  income: [
    ...[
      '收入',
      '存入',
      '收入金额',
      '记账金额(收入)',
      '交易金额(收入)',
      '存入金额',
      '转入金额',
      '转入',
      '入账',
      '收到',
      '进账',
      '挣了',
      '赚了',
    ],
    ...[
      '贷方金额',
      '贷方发生额',
      '贷方',
      'income',
      'incomeamount',
      'credit',
      'deposit',
      'inflow',
      'moneyin',
      'paidin',
    ],
  ],
  currency: ['结算币种', '清算币种', '入账币种', '记账币种', '币种', '货币', '币别', '交易币种', 'currency'],
  category: [
    '交易分类',
    '类别',
    '分类',
    '一级分类',
    '大类',
    '支出大类',
    '收入大类',
    '车型',
    'category',
    'categoryname',
    'toaccount/tocategory',
  ],
  subcategory: ['子类别', '子分类', '二级分类', '小类', '支出小类', '餐别', '餐次', 'subcategory'],
  remark: ['备注', '备注信息', '留言', 'note', 'notes', 'remark', 'memo'],
  goods: [
    ...[
      '商品说明',
      '商品名称',
      '商品',
      '交易说明',
      '交易描述',
      '交易详情',
      '附言',
      '交易附言',
      '客户摘要',
      '交易地点/附言',
      '交易备注',
    ],
    ...['交易用途', '用途', '摘要', '交易摘要', '项目', '内容', '名称', '事项', '明细', '说明', '描述'],
    ...[
      '商品/服务',
      '宝贝标题',
      '宝贝名称',
      '商品标题',
      '订单标题',
      'description',
      'details',
      'comment',
      'title',
      'item',
      'product',
      'name',
    ],
  ],
  // Where incomes stand beside expenses.
  expenseGoods: ['支出项目', '支出说明', '支出内容', '支出明细'],
  incomeGoods: ['收入项目', '收入说明', '收入内容', '收入明细', '收入来源', '卖什么', '卖了什么'],
  party: [
    '交易对方',
    '对方',
    '交易对手',
    '借贷账户',
    '加油站',
    '交易场所',
    '交易地点',
    '消费地点',
    '商户名称',
    '商户名称/城市',
    '商家',
    '商家名称',
    '店铺名称',
    '店铺',
    '门店名称',
    '门店',
    '窗口',
    '档口',
    '在哪',
    '收件人',
    'payee',
    'merchant',
    'counterparty',
  ],
  /** A bank names there who has carried the money, or whom it went to. */
  holder: ['对手信息', '对方信息', '交易方', '顾客', '顾客姓名', '客人'],
  /** As a bank sums it up. */
  summary: ['摘要', '交易摘要', '交易名称', '业务摘要', '服务类型'],
  way: ['交易类型', '业务类型', '账务类型', '交易方式', '订单类型'],
  /** Of journeys. The first may have both ends. */
  from: [
    '区间',
    '乘车区间',
    '起点',
    '出发地',
    '出发站',
    '出发',
    '上车地点',
    '上车站',
    '入口站',
    '入口收费站',
    'pickup',
  ],
  to: [
    '终点',
    '目的地',
    '到达站',
    '到达',
    '下车地点',
    '下车站',
    '出口站',
    '出口收费站',
    'drop-off',
    'dropoff',
  ],
  /** What is left in an account each time: whoever lists that tells of all that has come and gone. */
  balance: [
    '余额',
    '账户余额',
    '钱包余额',
    '本次余额',
    '当前余额',
    '可用余额',
    '联机余额',
    '交易后余额',
    '结余',
    'balance',
  ],
  state: ['交易状态', '当前状态', '订单状态', '支付状态', '状态', '进度', 'status'],
  /** What has become of an order since. */
  afterSale: ['售后状态', '退款状态', '售后'],
  refunded: ['成功退款', '退款金额', '退款', '已报销'],
  order: ['交易订单号', '交易单号', '交易号', '订单编号', '订单号'],
  shopOrder: ['商家订单号', '商户单号', '商户订单号'],
  // Of the app's own files.
  side: ['归属'],
  account: ['账户'],
  /** Where own money went, and where it was before: other payments have only one of them. */
  movedTo: ['收款(转入)', '转入账户', 'account(to)'],
  movedFrom: ['付款(转出)', '转出账户', 'account'],
  transfer: ['transfers', 'transfer'],
  accountSide: ['账户归属'],
  people: ['自己、对方'],
}
export type Column = keyof typeof names
type Places = Record<Column, number>

/** One of them tells what each payment was for. */
const naming = ['goods', 'party', 'holder', 'from', 'to'] as const
/** As others than the mainland write what columns are called. */
const traditional = '類別項額備註幣種帳賬戶時間對說內摘轉開終點車詳結餘稱'
const simple = '类别项额备注币种账账户时间对说内摘转开终点车详结余称'
const simplified = (text: string) =>
  text.replace(/\p{Script=Han}/gu, (sign) => simple[traditional.indexOf(sign)] ?? sign)

/** Of a word that is one: others stand in brackets too. */
export const currencyIn = (word = '') => moneyOf(`${word.trim()} 1`)?.mark ?? ''

/** A shop may be called "花点时间". */
const isPaid = /^20\d{2}(\D\d{1,2}\D\d{1,2}|\d{4})(?!\d)/
export const namesNothing =
  /图标|图片|附件|设备|天气|心情|必要|序号|币|编号|标[签记]|余|剩|单价|数(?!目|额)|账[户本期]|成员|account|wallet|记账[者人]|时长|[小工]时|方式|渠道|年月|地址|电话|^no|[号卡]$|号码$/i

const longestHead = 100
/** "交易日期 Trans Date", in whatever order. */
const translation =
  /(?<=^\p{Script=Han}[^a-z]*)\/?[a-z][a-z./]{3,}$|^[a-z][a-z./]{3,}(?=\p{Script=Han}[^a-z]*$)/u

/** What people call them in sheets of their own. */
const likeNames: Partial<Record<Column, RegExp>> = {
  kind: /^(记录|账单|流水|记账|入账|借贷|收还)类型$|^[收进存支出随送].{0,2}[/／][收进存支出随送].{0,2}$/,
  time: /^[^\d:：]{0,4}(日期|时间)[^\d:：]{0,3}$/,
  expense: /\(支出\)$/,
  income: /\(收入\)$/,
  category: /^(?!.{0,2}(二级|[子小次]分?类|明细))[^\d:：]{0,4}(分类|类别|类目|科目)(名称)?$/,
  subcategory: /^(账[目单]|交易|收支)?(二级|[子小次]|明细)(分?类|类别|类目|科目)$/,
  remark: /^[^\d:：]{0,4}备注$|^(留言|附注|详情)$/,
  holder: /^(对[方手]|交易方)(?!.*行).*名称?(\/.*)?$|^交易对[方手](信息|名称?|户名|姓名)$/,
  party: /^(?!收单|支付|发卡|开户|缴费)[^\d:：]{0,4}(商[户家]|店名?|地点|对象|给谁|机构)$/,
  from: /^(进站|上车|出发|始发)(站|站点|站名|车站|地点)$/,
  to: /^(出站|下车|到达|终点)(站|站点|站名|车站|地点)$/,
  state: /^(?!借贷|报销|同步)[^\d:：]{0,4}状态$|^是否(付款|支付|缴费|付清)$/,
  goods:
    /^(?!账[本户]|什么时候|[门商]店|店铺|商户|终端|分类|类别)[^\d:：]{0,4}(项目|用途|内容|事项|名称|明细|标题|花在|事[由情]|说明|什么|东西|物品|啥|干嘛)[^\d:：]{0,3}$/,
  amount:
    /^(?!应|优惠|预|原|[一每][^共天月]|.*([么啥月]|项目|内容|说明|明细|期间))[^\d:：]{0,4}(金额|花费|花了|价格|价钱|票价|数额|多少钱?|费用)[^\d:：]{0,3}$|^(一?共|小计|合计|总计)$/,
}

/** Beside what an insurance has paid. */
const ownShares = [/现金(支付|自?付)/, /^(个人|自己|本人|自)(现金)?(支付|自?[付费]|负担|承担)/]
function withOwnShare(heads: string[]): string[] {
  if (!heads.some((head) => /医保|统筹|^报销(金额)?$/.test(head))) return heads
  const own = ownShares.map((form) => heads.findIndex((head) => form.test(head))).find((place) => place >= 0)
  return own === undefined ? heads : heads.with(own, '自费')
}

const fewestThings = 3
/** Numbers, days and what fits anybody's bill are none. */
export const thingsIn = (rows: string[][], place: number) =>
  new Set(rows.flatMap((row) => (isThing(row[place] ?? '') ? row[place] : [])))
/** "1.5kg" is how much of one. */
const isThing = (text: string) =>
  /\p{L}{2}/u.test(text) && !/^[\d.]+\s?\p{L}{1,2}$/u.test(text) && tells(text)

/** What a shop, or whoever drives others, has earned on a day or by one customer. */
export const isTakings = /^[今当每]?[日天]?总?(营业额|营收|流水|收款|收款金额)$/
/** Whoever lists them is paid by them. */
const isCustomer = /^(顾客|客人|买家(昵称|姓名)?$|买家实际支付)/
/** What is left of a wage, beside all that it is made of. */
const isNetPay = /^(实发|实领|(到手|税后)(?=工资|薪))(工资|薪资|薪水|金额|合计|数)?$/
/** Without one beside it, what has come back is all that a list tells. */
const isPrice = /^(?!.*[退余]).*(价|额|实付|钱|花了)$/
/** "谁" may also have paid. */
const isPresent = /^([送随回][礼出了]*去?(金额?)?|给|礼金)$/

/** When somebody has filled in a form tells less than the day of which it asks, and what came back less than what was paid. */
const tellsLess = /^(提交|填写|填报|录入|登记|创建|更新|修改|退款|报销|手续费)/
/** Nor does when a show begins, or when a car has come. */
const isPaidAt = /^(下单|成交|购[买票]|支付|付款|缴费|扣[款费]|出[口场])/

/** "收的钱", "我收的" or "进项", and what stands beside it. */
const hasCome = /^我?([收进入赚挣拿]|得到|退(?=回))[的到了进来账入项回礼]*(钱|金额|多少)?$/
const hasGone = /^我?([支付出花给送随用还]|回礼)[的出掉了去项礼账费]*(钱|金额|多少)?$/

const isAnybody = /^(谁家?|人|对方|亲友|名字|关系人)$/
/** Whom a present was for, or who has made it. */
const isPerson = (heads: string[], head = '') =>
  head === '姓名' || (isAnybody.test(head) && heads.some((other) => isPresent.test(other)))

export const isKind = /^(\S{0,2}(支出|收入)(账单)?|[支收]|expenses?|income)$/i

/** Only apps have kinds within kinds. */
const isPartOfKinds = /[大小子]分?类|二级(分类|类别|类目)/

/** Where the columns of a sheet are. */
export class Columns {
  /** Only the app's own files tell whose a bill is. */
  readonly isOwnFile: boolean
  /** Only payment apps call it so, and they count in yuan. */
  readonly isPaymentApp: boolean
  /** Somebody's own word is taken for that of the amounts. */
  readonly guessesAmount: boolean
  /** All that it lists goes from one own account to another. */
  readonly isOwnMoney: boolean
  /** A canteen's: what has come was paid into it. */
  readonly isOfLoadedCard: boolean
  readonly namesCustomers: boolean
  /** Of what customers have paid it gets less: its machine calls it "消费". */
  readonly isOfShop: boolean
  /** "商户名称/收款方": whoever stands there was paid. */
  readonly namesPayees: boolean
  /** What an employer is to pay back, and what has come of it. */
  readonly listsClaims: boolean
  readonly listsRefunds: boolean
  /** What came back of money that was lent, or went back. */
  readonly listsDebts: boolean
  readonly isPayslip: boolean
  /** As lists of presents do: whom each was for, and why. */
  readonly namesPeople: boolean
  /** Some lists have nothing else about what they top up. */
  readonly isOfPhones: boolean
  /** "营业额" may be all that names them. */
  readonly takings: string
  /** "HKD" may stand behind the name of the amounts. */
  readonly currency: string

  private constructor(
    private readonly row: string[],
    private readonly heads: string[],
    private readonly places: Places,
  ) {
    const sums = [places.amount, places.expense, places.income].map((place) => row[place] ?? '')
    this.currency = sums.map((head) => currencyIn(/[(（](.{1,9})[)）]/.exec(head)?.[1])).find(Boolean) ?? ''
    this.isOwnFile = this.has('side')
    this.isPaymentApp = heads.some((head) => head.startsWith('收/支'))
    this.guessesAmount = this.has('amount') && !names.amount.includes(heads[places.amount] ?? '')
    this.isOfLoadedCard = heads.includes('卡余额')
    this.namesCustomers = heads.some((head) => isCustomer.test(head))
    this.namesPayees = naming.some((column) => heads[places[column]]?.includes('收款'))
    this.listsClaims = heads.includes('已报销')
    this.listsRefunds = heads[places.amount] === '退款金额'
    this.listsDebts = heads.includes('收还类型') || heads.includes('借贷账户')
    this.namesPeople = isPerson(heads, heads[places.holder])
    const income = heads[places.income] ?? ''
    this.isOfPhones = heads.some((head) => /^(充值|缴费)(手机)?号码?$/.test(head))
    this.isPayslip = isNetPay.test(income)
    const isPension = this.isPayslip && heads.some((head) => head.includes('养老金'))
    this.isOfShop =
      heads.includes('手续费') && heads.some((head) => /^(到账|结算|商家实收)(金额)?$/.test(head))
    const takings = this.isOfShop ? '收款' : isTakings.test(income) || this.isPayslip ? income : ''
    this.takings = isPension ? '养老金' : takings
    this.isOwnMoney = !this.has('kind') && heads.includes('转出账户') && heads.includes('转入账户')
  }

  /** Nothing for a row that isn't the head of the bills: other lines stand before it. */
  static of(row: string[]): Columns | null {
    // Most rows are none.
    if (
      !row.some((cell) => /日|时间|哪天|时候|几号|date|time/i.test(cell)) ||
      row.some((cell) => isPaid.test(cell))
    )
      return null
    const heads = withOwnShare(
      row.map((cell) =>
        simplified(cell.slice(0, longestHead))
          .toLowerCase()
          .replace(/\s/g, '')
          .replace(/^支[出取].{0,5}或(存入|收入).*/, '金额')
          .replace(/（(收入|支出)）/, '($1)')
          .replace(/[(（](?!(收入|支出|转[入出]|to)[)）]).*/, '')
          .replace(translation, '')
          .replace(/^我们?(?=送出|收到)/, '')
          .replace(/^实际?(缴|扣|支付|扣费|缴费|付费|付款)(金额|费用)?$/, '实扣金额'),
      ),
    )
    const placeOf = (column: Column) => {
      const name = names[column].find((name) => heads.includes(name))
      if (name) return heads.indexOf(name)
      const alike = heads.flatMap((head, place) => (likeNames[column]?.test(head) ? [place] : []))
      const paidAt = column === 'time' && alike.find((place) => isPaidAt.test(heads[place] ?? ''))
      if (typeof paidAt === 'number') return paidAt
      return alike.find((place) => !tellsLess.test(heads[place] ?? '')) ?? alike[0] ?? -1
    }
    const places = Object.fromEntries(
      Object.keys(names).map((column) => [column, placeOf(column as Column)]),
    ) as Places
    // "转出金额" beside "转入金额" is no more than its own side.
    if (places.expense >= 0 && places.income >= 0 && [places.expense, places.income].includes(places.amount))
      places.amount = -1
    if (places.category < 0) places.category = heads.indexOf('标签')
    // Elsewhere "付" tells who has paid.
    if (![places.amount, places.expense, places.income].some((place) => place >= 0)) {
      places.income = heads.findIndex((head) => /^[收进入+＋]$/.test(head))
      places.expense = heads.findIndex((head) => /^[支付出\-－]$/.test(head))
    }
    // "进来" and "出去" are whatever somebody calls them.
    const [came, gone] = [hasCome, hasGone].map((form) => heads.findIndex((head) => form.test(head)))
    const isPair = came !== undefined && gone !== undefined && came >= 0 && gone >= 0
    const isAmountKnown = places.amount !== gone && names.amount.includes(heads[places.amount] ?? '')
    if (isPair && !isAmountKnown && heads.filter(Boolean).length > 3)
      Object.assign(places, { amount: -1, income: came, expense: gone })
    const hasCustomers = heads.some((head) => isCustomer.test(head))
    const takings = heads.findIndex((head) => isTakings.test(head) || (hasCustomers && head === '收费'))
    if (takings >= 0 && places.income < 0 && !names.amount.includes(heads[places.amount] ?? '')) {
      places.income = takings
      places.amount = -1
    }
    // Beside who has paid, one of them is whoever lists it.
    if (places.holder < 0 && !heads.some((head) => /^付款[人方户]/.test(head)))
      places.holder = heads.findIndex((head) => /^收款(人|方|户名|人姓名)$/.test(head))
    // "电费" beside how much was used.
    const fees = heads.flatMap((head, place) => (/^(?!应|预).{1,5}费$/.test(head) ? [place] : []))
    if (Math.max(places.amount, places.income, places.expense) < 0 && fees.length === 1)
      places.amount = fees[0] ?? -1
    // Beside no number of them it is what somebody has paid.
    if (Math.max(places.amount, places.income, places.expense) < 0 && !heads.some((head) => /数/.test(head)))
      places.amount = heads.indexOf('单价')
    if (places.party < 0 && places.expense < 0 && places.income >= 0)
      places.party = heads.findIndex((head) => /^付款[人方]$/.test(head))
    const netPay = heads.findIndex((head) => isNetPay.test(head))
    if (netPay >= 0) Object.assign(places, { income: netPay, expense: -1, amount: -1, kind: -1 })
    if (places.amount >= 0 && places.amount === places.refunded) {
      const price = heads.findIndex((head) => isPrice.test(head))
      Object.assign(places, price < 0 ? { refunded: -1, afterSale: -1 } : { amount: price })
    }
    // "油费" may stand beside "说明", which only some payments have.
    const other = heads.findIndex(
      (head, place) => likeNames.goods?.test(head) && !Object.values(places).includes(place),
    )
    if (places.remark < 0 && other >= 0 && heads[places.goods] === '说明')
      Object.assign(places, { remark: places.goods, goods: other })
    else if (places.summary < 0 || (places.summary === places.goods && other >= 0)) places.summary = other
    // Beside categories and accounts it is what a payment belongs to, such as "日常", not what it was for.
    const isOfApp = heads.some((head) => /账户/.test(head)) && heads.some((head) => isPartOfKinds.test(head))
    const known = isOfApp ? heads.map((head) => (head === '项目' ? '' : head)) : heads
    for (const column of ['goods', 'summary'] as const) if (!known[places[column]]) places[column] = -1
    const columns = new Columns(row, known, places)
    return columns.has('time') && (columns.has('amount') || columns.hasSides) ? columns : null
  }

  /**
   * Where no head that is known names each payment, the column does that tells most different things: "学生" may be all
   * that names an income, and "装配二部" stand beside all that somebody has eaten.
   */
  withNames(rows: string[][]): Columns {
    if (this.isPayslip) return this
    const places = { ...this.places }
    const thingsAt = (place: number) => thingsIn(rows, place).size
    // "出差" stands beside many payments whose notes differ.
    const project = this.heads.indexOf('项目')
    const isLabel =
      this.has('category') &&
      this.heads.some((_, place) => place !== places.party && thingsAt(place) > 2 * thingsAt(project))
    if (project >= 0 && isLabel)
      return new Columns(
        this.row,
        this.heads.with(project, ''),
        Object.fromEntries(
          Object.entries(places).map(([column, place]) => [column, place === project ? -1 : place]),
        ) as Places,
      ).withNames(rows)
    const others = this.heads.flatMap((head, place) =>
      head &&
      !namesNothing.test(head) &&
      !Object.values(places).includes(place) &&
      rows.some((row) => /\p{L}/u.test(row[place] ?? ''))
        ? [place]
        : [],
    )
    // "送" and "收" may stand below "类型".
    const listsPresents = rows.some((row) => /^[送随回]礼?金?$/.test(row[places.kind] ?? ''))
    const heads = this.heads.map((head) => (listsPresents && isAnybody.test(head) ? '姓名' : head))
    const person = others.find((place) => isPerson(heads, heads[place]) && thingsAt(place) >= fewestThings)
    if (person !== undefined && places.holder < 0) places.holder = person
    const isNamed = naming.some(
      (column) => places[column] >= 0 && (rows.length < fewestThings || thingsAt(places[column]) > 1),
    )
    const [most] = others.toSorted((one, other) => thingsAt(other) - thingsAt(one))
    if (isNamed || most === undefined) return new Columns(this.row, heads, places)
    const isUnnamed = [...naming, 'category' as const, 'subcategory' as const].every(
      (column) => places[column] < 0,
    )
    const isTelling = thingsAt(most) >= Math.max(fewestThings, rows.filter((row) => row[most]).length / 2)
    if (!isUnnamed && !isTelling) return this
    if (places.goods >= 0) [places.summary, places.goods] = [places.goods, -1]
    // Beside notes, which some payments have, it tells whom each was for.
    places[places.remark < 0 ? 'goods' : 'party'] = most
    return new Columns(this.row, this.heads, places)
  }

  /** Whatever a column is called that has "支出" or "收入" in most rows, it tells them apart. */
  withKinds(rows: string[][]): Columns {
    const tellsKinds = (place: number) => {
      const cells = rows.flatMap((row) => row[place] || [])
      return cells.filter((cell) => isKind.test(cell)).length > cells.length / 2
    }
    if (this.hasSides || tellsKinds(this.places.kind)) return this
    const kind = this.heads.findIndex((_, place) => tellsKinds(place))
    return kind < 0 ? this : new Columns(this.row, this.heads, { ...this.places, kind })
  }

  /** A bank takes "借方" from what is left; in somebody's own ledger of cash it has come, and adds to that. */
  withSides(rows: string[][]): Columns {
    const { expense, income } = this.places
    const balance = this.heads.findIndex((head) => /余|结存/.test(head))
    if (!this.heads[expense]?.startsWith('借') || balance < 0) return this
    const centsAt = (row: string[] | undefined, place: number) => moneyOf(row?.[place] ?? '')?.cents ?? 0
    const countOf = (sign: 1 | -1) =>
      rows.filter((row, index) => {
        const change = sign * (centsAt(row, expense) - centsAt(row, income))
        const before = centsAt(row, balance) - change
        const others = [rows[index - 1], rows[index + 1]]
        return change !== 0 && others.some((other) => centsAt(other, balance) === before)
      }).length
    if (countOf(1) <= countOf(-1)) return this
    return new Columns(this.row, this.heads, { ...this.places, expense: income, income: expense })
  }

  /** "运费" above the amounts tells what all of them were for. */
  get thing(): string {
    const head = this.heads[this.places.amount] ?? ''
    return knowsThing(head) ? head.replace(/金额$/, '') : ''
  }

  /** "加油日期" may tell it too. */
  get nameOfTime(): string {
    return this.heads[this.places.time] ?? ''
  }

  /** Beside it may stand what has been paid for each thing. */
  get hasOneSide(): boolean {
    return this.hasSides && this.has('expense') !== this.has('income')
  }

  has(...columns: Column[]): boolean {
    return columns.every((column) => this.places[column] >= 0)
  }

  /** A column for incomes, one for expenses, or both. */
  get hasSides(): boolean {
    return !this.has('kind', 'amount') && (this.has('expense') || this.has('income'))
  }

  /** In files of payment apps and banks a "/" or "--" stands for nothing. */
  cell(row: string[], column: Column): string {
    const place = this.places[column]
    const first = row[place] ?? ''
    // One head may stand above "CNY" and the amount beside it.
    const isMark = column === 'amount' && /^[A-Z]{3}$/.test(first) && !this.heads[place + 1]
    const text = isMark
      ? `${first} ${row[place + 1] ?? ''}`
      : // Where it was too long for a printed column.
        column === 'holder' || column === 'party'
        ? first.replace(/(?<=\p{Script=Han})\n/gu, '')
        : first
    return /^("?\/"?|-+|无(项目|商家|成员)?)$/.test(text) && !this.isOwnFile ? '' : text
  }
}
