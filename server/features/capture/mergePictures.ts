import type { ReadBill } from './ReadBill'

/** Whoever scrolls and captures once more has some payments twice; two alike in one picture are two. */
export function mergePictures(pictures: ReadBill[][]): ReadBill[] {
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
  return merged.filter(
    ({ what, amount }) =>
      what !== 'noted' || !merged.some((bill) => bill.what === 'bill' && bill.amount === amount),
  )
}

/** Where the minute is known, a name may have been read in two ways. */
const isSame = (one: ReadBill, other: ReadBill) =>
  one === other ||
  (one.datetime !== '' &&
    one.what === other.what &&
    one.amount === other.amount &&
    one.datetime === other.datetime &&
    (one.name === other.name || !one.datetime.endsWith('00:00:00')))

/** What the lower edge has cut stands in another picture below the same payment, or is the first one there. */
function goesOnIn(other: ReadBill[], cut: ReadBill, all: ReadBill[]): boolean {
  const rows = other.filter(({ what }) => what !== 'cut' && what !== 'noted')
  const above = all[all.indexOf(cut) - 1]
  const place = rows.findIndex((row) => above && isSame(row, above))
  const next = rows[place + 1]
  if (!above || !next) return false
  return place >= 0 || (cut.name !== '' && next.name === cut.name && next.datetime <= above.datetime)
}

const isWhole = (other: ReadBill, cut: ReadBill) =>
  !other.isCut &&
  (cut.what === 'cut'
    ? other.datetime === cut.datetime
    : other.amount === cut.amount &&
      (other.name === cut.name || cut.isTop || (cut.name !== '' && other.lines?.includes(cut.name))) &&
      (cut.doubt === '日期不明' || other.datetime.startsWith(cut.datetime.slice(0, 10))))

/** A purchase whose money has come back, as only a note beside it says, is for the person to settle. */
export function billsIn(read: ReadBill[]): ReadBill[] {
  const noted = read.filter(({ what }) => what === 'noted')
  const isBack = (bill: ReadBill) =>
    noted.some(({ name, datetime }) => name === bill.name && datetime === bill.datetime)
  return read.flatMap((bill) =>
    bill.what === 'bill' ? { ...bill, doubt: bill.doubt || (isBack(bill) ? '有退款' : '') } : [],
  )
}
