import { expect, test } from 'vitest'
import type { JsonObject } from '../../../../shared/json'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import { ReportEntryModel } from '../../../../shared/records/report'
import { buildCategoryShareModel } from './categoryShares'
import { shareLabels, shareSlices } from './sharePie'
import { buildTrendChartModel } from './trendChart'

const { week, month, year } = CalenderType
const { all, self, ta } = FormBillEnum
const entry = (values: JsonObject) => ReportEntryModel.fromJson(values)
const categories = (amounts: number[]) =>
  amounts.map((amount, index) =>
    entry({ amount, amount_type: `c${index}`, plan_name: `p${index}`, amount_type_count: 1 }),
  )

test('a category is counted once, with the picture that its bills have', () => {
  const entries = [
    { amount_type: '其他', amount: 100, amount_type_count: 1, amount_type_color: '8FC9F6' },
    { amount_type: '餐饮', amount: 250, amount_type_count: 2 },
    { amount_type: '其他', amount: 200, amount_type_count: 3, amount_type_icon: 'other.svg' },
  ]
  expect(buildCategoryShareModel(entries.map(entry), FlowType.expense)).toMatchObject({
    totalAmount: 550,
    sortedGroups: [
      { groupName: '其他', groupAmount: 300, billCount: 4, groupIcon: 'other.svg', groupColour: '#8FC9F6' },
      { groupName: '餐饮', groupAmount: 250, billCount: 2, groupIcon: '', groupColour: '#FBDE73' },
    ],
  })
})

test.each([
  [FlowType.expense, 12, 11, 3],
  [FlowType.store, 6, 5, 3],
])('of many the chart shows the small ones of $label as one', (type, count, slices, more) => {
  const model = buildCategoryShareModel(
    categories(Array.from({ length: count }, (_, index) => index + 1)),
    type,
  )
  expect([model.sortedGroups.length, model.chartSlices.length]).toEqual([count, slices])
  expect(model.chartSlices.at(-1)).toMatchObject({
    groupName: '更多',
    groupAmount: more,
    groupColour: '#CDCDCD',
  })
})

test('the six largest shares above five percent have labels that leave each other room', () => {
  const labelsOf = (amounts: number[]) =>
    shareLabels(shareSlices(buildCategoryShareModel(categories(amounts), FlowType.expense)))
  expect(labelsOf([90, 5, 5])).toHaveLength(1)
  expect(labelsOf([1, 1, 1, 1, 1, 1, 1])).toHaveLength(6)
  const labels = labelsOf([70, 6, 6, 6, 6, 6])
  expect(labels).toHaveLength(6)
  for (const isRight of [true, false]) {
    const heights = labels.filter((label) => label.isRight === isRight).map(({ leader }) => leader[2][1])
    expect(Math.min(...heights)).toBeGreaterThanOrEqual(15)
    expect(Math.max(...heights)).toBeLessThanOrEqual(213)
    for (const [index, height] of heights.slice(1).entries())
      expect(height - (heights[index] ?? 0)).toBeGreaterThanOrEqual(30)
  }
})

test.each([
  [week, '2026-12-29', 7, '29 30 31 1 2 3 4'],
  [month, '2026-01-15', 31, '15 20 25 30 4 9 14'],
  [month, '2026-02-01', 28, '1 6 11 16 21 26 3'],
  [year, '2026-01-01', 12, '1 2 3 4 5 6 7 8 9 10 11 12'],
])('a $label from %s has %i points', (kind, start, count, labels) => {
  const entries = [entry({ amount: 100, date: start, month: 1 })]
  const model = buildTrendChartModel({
    type: FlowType.expense,
    kind,
    start,
    scopes: [all],
    entriesForScope: () => entries,
  })
  expect(model.seriesList[0]?.points).toHaveLength(count)
  expect(model.xLabels.filter(Boolean).join(' ')).toBe(labels)
})

test('a line adds up each day; without money it lies on the scale of all, and without any there is none', () => {
  const bills = [
    { amount: 100, date: '2026-03-05' },
    { amount: 250, date: '2026-03-05' },
    { amount: 900 },
  ].map(entry)
  const trendOf = (scopes: FormBillEnum[], entriesForScope: (scope: FormBillEnum) => ReportEntryModel[]) =>
    buildTrendChartModel({
      type: FlowType.expense,
      kind: month,
      start: '2026-03-01',
      scopes,
      entriesForScope,
    })
  const ofAll = trendOf([self, ta], (scope) => (scope === ta ? [] : bills))
  expect(ofAll.seriesList.map(({ scope }) => scope)).toEqual([self, ta])
  expect(ofAll.seriesList[0]?.points[4]).toEqual({ amount: 350, tooltipText: '3月5日支出 ¥3.50' })
  const flat = trendOf([ta], (scope) => (scope === ta ? [] : bills))
  expect([flat.maxAmount, flat.seriesList.length]).toEqual([350, 1])
  expect(trendOf([ta], () => [])).toMatchObject({ maxAmount: 10_000, seriesList: [] })
})
