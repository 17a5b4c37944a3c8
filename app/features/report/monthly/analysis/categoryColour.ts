import type { MonthlyReportModel } from '../../../../../shared/records/monthlyReport'

const first = ['#ffca8e', '#c8e2a5']
const others = '#b3e6e4'

/** Of a category wherever the report shows it. */
export function categoryColour({ part_2 }: MonthlyReportModel, name: string): string {
  return first[part_2.detail.findIndex((category) => category.amount_type_name === name)] ?? others
}
