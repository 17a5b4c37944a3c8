import { expect, test } from 'vitest'
import { strokeBefore } from './strokeBefore'

const [width, height] = [160, 40]
const letter = 36

/** Columns from a place on, each as high as that. */
function pictureOf(marks: [from: number, to: number, high: number][]) {
  const inkAt = (x: number, y: number) =>
    marks.some(([from, to, high]) => x >= from && x < to && Math.abs(y - height / 2) <= high / 2)
  const colours = Array.from({ length: width * height }, (_, place) =>
    Array<number>(3).fill(inkAt(place % width, Math.floor(place / width)) ? 30 : 255),
  )
  return { data: new Uint8Array(colours.flat()), info: { width, height, channels: 3 } }
}

test.each<[line: string, marks: [number, number, number][], begin: number | undefined]>([
  ['with “一” left of its box', [[50, 84, 3]], 50],
  [
    'beside a round picture',
    [
      [0, 34, 38],
      [50, 84, 3],
    ],
    50,
  ],
  ['without it', [], undefined],
  ['with the minus of an amount', [[70, 84, 3]], undefined],
  ['behind a long line', [[10, 84, 3]], undefined],
  ['with a sign of more strokes', [[50, 84, 30]], undefined],
])('a line %s', (_, marks, begin) => {
  const place = { left: 84, top: 0, bottom: height }
  expect(strokeBefore(pictureOf([...marks, [88, 150, 34]]), place, letter)).toBe(begin)
})
