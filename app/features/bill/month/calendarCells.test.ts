import { expect, test } from 'vitest'
import { BelongType } from '../../../../shared/records/bill'
import { cellAmountText, heatLevel, monthCells, weekCells } from './calendarCells'

const insideOf = (cells: ReturnType<typeof monthCells>) => cells.filter(({ isOutside }) => !isOutside)

test.each([
  ['2024-05-01', 1, '2024-04-29', '2024-06-02', '2024-05-01', '2024-05-31'],
  ['2024-05-01', 15, '2024-05-13', '2024-06-16', '2024-05-15', '2024-06-14'],
  ['2023-12-01', 28, '2023-12-25', '2024-01-28', '2023-12-28', '2024-01-27'],
])('the month of %s with start day %i fills its weeks', (anchor, startDay, start, end, first, last) => {
  const cells = monthCells(anchor, startDay)
  expect([cells.at(0)?.day, cells.at(-1)?.day]).toEqual([start, end])
  expect([insideOf(cells).at(0)?.day, insideOf(cells).at(-1)?.day]).toEqual([first, last])
  expect(cells.length % 7).toBe(0)
})

test('a week over two months belongs to neither', () => {
  const cells = weekCells('2024-05-01')
  expect(cells.map(({ day }) => day.slice(8))).toEqual(['29', '30', '01', '02', '03', '04', '05'])
  expect(insideOf(cells)).toHaveLength(7)
})

test.each([
  [300_01, BelongType.all, false, 0],
  [300_00, BelongType.all, false, 1],
  [150_00, BelongType.all, false, 1],
  [149_99, BelongType.all, false, 2],
  [250_00, BelongType.me, false, 0],
  [9000_00, BelongType.all, true, 1],
  [6000_01, BelongType.match, true, 0],
])('%i cents of %s (a month: %s) take colour %i', (cents, scope, isMonth, level) => {
  expect(heatLevel(cents, scope, isMonth)).toBe(level)
})

test.each([
  [999_999, false, '9999.99'],
  [1_234_567, false, '12345'],
  [100_000_000, true, '1000000.00'],
  [123_456_789, true, '1234568'],
])('%i cents fit into a cell (a month: %s) as %s', (cents, isMonth, text) => {
  expect(cellAmountText(cents, isMonth)).toBe(text)
})
