import { knowsKind, knowsThing } from '../../category/categoryByWords'
import type { Columns } from './columns'
import type { ListDays } from './ListDays'
import { tellingColumns } from './ListSums'
import type { Table } from './tables'
import { kindIn, thingIn, thingsIn } from './titles'

/** Of a cell or a row: what is longer is no name. */
export const longestWords = 100

/** Whoever has them lists what they have cost, as in "开店支出". */
const isOfBusiness = /店|厂|公司|工地|工程|生意|装修|婚|项目|员工/
const paysWages = /进货|货款|员工|店员|伙计|工人/
const earned = /工资|薪|津贴|奖金|提成|[夜加]班费|稿费|佣金/
const ofIncomes =
  /收入|进账|外快|副业|(\S给的|[给转还]我的?|[寄打汇转]回?来的)钱?(?=[.\s]|$)|帛金|奠[仪金]|收的钱|收礼|收租|还款、.*返还|(?<![给发送包]\S{0,8})压岁钱|[酒宴礼]礼金|酒席[账帐]|记工|打零?工(?!人)|房东|福利(?=[.\s]|$)|兼职|(?<![外专大小变倒买])卖(?![家场点萌])(?!\S{0,6}买)|摆摊|接单|出售|转手|(店|摊|[发画]廊|理发|美[容发甲]|餐?馆)\S{0,4}(流水|营业(?!执照|厅))|(闲置|二手|旧)\S{0,6}出[掉了手清]?(?=[.\s\d]|$)|闲置\S{0,4}(处理|转让)|到账(?=[.\s]|$)|(?<!给)([房租]客|租户)\S{0,2}([水电租费钱]|[交付缴])|回收(?!站)|([发容甲睫妆影型]|技)师[:：\s]|[托课训]\S?收费(表|登记|记录|名单)?(?=[.\s\d]|$)|收[款钱缴](登记|记录|明细|统计|表)?(?=[.\s]|$)/
/** "2026年礼账（随出去的）" */
const ofGivenPresents = /随(礼|出|份子)|送[出礼]/
const ofPresents = /(?<!随)礼金?[簿账帐单]/
/** "代卖脐橙登记": whoever pays, it was earned. */
const ofSales = /(?<![外专大小变倒买])卖(?![家场点萌出旧二闲])(?!\S{0,6}买)|摆摊|接单/
const ofElders = /给\S{0,2}([爸妈爹]|父母|老[人娘]|爷爷|奶奶)|养老院/
const ofSavings = /[存攒](钱|的)|储蓄(?!卡)|定存|存单|存款打卡|[换购]汇/
export const ofPurse =
  /(共同|公共|共有|共享|情侣|夫妻|[两俩](个?人|口子)?|我们)的?(共同|公共|生活|存款|家庭)?(账户|基金|资金|钱包|小金库)/
const ofDebts = /^\s*(欠[款账钱条]|\S{0,4}赊[账欠]|\S{0,2}欠我|外债|\S{0,6}借([出条钱还]|款(?!人)))/

const ofShop = /(?<![开住网酒饭])[店摊馆铺档](?![长员租面主])/

/** What a list is about, as its title and its columns say. */
export class ListTopic {
  /** What all of it was for, where no row tells it. */
  readonly purpose: string
  /** What nothing else tells of belongs to that. None where the list isn't somebody's own. */
  readonly subject: string | null
  /** Some are called by a cat or a car, and most just tell that somebody keeps accounts. */
  readonly hasName: boolean
  /** What a shop calls all that has come. */
  readonly takings: string
  /** Also where no row names what has come: somebody buys goods, and sells them. */
  readonly dayTakings: string
  readonly isOwnMoney: boolean
  readonly holdsIncomes: boolean
  readonly holdsExpenses: boolean
  /** Not even wages, which a shop pays. */
  readonly holdsNoIncomes: boolean
  /** What somebody puts aside day by day. */
  readonly isOfSavings: boolean
  /** What an employer puts aside for somebody, who gets it for a flat. */
  readonly isOfFund: boolean
  /** What two put into a purse that they share is still theirs. */
  readonly isOfPurse: boolean
  /** Each was lent. */
  readonly isOfDebts: boolean
  /** It has what a flat costs each month: "提前还款" is paid for that, too. */
  readonly paysForHome: boolean

