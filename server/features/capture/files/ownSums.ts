import { knowsThing } from '../../category/categoryByWords'
import { moneyOf } from '../money'
import { isSum } from '../payments'
import { withCustomers, withPayers } from './customers'
import { haveWhole, isNoThing } from './gridSums'
import { likeNames, names, ofClaims } from './heads'
import { hasGone, mayBeHead, shareOfEach } from './places'
import { holds, isDay } from './plainColumns'
import { headOf } from './plainHeads'
import { centsAt, isLeft, mostRows } from './plainSums'

import { withTrades } from './trades'

/* Sums in lists that people keep themselves: whose share each is, and whether it has come or gone. */

const isPartners = /^([他她]|对方|老公|老婆|对象|[男女]友)(的|那份|部分|[出付掏花给承分]\S{0,3})?$/
/** What somebody has to pay of a sum that stands beside it: "我那间", "四人均摊我的", "报销后自己出", but not "我先付". */
const isOwnShare =
  /^(?!.*(几|人数)).*((^|后)(我们?|咱们?|自己|本人)家?[的那该要应]{0,2}([份间屋户半摊出付给掏花]|部分|承担|负担|分[摊担])\S{0,2}$|^我(的|家)$|^(医保|社保|报销|统筹)后$|[均平]摊|平分|个人分$|^AA后?$|^分[到给]?我\S{0,2}$|分摊|^(人均|一人|每[人家户])(\S?[付出摊])?$)/
/** One may pay for several heads. */
const isOfEach = /人均|^一人|^每[人家户]|[均平]摊|平分/
/** Whatever the rest of such a sum is called, it is the own share. */
const isPaidByOthers = /医保|社保[付报支]|统筹|报销|国补|(公司|单位)[出付报]/
const isPayer = /^(?!公司|单位|医保|[总共实]).{1,4}[付垫]$/
/** Of what has come, it is no cost. */
const isGainShared = /利润|营业|流水|收|卖|工资|薪|应发|税前|佣金|提成/

/** "卖价", "他挣的" and "赔回来" */
const isGain =
  /^(卖价|卖[了掉]+(多少)?钱?|回收价|得[了的到]?钱|返了|报销?(到账|[回下]来)|报了|实卖|\S{0,3}(?<![借分])[给还转退报]了?给?我[的了]?钱?|\S{0,4}卖的钱?|租客[交付给]的?|([他她]|[当今每][天日])挣的?|[赔要]回来?的?|(老板|公司|单位)(还|给|报销?)了?(多少|钱)?)$/
/** Beside it. */
const isSpent =
  /^我?[先代]?[垫交付花用支][付了的款]*(金额|多少钱?)?$|^(花[费销]|费用|金额|价[格钱]|票面|钱数?|本钱?|[进成]本?价?)(金额)?$/
/** What stands beside a sum may tell that it came: whom from, or what it took. */
const gainsFrom: [RegExp, RegExp][] = [
  [/^(花|买|本钱)/, /^中了?$/],
  [/^学[生员](姓名|名字)?$/, /^(课时?|收)费$/],
  [/..(?<!总)支出$/, /^[给收]了?(多少)?钱?$/],
  [/^[一每][天个节次]多少/, /^总收入$/],
  [/^[交付花]了?$/, /^退了?(多少|钱)?$/],
  [/^(支出|花)/, /^给的钱?$/],
  [/^(交钱的?人|谁交)/, /^交了?(多少)?钱?$/],
  [/^(花[费销了]|支出|费用)/, /^(收到?的?)?(份子钱?|礼金|随礼|红包|压岁钱)$/],
  [/^(支出|花[费销了]|付出)/, /^到账$/],
  [/^(平台|[订单几多少]*单[数量]?)$/, /^(实际)?到账/],
  [/^卖[出掉]/, /^(成交价?|价[格钱]|金额|多少钱)$/],
  [/^([客房住]客|客人)/, /^(房|住宿)费$/],
  [/^(哪个)?(app|软件|平台|小程序)/i, /^提(现|了)(金额|多少)?$/],
]
/** "婆婆补", "爸给报" and "赔付" beside nothing but what was paid: a part of that has come back. */
const hasComeBack =
  /^(?!.*([自我未待可能应已]|[国医社]保?补))\S{0,4}(补[贴助]?|贴补?|给?报销?|返[还现]|退[回还]|赔[付偿]|资助)(了|的|款|钱|金额|多少|\d+%)*$/
