import { type Column, likeNames, names } from './heads'

/* Where the columns of a sheet are, by what stands above them in the words of `plainHeads.ts`. */

export type Places = Record<Column, number>

/** What a shop, or whoever drives others, has earned on a day or by one customer. */
export const isTakings = /^[今当每]?[日天]?总?(营业额|销售额|营收|流水|收款|收款金额)$/

/** Whoever lists them is paid by them. */
export const isCustomer =
  /^(顾客|客人|客户|雇主|[房租]客|租户|甲方|金主|宠主|宝妈$|团友|新人$|谁买走|买家(昵称|姓名|会员名|账号)?$|买家实际支付)/
/** Whether they have paid. */
const isQuestion = /^(是否|有没有)|[吗没否]$|没有$|情况$|状态$|^已|(?<one>[付交缴给转收结])没\k<one>/
const isStudent = /^学[生员](姓名|名字)?$/
/** By the hour, as tutors do; beside who teaches them, or what for, a parent lists them. */
export function namesStudents(heads: string[]): boolean {
  const others = heads.filter((head) => !isQuestion.test(head))
  return (
    others.some((head) => isStudent.test(head)) &&
    others.some((head) => /^(单价|时薪|课时|时长|几?(小时|节课?|次)$|[节次]数|每(小时|节课?))/.test(head)) &&
    !others.some((head) => /[缴交付花]|课程|老师|教练|学校|机构|剩/.test(head))
  )
}
export const areReceipts = (heads: string[]) =>
  heads.some((head) => /^收款(时间|日期|金额)$/.test(head)) && !namesPaid(heads)
/** Above whoever has got the money. */
export const isReceiver = /^(付给|[钱付送寄汇转打]?给[了的]?谁(?!干|做)|收钱的?人)/
/** Whoever lists it has paid them. */
export const namesPaid = (heads: string[]) =>
  heads.some((head) => isReceiver.test(head) || /^收款([人户账卡]|方(?!式)|银行)/.test(head)) &&
  !heads.some((head) => /^付款([人户]|方(?!式))/.test(head))

/** What is left of a wage, beside all that it is made of. */
export const isNetPay = /^(实发|实领|(到手|税后)(?=工资|薪))(工资|薪资|薪水|金额|合计|数)?$/

/** Without one beside it, what has come back is all that a list tells. */
const isPrice = /^(?!.*[退余]).*(价|额|实付|钱|花了)$/

/** When somebody has filled in a form tells less than the day of which it asks, and what came back less than what was paid. */
const tellsLess = /^(还[了回]|提交|填写|填报|录入|记录|登记|添加|创建|更新|修改|退款|报销|手续费|多少$)/

/** Nor does when something was ordered, brought or finished, as long as the money has a day of its own. */
const isMoneyAt = /^(实际)?(到账|入账|支付|付[款清]|[交缴][费纳款]|扣[款费]|[结打回汇收]款|结[账算清]|转账)/
/** Nor does when a show begins, or when a car has come. */
export const isPaidAt = /^(到账|下单|预[订定]|订[购单票房]|成交|购[买票]|支付|付款|缴费|扣[款费]|出[口场])/

export const hasDays = /^([^\d:：]{0,4}(日期|时间)|日|年?月[/／]?日|哪天|日子|几号|付款日|date|day)$/i
/** "尾款" may have a day of its own in "付尾款日期", "还礼金额" in "还礼日期", and "卖出价" in "卖出日期". */
export function ownDayOf(heads: string[], place: number): number {
  const thing = (heads[place] ?? '').replace(/(金额|价格?|的?钱)$/, '')
  return thing ? heads.findIndex((head) => hasDays.test(head) && head.includes(thing)) : -1
}

/** One's own share is that of everybody. */
export const shareOfEach = '自费(每人)'

/** "收的钱", "我收的" or "进项", and what stands beside it. */
export const hasCome =
  /^([他她]|对方|[别人][人家]|来?客人?|亲[友戚]|家里|父母|[爸妈]+|老公|老婆|[公婆]{2})[还回送给交随上]的?(钱|家用|礼金?)?$|^[送还随给上]了?[我咱]们?家?的?$|^工钱$|^还[来回]$|^借[进入来]$|^[我咱]?们?[家方]?([收进入赚挣赢拿得来领]|中(?=[了奖])|到手|落|给了?我|[卖售][菜货]?出?价?|流入|产出|回款|退(?=回))[的得到了进来账入项回礼成款]*(钱|金额|多少钱?|收入)?$/

export const hasGone =
  /^借[走出]$|^[我咱]?们?[家方]?([支付出花输给送随上用还去亏投]|回(?!款)|[花开]销|开支|消费|流出|投入|本钱?|成本|进货|买[入进]价?)[的付出掉了去项礼账费款]*(别人家?|人家|钱|金额|多少钱?)?$/

