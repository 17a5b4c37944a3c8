import { describe, expect, test } from 'vitest'
import { digitsBetween } from '../motion/RollingNumberText'
import { donutSlices } from './donutSlices'
import { voiceBars } from './voiceBars'

const labelAngles = (values: number[]) =>
  donutSlices(values).map(({ labelAngle }) => labelAngle && Math.floor(labelAngle))

describe('a donut', () => {
  test.each<[string, number[], (number | null)[]]>([
    ['one value: below on the right', [5], [45]],
    ['two halves: right and left', [1, 1], [0, 180]],
    ['a slice below moves its label to the side', [30, 40, 30], [324, 135, 216]],
    ['a slice that lies wholly below has none', [40, 20, 40], [342, null, 198]],
    ['a tenth is labelled, less is not', [10, 81, 9], [null, 137, null]],
  ])('%s', (_name, values, angles) => {
    expect(labelAngles(values)).toEqual(angles)
  })

  test('is whole with one value, has gaps between several, and is empty without any', () => {
    expect(donutSlices([5])[0]).toMatchObject({ sweep: 360, percent: 100 })
    expect(donutSlices([1, 3]).map(({ sweep }) => sweep)).toEqual([89, 269])
    expect(donutSlices([0, 0]).map(({ sweep, percent }) => [sweep, percent])).toEqual([
      [0, 0],
      [0, 0],
    ])
  })
})

test('sound bars stay inside their height, and a single one is a bar too', () => {
  for (const width of [5, 120]) {
    const bars = voiceBars(width, 40, 0.3, 3)
    expect(bars).toHaveLength(Math.floor((width + 4) / 6))
    for (const bar of bars) expect(bar).toSatisfy((half: number) => half >= 2.8 && half <= 20)
  }
})

test.each([
  [0, 5, '01234567898765'],
  [0, 9, '0123456789'],
  [7, 8, '7898'],
])('a digit rolls from %i up to 9 and back to %i', (from, to, digits) => {
  expect(digitsBetween(from, to).join('')).toBe(digits)
})