/** Whoever lists them has paid their "工钱". */
const isWorker = /^(请|找|雇)了?(谁|的)|师傅|^工[人种]$/
const areWorkers = /^\p{Script=Han}{1,3}(师傅|嫂)$|^[水电瓦木漆油杂]{1,2}工$/u

const isProfit = /^(\S{0,2}利润?|[净纯]?[赚挣]\S{0,3}|盈利)$/

const isPutAside = /^[存藏攒](进去|了)?(多少)?(钱|的)?$/
const isTakenOut = /^(花|拿出?)[了来掉去]*(多少)?(钱|的)?$/
const isWhy = /^(花在|干[嘛啥]|用[在途]|做什么|买)/

/** Above each list of a sheet stands a head of its own. */
export function withOwnSums(rows: string[][]): string[][] {
  const starts = rows.flatMap((row, index) =>
    row.filter(Boolean).length > 2 && mayBeHead(row) ? [index] : [],
  )
  return [
    ...rows.slice(0, starts[0]),
    ...starts.flatMap((start, place) => withToldSums(rows.slice(start, starts[place + 1]))),
  ]
}

function withToldSums([head = [], ...rows]: string[][]): string[][] {
  const listed = rows
    .slice(0, mostRows)
    .filter((row) => row.filter(Boolean).length > 1 && !row.some((cell) => isSum.test(cell)))
  // "7.10" may be one.
  const isDays = (cell: string, place: number) =>
    cell === '序号' || (mayBeHead([cell]) && holds(listed, place, isDay))
  const sums = head.flatMap((cell, place) =>
    cell && !isDays(cell, place) && holds(listed, place, (text) => moneyOf(text) !== null) ? [place] : [],
  )
  if (sums.length === 0) return [head, ...rows]
  // "日用" may stand in a row that is none.
  const isHead = !head.some((cell) => moneyOf(cell))
  const summed = isHead
    ? withRunningSum(
        withSpentFor(withCustomers(withPayers(withTrades(head, listed), listed), listed), listed),
        listed,
        sums,
      )
    : head
  const plain = withStates(withProfit(withProduct(summed, listed, sums), listed, sums), listed)
  const told = withThings(withGains(plain, listed, sums), plain, listed, sums)
  return withFund(withShare([withSources(told, listed, sums), ...rows], listed, sums))
}

/** Beside what has come and what has gone, "保单" or "房子" tells of each what it was for. */
function withThings(told: string[], head: string[], listed: string[][], sums: number[]): string[] {
  const isNamed = told.some((cell) =>
    (['goods', 'party', 'holder'] as const).some(
      (column) => names[column].includes(cell) || likeNames[column]?.test(cell),
    ),
  )
  if (isNamed || sums.length < 2 || told.every((cell, place) => cell === head[place])) return told
  const thing = told.findIndex(
    (cell, place) =>
      cell &&
      !/谁|给$|人$|客/.test(cell) &&
      !sums.includes(place) &&
      listed.every((row) => /\p{L}{2}/u.test(row[place] ?? '') && !isDay(row[place] ?? '')),
  )
  return thing < 0 ? told : told.with(thing, '项目')
}

/** What stands beside sums that have come, and beside no others, tells whom they came from. */
function withSources(told: string[], listed: string[][], sums: number[]): string[] {
  const come = told.indexOf('收到')
  const isBeside = (place: number) =>
    !sums.includes(place) &&
    listed.some((row) => !row[place]) &&
    listed.every((row) => Boolean(row[place]) === Boolean(row[come]))
  const source = come < 0 ? -1 : told.findIndex((cell, place) => cell !== '' && isBeside(place))
  return source < 0 ? told : told.with(source, '收入来源')
}

const isKnown = (head: string) =>
  (['amount', 'expense', 'income'] as const).some((column) => names[column].includes(headOf(head))) ||
  likeNames.amount?.test(headOf(head)) === true

/** One head may stand above "CNY" and the amount beside it. */
const isCurrency = (text: string) => moneyOf(`${text} 1`) !== null

