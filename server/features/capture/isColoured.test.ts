import { expect, test } from 'vitest'
import { isColoured } from './isColoured'

test.each([
  ['black on white', [20, 20, 20], [255, 255, 255], false],
  ['orange on white', [240, 140, 20], [255, 255, 255], true],
  ['white on dark blue', [245, 245, 245], [10, 20, 90], false],
  ['pink on black', [255, 107, 107], [20, 20, 22], true],
])('the letters tell whether a text has a colour: %s', (_, ink, ground, expected) => {
  const [width, height] = [60, 30]
  const data = new Uint8Array(
    Array.from({ length: width * height }, (_, place) => ((place % width) % 20 > 14 ? ink : ground)).flat(),
  )
  const place = { left: 0, right: width, top: 0, bottom: height }
  expect(isColoured({ data, info: { width, height, channels: 3 } }, place)).toBe(expected)
})
