import { isNamedAs, isUndone, type ReadBill, wholeRefundsOf, withoutGaps } from './ReadBill'

/** Whoever scrolls and captures once more has some payments twice; two alike in one picture are two. */
export function mergePictures(read: ReadBill[][]): ReadBill[] {
  const pictures = [...read]
  for (const [place, all] of read.entries()) pictures[place] = withDayAbove(all, pictures.toSpliced(place, 1))
  const merged: ReadBill[] = []
  for (const [place, all] of pictures.entries()) {
    const others = pictures.filter((_, index) => index !== place)
    const isElsewhere = (bill: ReadBill) =>
      bill.datetime
        ? others.flat().some((other) => isWhole(other, bill))
        : others.some((other) => goesOnIn(other, bill, all))
    const bills = all.filter((bill) => !bill.isCut || !isElsewhere(bill))
    for (const [index, bill] of bills.entries()) {
      const number = bills.slice(0, index + 1).filter((other) => isSame(bill, other)).length
      if (merged.filter((other) => isSame(bill, other)).length < number) merged.push(bill)
    }
  }
  // A refund that has a row of its own needs no note.
  const bills = merged.filter(({ what }) => what === 'bill')
  const refunds = bills.filter(({ category }) => category === '退款')
  const isTold = (note: ReadBill) =>
    bills.some((bill) => isToldBy(note, bill)) || wholeRefundsOf(note, refunds).length > 0
  const isOfPart = (note: ReadBill) =>
    note.amount > 0 && bills.some((bill) => isNotedAt(note, bill) && bill.amount + note.amount < 0)
  return merged.flatMap((bill): ReadBill | [] => {
    if (bill.what !== 'noted') return bill
    if (isTold(bill)) return []
    // Most apps list it once more, which the next picture may show.
    return isOfPart(bill) ? { ...bill, what: 'bill', category: '退款', doubt: '可能另有一笔' } : bill
  })
}

const isNotedAt = (note: ReadBill, { name, datetime }: ReadBill) =>
  note.name === name && note.datetime === datetime

/** The note may not tell how much has come back of "滑雪场滑雪票2张", as "滑雪票退1张" does. */
function isToldBy(note: ReadBill, bill: ReadBill): boolean {
  const { name, amount, category } = bill
  // A friend may have sent as much.
  if (note.amount > 0)
    return (
      amount === note.amount &&
      bill.datetime >= note.datetime &&
      (category === '退款' || isNamedAs(bill, note))
    )
  const part = Math.min(name.length, 3)
  const parts = Array.from({ length: name.length - part + 1 }, (_, from) => name.slice(from, from + part))
  return category === '退款' && name !== '' && parts.some((own) => !/\d/.test(own) && note.name.includes(own))
}

/** Where a day stands once above its payments, another picture may show that of the first ones, which go on below it. */
function withDayAbove(all: ReadBill[], others: ReadBill[][]): ReadBill[] {
  const dated = all.findIndex(({ what, doubtWithDay }) => what !== 'cut' && doubtWithDay === undefined)
  const first = (dated < 0 ? all : all.slice(0, dated)).filter(({ what }) => what !== 'cut')
  const [shown] = others.flatMap((other) => {
    const rows = other.filter(({ what, isCut }) => !isCut && what !== 'noted')
    const goesOn = (place: number) => {
      const both = first.slice(0, rows.length - place)
      // Without a time, one alone may be of any day.
      const isKnown = both.length > 1 || both.some(({ datetime }) => hasTime(datetime))
      return isKnown && both.every((bill, index) => isAlike(rows[place + index], bill))
    }
    return rows.find((_, place) => goesOn(place)) ?? []
  })
  if (!shown) return all
  return all.map((bill) => {
    if (!first.includes(bill)) return bill
    const { doubtWithDay = '', ...told } = bill
    const datetime = shown.datetime.slice(0, 10) + bill.datetime.slice(10)
    const doubt = bill.name ? doubtWithDay : bill.doubt
    return { ...told, datetime, doubt, isCut: !bill.name }
  })
}