/** "买菜" below "花销" tells no amount. Beside what has come it tells that it was spent. */
const withSpentFor = (head: string[], listed: string[][]) =>
  head.some((cell) => names.income.includes(headOf(cell)))
    ? head
    : head.map((cell, place) =>
        (isKnown(cell) || hasGone.test(headOf(cell))) &&
        listed.every((row) => row[place]) &&
        holds(listed, place, (text) => /^(?![已未])\p{L}{2,}$/u.test(text) && !isCurrency(text))
          ? '项目'
          : cell,
      )

/** "一共花了" may grow by what stands beside it, and is no payment. */
function withRunningSum(head: string[], listed: string[][], sums: number[]): string[] {
  // The newest may stand above.
  const isRunning = (place: number, other: number) =>
    [listed, listed.toReversed()].some((rows) =>
      rows.every((row, index) => {
        const before = rows[index - 1]
        const paid = centsAt(row, other)
        return paid > 0 && (!before || centsAt(row, place) === centsAt(before, place) + paid)
      }),
    )
  // A meter's readings grow, too.
  const prices = listed.length > 2 ? sums.filter((place) => !isNoThing.test(head[place] ?? '')) : []
  for (const place of prices) {
    const paid = prices.find((other) => other !== place && isRunning(place, other))
    if (paid === undefined || isLeft.test(head[place] ?? '')) continue
    return head.with(place, '累计').with(paid, isKnown(head[paid] ?? '') ? (head[paid] ?? '') : '金额')
  }
  return head
}

const isDeposit = /押金/

/** What several have cost together was paid, or came, whatever it is called: neither how many there were, nor the price of one. */
function withProduct(head: string[], listed: string[][], sums: number[]): string[] {
  const isProduct = (whole: number, one: number, count: number) =>
    listed.every((row) => centsAt(row, one) * centsAt(row, count) === centsAt(row, whole) * 100) &&
    listed.some((row) => Math.min(centsAt(row, one), centsAt(row, count)) > 100)
  const whole = sums.find((place) => {
    const [one, count, ...others] = sums.filter(
      (other) => other !== place && !isDeposit.test(head[other] ?? ''),
    )
    return one !== undefined && count !== undefined && others.length === 0 && isProduct(place, one, count)
  })
  // Of a sum that is shared, each part may be the own one.
  if (whole === undefined || head.some((cell) => /^(几个?|一|每)人|人[均数]/.test(cell))) return head
  return head.map((cell, place) => {
    if (place === whole)
      return cell.replace(/^(应[收得发]|收了?(?=$|多少|的)).*/, '收到').replace(/^应\S+/, '金额')
    // "课时费" is the price of one, however many there were.
    return sums.includes(place) && (!isNoThing.test(cell) || cell.endsWith('费')) ? '数量' : cell
  })
}

/** "售价" less "成本" makes "利润": the first has come, and the second was spent. */
function withProfit(head: string[], listed: string[][], sums: number[]): string[] {
  const profit = sums.find((place) => isProfit.test(head[place] ?? '')) ?? -1
  const others = sums.filter((place) => place !== profit && !isNoThing.test(head[place] ?? ''))
  const told = listed.filter((row) => centsAt(row, profit) !== 0)
  const areSides = (come: number, gone: number) =>
    told.some((row) => centsAt(row, gone) > 0) &&
    told.every((row) => centsAt(row, come) - centsAt(row, gone) === centsAt(row, profit))
  const [[come, gone] = [], ...more] = others.flatMap((come) =>
    others.flatMap((gone) => (areSides(come, gone) ? [[come, gone]] : [])),
  )
  if (told.length < 2 || come === undefined || gone === undefined || more.length > 0) return head
  return head.with(come, '收到').with(gone, `${head[gone]}(支出)`).with(profit, '净赚')
}

/** "是" below "已收" tells no amount. */
const withStates = (head: string[], listed: string[][]) =>
  head.map((cell, place) =>
    /^已?[收付交给][到了]?款?$/.test(cell) &&
    holds(listed, place, (text) => /^([是否有没未√✓×]|已[收付缴交给])/.test(text))
      ? '是否到账'
      : cell,
  )

