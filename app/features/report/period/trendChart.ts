import { addDays, daysInMonth, formatDate, padTwoDigits, parseLocalDateTime } from '../../../../shared/dates'
import type { FlowType } from '../../../../shared/records/bill'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import type { ReportEntryModel } from '../../../../shared/records/report'
import { amountText } from '../../../core/amounts'

/** What a scope had on a day, or in a month of a year. */
export interface TrendPoint {
  /** Cents. */
  amount: number
  tooltipText: string
}

export interface TrendSeries {
  scope: FormBillEnum
  points: TrendPoint[]
}

export interface TrendChartModel {
  type: FlowType
  seriesList: TrendSeries[]
  /** The top of the scale, in cents. */
  maxAmount: number
  /** One for each place of the scale below; some are empty. */
  xLabels: string[]
}

interface Trend {
  type: FlowType
  kind: CalenderType
  /** The first day of the period. */
  start: string
  scopes: readonly FormBillEnum[]
  entriesForScope(scope: FormBillEnum): readonly ReportEntryModel[]
}

const amountWithoutBills = 100_00

/** A line for each scope, in their order. Without any money there is none. */
export function buildTrendChartModel(trend: Trend): TrendChartModel {
  const { type, kind, start, scopes } = trend
  const seriesList = scopes.map((scope) => buildTrendSeries(trend, scope))
  // A scope without money lies flat on the scale of all bills.
  const maxAmount = highest(seriesList) || highest([buildTrendSeries(trend, FormBillEnum.all)])
  const xLabels = xLabelsOf(kind, start)
  return maxAmount > 0
    ? { type, seriesList, maxAmount, xLabels }
    : { type, seriesList: [], maxAmount: amountWithoutBills, xLabels }
}

const highest = (seriesList: TrendSeries[]) =>
  Math.max(0, ...seriesList.flatMap(({ points }) => points.map(({ amount }) => amount)))

function buildTrendSeries({ type, kind, start, entriesForScope }: Trend, scope: FormBillEnum): TrendSeries {
  const isYear = kind === CalenderType.year
  const amounts = new Map<string, number>()
  for (const { date, month, amount } of entriesForScope(scope)) {
    const day = isYear ? firstOfMonth(start, month ?? 0) : (date ?? '')
    amounts.set(day, (amounts.get(day) ?? 0) + (amount ?? 0))
  }
  const pattern = isYear ? 'yyyy年M月' : 'M月d日'
  const points = daysOf(kind, start).map((day) => {
    const amount = amounts.get(day) ?? 0
    const date = formatDate(parseLocalDateTime(day) ?? new Date(), pattern)
    return { amount, tooltipText: `${date}${type.label} ${amountText(amount)}` }
  })
  return { scope, points }
}

const firstOfMonth = (year: string, month: number) => `${year.slice(0, 4)}-${padTwoDigits(month)}-01`
const daysFrom = (start: string, length: number) =>
  Array.from({ length }, (_, index) => addDays(start, index))

function monthLength(start: string): number {
  const [year = 0, month = 0] = start.split('-').map(Number)
  return daysInMonth(year, month)
}

/** The days that have a point; of a year the first ones of its months. */
function daysOf(kind: CalenderType, start: string): string[] {
  if (kind === CalenderType.year)
    return Array.from({ length: 12 }, (_, index) => firstOfMonth(start, index + 1))
  return daysFrom(start, kind === CalenderType.week ? 7 : monthLength(start))
}

/** Every fifth day of a month has a label, up to the first one after thirty. */
function xLabelsOf(kind: CalenderType, start: string): string[] {
  if (kind === CalenderType.year) return daysOf(kind, start).map((_, index) => String(index + 1))
  const dayOf = (day: string) => String(Number(day.slice(8)))
  if (kind === CalenderType.week) return daysOf(kind, start).map(dayOf)
  return daysFrom(start, Math.max(monthLength(start), 30) + 1).map((day, index) =>
    index % 5 === 0 ? dayOf(day) : '',
  )
}
