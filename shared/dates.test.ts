import { expect, test } from 'vitest'
import { copyDateTime, daysInMonth, formatDate, parseDate, parseLocalDateTime, weekdayLabel } from './dates'
import { bookMonthOfDay, daysOfBookMonth } from './months'

const shown = (date: Date | null) => date && formatDate(date, 'yyyy-MM-dd HH:mm:ss')

test.each([
  ['2024-03-05', '2024-03-05 00:00:00'],
  ['2024-05-01 08:30', '2024-05-01 08:30:00'],
  ['2024-05-01T00:30:00Z', '2024-05-01 08:30:00'],
  ['2024-05-01T00:30:00.123+02:00', '2024-05-01 06:30:00'],
  ['2024-02-30', null],
  ['2024-13-01', null],
  ['tomorrow', null],
])('"%s" is the local moment %s', (text, expected) => {
  expect(shown(parseLocalDateTime(text))).toBe(expected)
})

test.each([
  ['2026年02月', 'yyyy年MM月', '2026-02-01 00:00:00'],
  ['2024-3-5', 'yyyy-M-d', '2024-03-05 00:00:00'],
  ['2024-3-5', 'yyyy-MM-dd', null],
  ['2023', 'yyyy', '2023-01-01 00:00:00'],
])('"%s" read as "%s" is %s', (text, pattern, expected) => {
  expect(shown(parseDate(text, pattern))).toBe(expected)
})

test.each([
  [{ day: 0 }, '2024-02-29 08:30:15'],
  [{ month: 13, minute: 5 }, '2025-01-31 08:05:15'],
  [{ year: 2023, day: 1, hour: 0 }, '2023-03-01 00:30:15'],
])('a moment copied with %j is %s', (parts, expected) => {
  expect(shown(copyDateTime(new Date(2024, 2, 31, 8, 30, 15), parts))).toBe(expected)
})

test('weekdays and lengths of months', () => {
  expect(weekdayLabel(new Date(2024, 11, 9))).toBe('周一')
  expect(weekdayLabel(new Date(2024, 11, 8))).toBe('周日')
  expect([daysInMonth(2024, 2), daysInMonth(2023, 2), daysInMonth(2024, 13)]).toEqual([29, 28, 31])
})

test('a month of the book begins on its start day and has the name of the month it begins in', () => {
  expect(daysOfBookMonth({ year: 2026, month: 12 }, 15)).toEqual({ from: '2026-12-15', until: '2027-01-15' })
  expect(bookMonthOfDay('2027-01-14', 15)).toEqual({ year: 2026, month: 12 })
  expect(bookMonthOfDay('2027-01-15', 15)).toEqual({ year: 2027, month: 1 })
  expect(bookMonthOfDay('2027-01-01', 1)).toEqual({ year: 2027, month: 1 })
})