/** Somebody may have two words for one side: "卖了/收", but "收/支" is above both. */
const isOfSide = (side: RegExp) => (head: string) => head.split('/').every((word) => side.test(word))

/** "入账金额" beside "交易币种" and "交易金额" is what a card has paid for them. */
const isSettled = /^(入账|记账|结算|清算)金额(\/币种)?$/
const isSettledIn = /^(入账|记账|结算|清算)币种$/
const isOwnSum = /^(入账|记账|结算|清算|本币|折合|换算)金额(\/币种)?$|^(折合?)?(人民币|rmb|cny)/

export const isInYuan =
  /^(折合?)?(人民币|CNY|RMB)(金额)?([(（]元[)）])?$|(金额|amount)\s*[(（](人民币|CNY|RMB)元?[)）]$/i

const isOwnNote = /^(说明|描述|附言|备忘录?|详[情细])$/

/** Beside a note. */
export const isOwnKind = /^(账目|名目|收支项)$/

/** Beside "收支" it tells what a payment was for. */
const isOtherKind = /^(账[目单]|记账|流水|消费|费用|款项|收支)?类型$/

/** Beside who has paid, and among whom it was shared, "未结" tells what the others owe. */
export const areShared = (heads: string[]) =>
  [/^(付款人|谁[付垫]|垫付)/, /分[摊担]|平摊|AA/].every((form) => heads.some((head) => form.test(head)))

/** Of the row above the bills, as it is written and in plain words. */
export function placesIn(row: string[], heads: string[]): Places {
  const places = Object.fromEntries(
    Object.keys(names).map((column) => [column, placeOf(heads, column as Column)]),
  ) as Places
  findDays(heads, places)
  findCurrencies(row, heads, places)
  findKinds(heads, places)
  findSides(heads, places)
  findOnlyAmount(heads, places)
  findWhatIsLeft(heads, places)
  findNames(heads, places)
  if (areShared(heads)) places.state = -1
  return places
}

function placeOf(heads: string[], column: Column): number {
  const name = names[column].find((name) => heads.includes(name))
  if (name) return heads.indexOf(name)
  const alike = heads.flatMap((head, place) => (likeNames[column]?.test(head) ? [place] : []))
  const paidAt = [isMoneyAt, isPaidAt]
    .map((form) => (column === 'time' ? alike.find((place) => form.test(heads[place] ?? '')) : undefined))
    .find((place) => place !== undefined)
  if (paidAt !== undefined) return paidAt
  return alike.find((place) => !tellsLess.test(heads[place] ?? '')) ?? alike[0] ?? -1
}

const hasNoAmount = ({ amount, income, expense }: Places) => Math.max(amount, income, expense) < 0

function findDays(heads: string[], places: Places): void {
  if (places.time < 0) places.time = places.bookedTime
  const paid = heads.findIndex((head) =>
    /^(下单|成交|购[买票]|支付|付款|消费|缴费|扣[款费])(日期?|时间)$/.test(head),
  )
  if (places.time === places.bookedTime && paid >= 0) places.time = paid
  // "账单日期" beside "时间" tells the day, and "账单时间" when on that.
  const day = heads.findIndex((head) => /^(?!入账|[记到]|起息|结算)\S{1,2}日期$/.test(head))
  if (heads[places.time] === '时间' && day >= 0) places.time = day
  if (places.clock < 0) places.clock = heads.indexOf((heads[places.time] ?? '').replace(/日期$/, '时间'))
}

function findCurrencies(row: string[], heads: string[], places: Places): void {
  const currency = heads[places.currency] ?? ''
  const [amount = '', traded] = [heads[places.amount], heads.indexOf('交易金额')]
  if (currency === '交易币种' && traded >= 0 && isSettled.test(amount))
    Object.assign(places, { amount: traded, converted: places.amount })
  // What was paid for it in yuan is in none of those that it names.
  else if (currency === '交易币种' && isOwnSum.test(amount)) places.currency = -1
  if (places.amount >= 0 && places.converted < 0)
    places.converted = row.findIndex(
      (head, place) =>
        place !== places.amount && [head.trim(), heads[place] ?? ''].some((name) => isInYuan.test(name)),
    )
  const isOfOwn = currency === '' || isSettledIn.test(currency)
  const isElsewhere = /^交易(金?额|币种\/金额)$/.test(amount) || /外币|原币/.test(row[places.amount] ?? '')
  if (isOfOwn && isElsewhere && places.converted >= 0)
    Object.assign(places, { amount: places.converted, converted: -1 })
}