  constructor(
    { columns, title, sheetTitle, rows }: Table,
    fileName: string,
    days: ListDays,
    isByHand: boolean,
  ) {
    const about = `${title} ${fileName}`
    const sheetKind = kindIn(title)
    // A file may have a sheet for each.
    const side = sheetKind ? title : about
    this.purpose = purposeOf(columns, about, rows)
    const isOfSales = !columns.isPaymentApp && ofSales.test(about)
    this.subject = isByHand ? subjectIn(about) : isOfSales ? '兼职' : null
    this.hasName = /\p{Script=Han}/u.test(about.replace(plainTitle, ''))
    this.takings = columns.takings || (/营业额|营收/.exec(about)?.[0] ?? '')
    this.dayTakings =
      this.takings || (columns.namesOnlyCosts && (columns.cost !== '' || ofShop.test(about)) ? '营业额' : '')
    this.isOwnMoney =
      columns.isOwnMoney ||
      sheetKind === 'neither' ||
      /(股票|基金).*(买入.*卖出|股数|份额)/.test(columns.allNames)
    const isTitledSo =
      this.takings !== '' ||
      ofIncomes.test(side) ||
      // Those of a whole year were given, each at another feast.
      (ofPresents.test(side) && !ofGivenPresents.test(side) && days.areOfOneFeast(rows))
    this.holdsIncomes =
      sheetKind === 'income' ||
      holdIncomes(columns) ||
      (columns.thing === '礼金' && days.areOneDay(rows)) ||
      (isTitledSo && !columns.namesCosts && !/支出|花[费销]|开[支销]|消费|花的钱/.test(side))
    const isTitledSpent = /支出|花[费销]|开[支销]/.test(side) && !/收入|收支|进账/.test(side)
    this.holdsExpenses = sheetKind === 'expense' || columns.namesPurchases || isTitledSpent
    this.holdsNoIncomes =
      this.holdsExpenses &&
      (sheetKind === 'expense' ||
        columns.namesPayees ||
        (columns.namesPurchases && isTitledSpent) ||
        columns.isOfOrders ||
        isOfBusiness.test(about) ||
        rows.some((row) => paysWages.test(row.join(' ').slice(0, longestWords))))
    this.isOfSavings = isPassbook(columns) || (!tellsWhy(columns) && ofSavings.test(about))
    this.isOfFund =
      /公积金/.test(about) && rows.some((row) => row.some((cell) => /^.{0,2}[汇补]缴/.test(cell)))
    this.isOfPurse = ofPurse.test(about)
    this.paysForHome = isByHand && rows.some((row) => row.some((cell) => /^(月供|[房按][贷揭])/.test(cell)))
    this.isOfDebts = [sheetTitle, fileName].some((name) => ofDebts.test(name)) || nameDebts(columns)
  }
}

function purposeOf(columns: Columns, about: string, rows: string[][]): string {
  if (columns.isOfPhones) return '话费充值'
  const isTold =
    columns.isPaymentApp ||
    (columns.has('balance') && tellingColumns.some((column) => columns.has(column))) ||
    columns.isPayslip ||
    columns.has('from') ||
    (!columns.namesWhere &&
      rows.some((row) => knowsThing(columns.namingCells(row).join(' ').slice(0, longestWords))))
  const titled = isTold ? '' : thingIn(`${about} ${columns.allNames}`)
  return columns.thing || titled || (columns.listsInstalments ? '月供' : '')
}

/** Children get it, and a list may be written on a phone. */
const plainTitle =
  /小?两口|我们|咱们?|[小全]家|家[里庭用]?|日常|生活|每[日天月周]|平时|个人|自己|用?钱|花[费销了]?|开[支销]|支出|消费|收[支入]|随手|记[账录]?|[账帐][本单簿目户]?|明细|流水|清单|统计|汇总|表格?|备忘录?|便签|手机|导出|备份|副本|工作[表簿]|小?本子?|[今去上下半年月日周号份底初大小的我俩和与及一二三四五六七八九十]/g

const aside = /零花钱|手机(?=里|上|记|账)|(手机)?(便签|备忘录?|记事本?|笔记(?!本))/g

function subjectIn(about: string): string {
  const kinds = thingsIn(about.replace(aside, '')).filter(knowsKind)
  return [...(ofElders.test(about) ? ['长辈'] : []), ...(ofSales.test(about) ? ['兼职'] : []), ...kinds].join(
    ' ',
  )
}

/** Whatever the title says. */
const holdIncomes = (columns: Columns) =>
  (columns.namesCustomers && !columns.namesCosts) ||
  columns.listsRefunds ||
  columns.listsGains ||
  earned.test(columns.thing) ||
  (columns.has('incomeGoods') && !columns.has('expenseGoods'))

const tellsWhy = (columns: Columns) =>
  (['expense', 'kind', 'category', 'goods'] as const).some((column) => columns.has(column))

const isPassbook = (columns: Columns) =>
  columns.heads[columns.places.income] === '存' &&
  !(['goods', 'remark', 'party'] as const).some((column) => columns.has(column))

/** Of a present it tells whether one was given back, and beside who has paid whether the others have. */
const nameDebts = ({ allNames, namesPeople, listsPaidBack }: Columns) =>
  listsPaidBack ||
  /(^| )(借给?谁|谁借|欠谁|[借贷]款金额)/.test(allNames) ||
  (!namesPeople &&
    !/(^| )谁[付花垫出买]/.test(allNames) &&
    /(^| )(还|还[清钱给]了?|还了)(没有?|吗|没还)( |$)/.test(allNames))