const isAlike = (other: ReadBill | undefined, { name, amount, datetime, isTop }: ReadBill) =>
  (isTop || other?.name === name) &&
  other?.amount === amount &&
  other.datetime.slice(10) === datetime.slice(10)

const hasTime = (datetime: string) => !datetime.endsWith('00:00:00')

/** Where the minute is known, a name may have been read in two ways. */
const isSame = (one: ReadBill, other: ReadBill) =>
  one === other ||
  (one.datetime !== '' &&
    one.what === other.what &&
    one.amount === other.amount &&
    one.datetime === other.datetime &&
    (isReadAs(one.name, other.name) || hasTime(one.datetime)))

/** "联想电脑第3/12期" and "联想电脑 第3/12期", "优衣库" and "优衣厍" */
function isReadAs(one: string, other: string): boolean {
  const [own, others] = [one, other].map((name) => [...withoutGaps(name)]) as [string[], string[]]
  const different = own.filter((sign, index) => sign !== others[index]).length
  return own.length === others.length && different <= (own.length > 2 ? 1 : 0)
}

/**
 * What the lower edge has cut stands in another picture below the same payment, or is the first one there; what the upper
 * edge has cut stands above the same one.
 */
function goesOnIn(other: ReadBill[], cut: ReadBill, all: ReadBill[]): boolean {
  const rows = other.filter(({ what }) => what !== 'cut' && what !== 'noted')
  const [above, below] = [all[all.indexOf(cut) - 1], all[all.indexOf(cut) + 1]]
  if (!above && below) return rows.findIndex((row) => isSame(row, below)) > 0
  const place = rows.findIndex((row) => above && isSame(row, above))
  const next = rows[place + 1]
  if (!above || !next) return false
  return place >= 0 || (cut.name !== '' && next.name === cut.name && next.datetime <= above.datetime)
}

/** Both edges may have cut the same one: what shows less of it is left out. */
const showsMore = (other: ReadBill, cut: ReadBill) =>
  (other.lines ?? '').length > (cut.lines ?? '').length && isPartOf(cut, other)

const isPartOf = (cut: ReadBill, other: ReadBill) => {
  const shown = withoutGaps(other.lines ?? '')
  return cut.name !== '' && [cut.name, cut.lines].some((own) => own && shown.includes(withoutGaps(own)))
}

/** Of the last order the edge may hide what was paid for it: only the price of one piece shows. */
const isSameOrder = ({ lines = '' }: ReadBill, { lines: own = '' }: ReadBill) =>
  own.length > shortestOrder && withoutGaps(lines).startsWith(withoutGaps(own))
const shortestOrder = 12

const isWhole = (other: ReadBill, cut: ReadBill) =>
  (!other.isCut || showsMore(other, cut)) &&
  (cut.what === 'cut'
    ? other.datetime.includes(cut.datetime) && (cut.lines === undefined || isReadAs(other.name, cut.name))
    : (other.amount === cut.amount || cut.isUnclear || isSameOrder(other, cut)) &&
      (other.name === cut.name || cut.isTop || isPartOf(cut, other)) &&
      (!hasTime(cut.datetime) || other.datetime.endsWith(cut.datetime.slice(10))) &&
      (cut.doubt === '日期不明' || other.datetime.startsWith(cut.datetime.slice(0, 10))))