function findKinds(heads: string[], places: Places): void {
  const ownKind = heads.findIndex((head) => isOwnKind.test(head))
  // "细目" belongs to a category, or is all that tells what for.
  if (places.category < 0 && places.goods < 0 && heads[places.subcategory]?.endsWith('目'))
    Object.assign(places, { goods: places.subcategory, subcategory: -1 })
  const isNamed = places.goods >= 0 || places.remark >= 0
  if (places.category < 0) places[isNamed ? 'category' : 'goods'] = ownKind
  if (places.category < 0) places.category = heads.indexOf('标签')
  // "快车" beside "支出": payment apps tell there how something was paid.
  const isOfApp = heads.some((head) => head.startsWith('收/支'))
  if (places.category < 0)
    places.category = heads.findIndex(
      (head, place) => place !== places.kind && isOtherKind.test(head) && !(isOfApp && head === '类型'),
    )
  if (isOfApp && places.way < 0 && heads[places.kind] !== '类型') places.way = heads.indexOf('类型')
}

function findSides(heads: string[], places: Places): void {
  // "转出金额" beside "转入金额" is no more than its own side, and "报销金额" beside both what has come back.
  const isOther =
    [places.expense, places.income].includes(places.amount) ||
    !names.amount.includes(heads[places.amount] ?? '')
  if (places.expense >= 0 && places.income >= 0 && isOther) places.amount = -1
  // Elsewhere "付" tells who has paid.
  if (hasNoAmount(places)) {
    places.income = heads.findIndex((head) => /^[收进入存贷+＋]$/.test(head))
    places.expense = heads.findIndex((head) => /^[支付出取借\-－]$/.test(head))
  }
  // "进来" and "出去" are whatever somebody calls them.
  const came = places.income >= 0 ? places.income : heads.findIndex(isOfSide(hasCome))
  const gone = heads.findIndex(isOfSide(hasGone))
  const isAmountKnown =
    ![came, gone].includes(places.amount) && names.amount.includes(heads[places.amount] ?? '')
  const areSidesKnown = (['expense', 'income'] as const).every((side) =>
    names[side].includes(heads[places[side]] ?? ''),
  )
  if (
    came >= 0 &&
    gone >= 0 &&
    !isAmountKnown &&
    !areSidesKnown &&
    (heads.filter(Boolean).length > 3 || /^[赢赚]/.test(heads[came] ?? ''))
  )
    Object.assign(places, { amount: -1, income: came, expense: gone })
}

function findOnlyAmount(heads: string[], places: Places): void {
  const instalment = heads.findIndex((head) =>
    /^(应还|本期|还款|本息|月供)(总额|总金额|合计|金额)$/.test(head),
  )
  if (
    instalment >= 0 &&
    heads.some((head) => /^应还(本金|利息)$/.test(head)) &&
    !names.amount.includes(heads[places.amount] ?? '')
  )
    places.amount = instalment
  const hasCustomers = heads.some((head) => isCustomer.test(head) || head === '会员')
  if (hasNoAmount(places))
    places.income = heads.findIndex((head) =>
      /^(已收|([当今每]?[日天])?(工资|薪资)|稿费|提成|佣金|分成)$/.test(head),
    )
  // "课时费收入"
  const earned = heads.flatMap((head, place) => (/..收入$/.test(head) ? [place] : []))
  if (hasNoAmount(places) && earned.length === 1 && !heads.some((head) => /支出|[花开]销|成本/.test(head)))
    places.income = earned[0] ?? -1
  const takings = heads.findIndex(
    (head) =>
      (isTakings.test(head) && !(head.startsWith('收款') && namesPaid(heads))) ||
      (hasCustomers && head === '收费'),
  )
  if (takings >= 0 && places.income < 0 && !names.amount.includes(heads[places.amount] ?? ''))
    Object.assign(places, { income: takings, amount: -1 })
  // "收了没" tells which of them have come.
  if (hasNoAmount(places) && places.state >= 0)
    places.income = heads.findIndex((head) => /^应收(金额|款)?$/.test(head))
  // "电费" beside how much was used.
  const fees = heads.flatMap((head, place) => (/^(?!应|预|手续|.+消费).{1,5}费$/.test(head) ? [place] : []))
  if (hasNoAmount(places) && fees.length === 1) places.amount = fees[0] ?? -1
  // Beside amounts it names what was bought.
  if (hasNoAmount(places)) places.amount = heads.findIndex((head) => /^(花销|开[销支])$/.test(head))
  // Beside no number of them it is what somebody has paid.
  if (hasNoAmount(places) && !heads.some((head) => /数/.test(head))) places.amount = heads.indexOf('单价')
  if (hasNoAmount(places)) places.amount = heads.indexOf('人均')
  // Beside how many were bought "票价" is that of one.
  const total = heads.findIndex((head) => /^(一?共|小计|[合总]计)$/.test(head))
  const isOfOne =
    /价/.test(heads[places.amount] ?? '') && heads.some((head) => /^([张件个份]数|数量)$/.test(head))
  if (total >= 0 && isOfOne) places.amount = total
}

