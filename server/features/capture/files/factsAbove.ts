import { moneyOf } from '../money'

/* What a file tells of all its payments stands above them: "统计时间", its days, "收款总额" and how much. */

const longestLabel = 20
const isLabel = (text: string) => text.length < longestLabel && !/\d/.test(text) && /\p{L}/u.test(text)
const isOfDays = /(日期|时间|月份|期间|周期|账期)[:：]?$/
const fewestFacts = 2

/** Sums tell nothing of a payment, nor does the weather. */
const factsIn = (labels: string[], values: string[]) =>
  labels
    .flatMap((label, place) => {
      const value = values[place] ?? ''
      const tells = value && !moneyOf(value) && !/天气|心情|星期/.test(label)
      return tells ? `${label.replace(/[:：]$/, '')}：${value}` : []
    })
    .join(' ')

/** Above a column no value stands beside its name. */
function besideEachOther(row: string[]): string | null {
  const cells = row.filter(Boolean)
  const [labels, values] = [0, 1].map((first) => cells.filter((_, place) => place % 2 === first))
  const areFacts =
    labels !== undefined &&
    values !== undefined &&
    values.length >= fewestFacts &&
    labels.every(isLabel) &&
    labels.some((label, place) => isOfDays.test(label) && /\d/.test(values[place] ?? ''))
  return areFacts ? factsIn(labels, values) : null
}

const isSpan = /^20\d{2}(\D\d{1,2}\D\d{1,2}日?|\d{4})\s*[-~—–至到]+\s*\d[\d年月日./-]*$/

/** No payment took all days of a list, whose own head stands below them. */
const areBelow = (labels: string[], values: string[], next: string[]) =>
  labels.filter(Boolean).length > fewestFacts &&
  labels.every((label, place) => !values[place] || isLabel(label)) &&
  labels.some((label, place) => isOfDays.test(label) && isSpan.test(values[place] ?? '')) &&
  next.filter(Boolean).length > 1 &&
  next.every((cell) => !cell || isLabel(cell))

/** Each in a cell for itself, so that none of them is taken for the head of a column. */
export function withFactsTogether(rows: string[][]): string[][] {
  return rows.map((row, index) => {
    const [before = [], next = [], second = []] = [rows[index - 1], rows[index + 1], rows[index + 2]]
    if (areBelow(before, row, next)) return []
    const facts = besideEachOther(row) ?? (areBelow(row, next, second) ? factsIn(row, next) : null)
    return facts === null ? row : [facts]
  })
}
