import { type JsonObject, readJsonInt } from '../../../../shared/json'
import type { FlowType } from '../../../../shared/records/bill'
import { type CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import {
  type ReportStatistics,
  type ReportStatisticsSet,
  statisticKeys,
} from '../../../../shared/records/report'
import { formatCompactAmount } from '../../../core/amounts'

/** Cents, and by how many percent they differ from the period before. */
export interface ReportFigure {
  amount: number
  change: number
}

export function statisticsForScope(set: ReportStatisticsSet, scope: FormBillEnum): ReportStatistics {
  if (scope === FormBillEnum.all) return set.all
  if (scope === FormBillEnum.together) return set.both
  return scope === FormBillEnum.self ? set.self : set.ta
}

function figureOf(statistics: JsonObject, key: string): ReportFigure {
  const change = statistics[`${key}_change`]
  return { amount: readJsonInt(statistics, key), change: typeof change === 'number' ? change : 0 }
}

/** What stays out of a reply reads as 0; without a budget nothing remains of it. */
export function reportFigures(statistics: ReportStatistics, kind: CalenderType, type: FlowType) {
  const { total, dailyAverage, monthlyAverage, today } = statisticKeys(kind, type)
  return {
    periodTotal: figureOf(statistics, total),
    periodDailyAverage: figureOf(statistics, dailyAverage),
    monthlyAverage: figureOf(statistics, monthlyAverage),
    today: figureOf(statistics, today),
    remainingBudget: Number.isInteger(statistics.remaining_target)
      ? readJsonInt(statistics, 'remaining_target')
      : null,
  }
}

export const formatCentsCompact = (cents: number): string => formatCompactAmount(cents / 100)

/** "+12.3%", "-5.0%" */
export const changeText = (change: number): string => `${change < 0 ? '' : '+'}${change.toFixed(1)}%`