/** Of a wage, of a price when some has come back, or of what a shop has got. */
function findWhatIsLeft(heads: string[], places: Places): void {
  const netPay = heads.findIndex((head) => isNetPay.test(head))
  if (netPay >= 0) Object.assign(places, { income: netPay, expense: -1, amount: -1, kind: -1 })
  if (places.amount >= 0 && places.amount === places.refunded) {
    const price = heads.findIndex((head) => isPrice.test(head))
    Object.assign(places, price < 0 ? { refunded: -1, afterSale: -1 } : { amount: price })
  }
  // The own share is what is left.
  if (heads[places.amount] === '自费') places.refunded = -1
  // A shop gets what is left of a day when its refunds are paid.
  const isLeft = areReceipts(heads) ? /^(到账|实际到账|结算|入账)/ : /^(到账|实际到账|结算)/
  if (heads.includes('手续费') && isLeft.test(heads[places.amount] ?? '')) places.refunded = -1
}

/** Where somebody has worked tells less than for whom. */
const isWhere = /^(地[点址方区]|区域|小区|位置|在?哪[里儿]?|城市)$/

function findNames(heads: string[], places: Places): void {
  const customer = heads.findIndex(
    (head) => isCustomer.test(head) || (isStudent.test(head) && places.income >= 0 && places.expense < 0),
  )
  if (customer >= 0 && isWhere.test(heads[places.party] ?? ''))
    places.party = places.holder === customer ? -1 : customer
  // "上车地点" is where a journey begins, and sells nothing.
  if (places.party >= 0 && [places.from, places.to].includes(places.party))
    places.party = heads.findIndex(
      (head, place) => ![places.from, places.to].includes(place) && likeNames.party?.test(head),
    )
  // Beside who has paid, or what number a meter has, one of them is whoever lists it.
  if (places.holder < 0 && !heads.some((head) => /^付款([人户]|方(?!式))|^[用客]?户(编?号)$/.test(head)))
    places.holder = heads.findIndex((head) => /^收款([人方](名称|户名|姓名)?|户名)$/.test(head))
  if (places.party < 0 && places.expense < 0 && places.income >= 0)
    places.party = heads.findIndex((head) => /^付款[人方]$/.test(head))
  // "地点" beside "对象"
  if (places.goods < 0 && heads[places.party] === '对象')
    places.goods = heads.findIndex((head) => /^(地点|去哪|在哪)/.test(head))
  // Beside categories it is what others call a note.
  if (places.remark < 0 && places.category >= 0 && isOwnNote.test(heads[places.goods] ?? ''))
    Object.assign(places, { remark: places.goods, goods: -1 })
  // "第二季" behind "瘟疫危机传承版": of two notes the first tells what it was.
  const isSecond = places.remark >= 0 && places.remark < places.goods && places.summary < 0
  if (isSecond && places.category >= 0 && /^(说明|描述)$/.test(heads[places.goods] ?? ''))
    Object.assign(places, { summary: places.goods, goods: -1 })
  // "油费" may stand beside "说明", which only some payments have.
  const other = heads.findIndex(
    (head, place) => likeNames.goods?.test(head) && !Object.values(places).includes(place),
  )
  if (places.remark < 0 && other >= 0 && heads[places.goods] === '说明')
    Object.assign(places, { remark: places.goods, goods: other })
  else if (places.summary < 0 || (places.summary === places.goods && other >= 0)) places.summary = other
  // "支出用途" tells nothing of what has come.
  const isOfOneSide = [places.expenseGoods, places.incomeGoods].includes(places.goods)
  if (places.income >= 0 && places.expense >= 0 && isOfOneSide) places.goods = -1
}

/** A shop may be called "花点时间". */
const isPaid = /^20\d{2}(\D\d{1,2}\D\d{1,2}|\d{4})(?!\d)/

/** "赶时间" may stand behind "11月8日" and "45". Above a table of days or years there are more of them. */
const isNumber = /^(?!20\d\d$)[-+¥￥]?\d[\d,./-]*(月\d{1,2}[日号]?|[日号元块])?$/
const isPaidRow = (row: string[]) =>
  row.some((cell) => isPaid.test(cell)) ||
  row.filter((cell) => /^\d{1,2}月\d{1,2}[日号]$/.test(cell)).length === 1 ||
  [2, 3].includes(row.filter((cell) => isNumber.test(cell)).length)

/** Most rows are none. */
export const mayBeHead = (row: string[]) =>
  row.some((cell) => /日|时间|哪一?天|当天|何时|时候|几号|date|time/i.test(cell)) && !isPaidRow(row)