function withGains(head: string[], listed: string[][], sums: number[]): string[] {
  const isFrom = (cell: string) =>
    gainsFrom.some(([whom, sum]) => sum.test(cell) && head.some((other) => whom.test(other)))
  // What is left of a price tells more.
  const isLeft = head.some((cell) => /到手|净|实得/.test(cell))
  const back = sums.find((place) => hasComeBack.test(head[place] ?? '') && head[place] !== ofClaims) ?? -1
  if (sums.length === 2 && back >= 0 && sums.some((place) => isSpent.test(head[place] ?? '')))
    return head.map((cell, place) => (place === back ? '退款金额' : sums.includes(place) ? '金额' : cell))
  const gains = sums.filter(
    (place) => !isLeft && (isGain.test(head[place] ?? '') || isFrom(head[place] ?? '')),
  )
  const paysWorkers =
    head.some((cell) => isWorker.test(cell)) ||
    listed.filter((row) => row.some((cell) => areWorkers.test(cell))).length > listed.length / 2
  return head.map((cell, place) => {
    if (gains.includes(place)) return '收到'
    if (gains.length > 0 && sums.includes(place) && isSpent.test(cell)) return '支出'
    return cell === '工钱' && paysWorkers ? '付了' : cell
  })
}

/** Where the own share stands beside a sum, it is what was paid. */
function withShare(rows: string[][], listed: string[][], sums: number[]): string[][] {
  const [head = []] = rows
  const centsAt = (row: string[], place: number) => moneyOf(row[place] ?? '')?.cents ?? 0
  const paid = sums.find((place) => isPaidByOthers.test(head[place] ?? '')) ?? -1
  const isRest = (place: number) =>
    sums.some(
      (sum) =>
        ![paid, place].includes(sum) &&
        listed.every((row) => centsAt(row, sum) === centsAt(row, paid) + centsAt(row, place)),
    )
  const mine = sums.length > 3 && haveWhole(listed, sums) ? head.indexOf('我') : -1
  const shares = sums.filter((place) => place === mine || isOwnShare.test(head[place] ?? ''))
  const share =
    shares.find((place) => !isOfEach.test(head[place] ?? '')) ??
    shares[0] ??
    (paid < 0 || sums.length !== 3 ? undefined : sums.find((place) => place !== paid && isRest(place)))
  if (share === undefined) return rows
  const others = sums.filter((place) => place !== share)
  const mostOf = (row: string[]) => Math.max(...others.map((place) => centsAt(row, place)))
  const isPart =
    listed.every((row) => centsAt(row, share) <= mostOf(row)) &&
    listed.some((row) => centsAt(row, share) < mostOf(row))
  // "室友付" tells who has paid how much of it.
  const arePayers = others.some((place) => isPayer.test(head[place] ?? ''))
  // "分给我" is what somebody got of it.
  const hasCome = head[share]?.startsWith('分') === true
  const isShared = others.some((place) => isGainShared.test(head[place] ?? ''))
  const isInvited = head.some((cell) => /^请/.test(cell))
  // Both keep one book.
  const isOfBoth = others.some((place) => isPartners.test(head[place] ?? ''))
  if (!isPart || arePayers || isOfBoth || isInvited || (isShared && !hasCome)) return rows
  const own = hasCome ? '收到' : isOfEach.test(head[share] ?? '') ? shareOfEach : '自费'
  const named = head.map((cell, place) => (place === share ? own : others.includes(place) ? '原价' : cell))
  // "总电费" may be all that tells what for.
  const [thing = '', ...more] = others.map((place) => (head[place] ?? '').replace(/^总/, ''))
  const isTold = listed.some((row) => row.filter((cell) => /\p{L}{2}/u.test(cell) && !isDay(cell)).length > 0)
  if (more.length > 0 || isTold || !knowsThing(thing)) return rows.with(0, named)
  return rows.map((row, index) => {
    if (index === 0) return [...named, '项目']
    return row.some(Boolean) ? [...row, thing] : row
  })
}

/** What is put into a purse that two share is own money: only what they take out of it was spent. */
function withFund(rows: string[][]): string[][] {
  const [head = []] = rows
  const [aside = -1, taken = -1, why = -1] = [isPutAside, isTakenOut, isWhy].map((form) =>
    head.findIndex((cell) => form.test(cell)),
  )
  if (Math.min(aside, taken, why) < 0) return rows
  const named = head.with(aside, '原价').with(taken, '金额').with(why, '项目')
  return rows.map((row, index) => {
    if (index === 0) return named
    const isAside = row[aside] && !row[taken]
    return isAside ? row.with(taken, row[aside] ?? '').with(why, '存钱') : row
  })
}
