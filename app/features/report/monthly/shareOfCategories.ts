import type { MonthlyReportModel } from '../../../../shared/records/monthlyReport'

/** Of what the month cost, in percent: 0 without categories, never above 100. */
export function shareOfCategories({ part_2 }: MonthlyReportModel): number {
  return Math.min(
    part_2.detail.reduce((sum, { proportion }) => sum + proportion, 0),
    100,
  )
}