/** A purchase whose money has all come back, as only a note beside it says, is for the person to settle. */
export function billsIn(read: ReadBill[]): ReadBill[] {
  const noted = read.filter(({ what }) => what === 'noted')
  const isBack = (bill: ReadBill) => bill.amount < 0 && noted.some((note) => isNotedAt(note, bill))
  // A day that nobody can read hides no other reason.
  const reasonsOf = (bill: ReadBill) =>
    [bill.doubt, bill.doubtWithDay, isBack(bill) && !bill.isAllBack && '有退款'].filter(Boolean).join('、')
  const bills = read
    .map(namedByPurchase)
    .flatMap((bill) => (bill.what === 'bill' ? { ...bill, doubt: reasonsOf(bill) } : []))
  // What has come back of a purchase counts only beside that, and an order may be listed as closed.
  const unsure = [...bills.filter(({ doubt, amount }) => doubt && amount < 0), ...read.filter(isUndone)]
  const refunds = bills.filter(isMoneyBack)
  const unsureToo = new Set(unsure.flatMap((purchase) => wholeRefundsOf(purchase, refunds)))
  const told = bills.map((bill) => (unsureToo.has(bill) ? { ...bill, doubt: '支出待确认' } : bill))
  return withReturned(told).map((bill) => (isLone(bill, read) ? { ...bill, isLone: true } : bill))
}

/** Where the edge hides what has come back, the only purchase that is said to be back with as much tells it. */
function namedByPurchase(refund: ReadBill, _: number, read: ReadBill[]): ReadBill {
  if (refund.name || refund.category !== '退款' || refund.doubt !== '名称不明') return refund
  const [purchase, other] = read.filter(
    ({ what, isAllBack, amount, datetime }) =>
      what === 'bill' && isAllBack && amount === -refund.amount && datetime <= refund.datetime,
  )
  return purchase && !other ? { ...refund, name: purchase.name, doubt: '' } : refund
}

/** As wallets list what has come back: "美团-退款", "退款-雨靴" and "转账退款-来自小苏". */
const ofWallet = /(^|\s)((微信)?(转账|红包)(过期)?)?退[款还][-－—]|[-－—]退款(\s|$)|退款成功/

const isLone = (refund: ReadBill, read: ReadBill[]) =>
  isMoneyBack(refund) &&
  !refund.returned &&
  !refund.isOfAccount &&
  ofWallet.test(refund.lines ?? '') &&
  !read.some(
    (bill) => bill.amount <= -refund.amount && bill.datetime <= refund.datetime && isNamedAs(refund, bill),
  )

const isMoneyBack = ({ doubt, category, amount }: ReadBill) => !doubt && category === '退款' && amount > 0

/** Purchases that have come back whole in rows of their own. Of several alike it may have been any, unless one says so. */
function withReturned(bills: ReadBill[]): ReadBill[] {
  const refunds = bills.filter(isMoneyBack)
  const found = bills.map((bill) => {
    const later = refunds.filter(({ datetime }) => datetime >= bill.datetime)
    return bill.amount < 0 && !bill.doubt ? wholeRefundsOf(bill, later) : []
  })
  const boughtFor = (refund: ReadBill) => {
    const purchases = bills.filter((_, index) => found[index]?.includes(refund))
    const told = purchases.filter(({ isBack }) => isBack)
    return told.length > 0 ? told : purchases
  }
  const returned = new Map<ReadBill, number>()
  for (const [index, purchase] of bills.entries()) {
    const own = found[index] ?? []
    const isWhole = own.reduce((cents, { amount }) => cents + amount, purchase.amount) === 0
    const isSure = isWhole && own.every((refund) => boughtFor(refund).every((one) => one === purchase))
    const number = returned.size + 1
    if (purchase.isAllBack && !purchase.doubt && !isSure) {
      const isOfSuch = (refund: ReadBill) => boughtFor(refund).every(({ isAllBack }) => isAllBack)
      for (const bill of [purchase, ...own.filter(isOfSuch)]) returned.set(bill, returned.get(bill) ?? number)
    } else if (own.length > 0 && isSure) for (const bill of [purchase, ...own]) returned.set(bill, number)
  }
  return bills.map((bill) => (returned.has(bill) ? { ...bill, returned: returned.get(bill) } : bill))
}
